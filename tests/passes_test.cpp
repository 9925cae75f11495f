/*
 * Plays the running game through a driver to check battle passes, their seasonal variant and the
 * daily login calendar, along with a few rules worked out without touching the screen. A fixture
 * starts the game and brings it home; two further fixtures build on it for the season pass and the
 * calendar. A test usually sets up progress through the game's own services, then taps, moves the
 * clock or restarts, and compares what is on screen with what the player holds. Time matters
 * throughout: a restart makes the game load its save again, while being away lets time pass within
 * the same run.
 */
#include <filesystem>

#include "app/testing/other_passes.h"
#include "app/testing/played_game.h"
#include "app/testing/possessions.h"
#include "engine/data/translations.h"
#include "engine/platform/store.h"
#include "framework/core/tqgc.h"
#include "framework/meta/passes/battle_pass_feature.h"
#include "framework/meta/passes/season_pass.h"
#include "framework/meta_ui/daily_login/daily_login_panel.h"
#include "framework/meta_ui/drops/drop_system.h"
#include "framework/meta_ui/passes/pass_alerts.h"
#include "framework/meta_ui/passes/pass_progress.h"
#include "framework/router/rout_container.h"
#include "framework/router/router.h"
#include "framework/save/save_feature.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/content_rules/track_rules.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/skins/skin_sources.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/ui/hub/track_rewards/track_reward_views.h"
#include "game/ui/kit/basics/passes.h"

namespace Tovaru::Game {
namespace {

namespace Passes = GameCore::Features::BattlePass;
using GameCore::Features::DailyLogin::DailyLoginFeature;

// Starts a game for a late player before every test. A derived fixture can hand in a function that
// the game gets as `beforeStart`, which is how the season pass is put in place before anything is
// shown.
class PlayedPassesTest : public testing::Test {
 protected:
  // As long as a season lasts: a fresh one shows 13 d 23 h, a moment short of 14 days. Given
  // negative to `DebugAddTime`, it ends the season that has just begun.
  static constexpr auto kTwoWeeks = int64_t(14 * app::kDay);

  explicit PlayedPassesTest(std::function<void()> beforeStart = {})
      : game({.player = TestPlayer::Late, .beforeStart = std::move(beforeStart)}) {
    game.WaitForHome();
  }

  // Asks for the pass at every call, so no test has to carry a reference across a restart.
  static IBattlePassInstance& Pass() { return app::PassWithId(1); }
  static double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
  static int32_t IconsInFlight() { return GameCore::Features::Drops::FindDropSystem()->AmountItems(); }
  // Of a stage's card, counted from 1.
  static std::string Part(int32_t level, const char* card, const char* path) {
    return engine::Format("Stage[{0}]/Body/{1}/RewardContainer/{2}", level - 1, card, path);
  }
  // For example, stage 2 and "Paid" give
  // Stage[1]/Body/Paid/RewardContainer/Actions/TakeButtonContainer/TakeButton, since the list on
  // screen counts from 0.
  static std::string TakeButton(int32_t level, const char* card) {
    return Part(level, card, "Actions/TakeButtonContainer/TakeButton");
  }

  engine::Driver& Player() { return *game.driver; }
  // The place is read once, before the first tap, because that tap may remove the button. The
  // second tap then still lands on the same spot, as an impatient finger would.
  void DoubleTap(const std::string& name) {
    const engine::Vec2 place = Player().Center(name);
    Player().TapAt(place);
    Player().Wait(0.15f);
    Player().TapAt(place);
  }
  void OpenPass() {
    Player().Tap("BigBattlePass");
    Player().Wait(0.5f);
  }
  // Returns only when home is reached. Some tests call `game.Restart` themselves instead, because
  // they first wait for a window that comes up at the start.
  void Restart(double secondsAway = 0) {
    game.Restart(secondsAway);
    game.WaitForHome();
  }

  app::PlayedGame game;
};

TEST_F(PlayedPassesTest, ThePlayerClimbsItAndTakesWhatHeHasEarned) {
  // The first two stages take 40 points together, so 45 leave the player on stage 3 with 5 of 25.
  // The counter of 2 stands for the two free rewards he can take.
  Pass().AddPoints(45);
  Player().Step();
  EXPECT_EQ(Player().Text("BigBattlePass/Counter"), "2");
  OpenPass();
  EXPECT_EQ(Player().Text("SmallProgressSlider"), "5/25");
  EXPECT_EQ(Player().Text("Info/Timer"), "13 d 23 h");
  // Stages 1 and 2 are complete and offer their free reward, stages 3 and 4 have a shadow over the
  // paid card, and only stage 3, the one in progress, can be skipped.
  for (const int32_t level : {1, 2, 3, 4}) {
    EXPECT_EQ(Player().Find(TakeButton(level, "Free")) != nullptr, level < 3) << level;
    EXPECT_EQ(Player().Find(Part(level, "Paid", "ShadowFader")) != nullptr, level >= 3) << level;
    EXPECT_EQ(Player().Find(engine::Format("Stage[{0}]/Body/Skip", level - 1)) != nullptr, level == 3)
        << level;
  }

  const double gold = Held(CurrencyType::Soft), crystals = Held(CurrencyType::Hard);
  // The pass is not bought yet, so tapping a paid reward gives nothing and makes the purchase
  // button swell instead. The scale is read after 0.15 s, while the swelling is still on.
  Player().Tap(TakeButton(1, "Paid"));
  Player().Wait(0.15f);
  EXPECT_GT(Player().Get("PurchaseButton").Scale().x, 1.1f);
  EXPECT_EQ(Held(CurrencyType::Hard), crystals);
  // The gold is counted right after the tap, without waiting for the icons, so the reward must not
  // depend on their flight ending.
  Player().Tap(TakeButton(1, "Free"));
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 300);
  EXPECT_THAT(IconsInFlight(), testing::AnyOf(3, 4));

  // Stage 1 has to come back as taken and stage 2 as still waiting, which shows that the save
  // tells them apart.
  Restart();
  OpenPass();
  EXPECT_TRUE(Player().Find(Part(1, "Free", "RewardTakenContainer")));
  EXPECT_TRUE(Player().Find(TakeButton(2, "Free")));
}

TEST_F(PlayedPassesTest, ItIsBoughtOnceAndItsChestOpensOverIt) {
  Pass().AddPoints(45);
  OpenPass();
  Player().WaitForText("7.99");
  // The outcome holds for the next purchase only. The later one has none set, so the local store
  // asks with a panel of its own.
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Cancelled);
  Player().Tap("PurchaseButton");
  Player().Wait(4);
  EXPECT_FALSE(Pass().Purchased());

  // Two taps in a row must lead to a single purchase: after one answer in the store and one Ok,
  // neither window may be left.
  Player().Tap("PurchaseButton");
  Player().Tap("PurchaseButton");
  Player().WaitFor("LocalStore");
  Player().Tap("LocalStore/Panel/Answers/Buy");
  Player().WaitFor("PassPurchased");
  Player().Wait(2);
  // Escape must leave this window open, as the tap on Ok that follows still needs it.
  Player().Key("Escape");
  Player().Wait(0.5f);
  Player().Tap("PassPurchased/Content/Answers/Ok");
  Player().Wait(1);
  EXPECT_FALSE(Player().Find("PassPurchased") || Player().Find("LocalStore") ||
               Player().Find("PurchaseButton"));

  // The paid reward of stage 2 is a chest. The pass gives way to it, and going back from the chest
  // has to return to the pass, not to home.
  Player().Tap(TakeButton(2, "Paid"));
  Player().WaitForNo("BattlePass");
  Player().Wait(2);
  The<Managers::Router::IRouter>().GoBack();
  Player().WaitFor("BattlePass");
  Restart();
  // The pair names the card and the stage: true is the paid card, false the free one, and stages
  // count from 1.
  EXPECT_TRUE(Pass().Purchased() && Pass().CheckRewardTaken({true, 2}));
}

TEST_F(PlayedPassesTest, APurchaseThatEndsAtTheNextStartCountsButNotAShopItemWithItsId) {
  // The shop item and the pass share the id 1 but are sold by different managers, so buying the
  // item must not mark the pass as bought.
  The<ShoppingManager>().BuyShopItem(*The<ShopState>().FindItem(1)).Forget();
  EXPECT_FALSE(Pass().Purchased());
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  // Bought straight from the store, past the pass, so nothing in the pass waits for the answer.
  // The next start has to find the payment and credit it.
  The<engine::Store>().Buy("pass_crowns").Forget();
  game.Restart();
  Player().WaitFor("PassPurchased");
  EXPECT_TRUE(Pass().Purchased());
}

TEST_F(PlayedPassesTest, OneThatHadJustBegunIsKeptWhenTheGameIsKilledDuringItsPurchase) {
  // Moves the first season past its end, and `TryActivateBattlePass` then starts its successor,
  // which is pass 3.
  Pass().DebugAddTime(-kTwoWeeks);
  The<BattlePassManager>().TryActivateBattlePass();
  ASSERT_TRUE(app::PassWithId(3).IsBattlePassStarted());
  app::PassWithId(3).TryPurchaseBattlePass().Forget();
  Player().WaitFor("LocalStore");
  // Saving is blocked only after the purchase has begun. The next start therefore has to know of
  // the new season from what was saved up to that point, or the payment would have no started pass
  // to go to.
  const auto blocker = The<GameCore::Features::Save::SaveFeature>().Provider()->RegisterSaveBlocker();
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  The<engine::Store>().Buy("pass_banners").Forget();
  game.Restart();
  Player().WaitFor("PassPurchased");
  EXPECT_TRUE(app::PassWithId(3).IsBattlePassStarted() && app::PassWithId(3).Purchased());
}

TEST_F(PlayedPassesTest, AfterEachSeasonComesAnotherAndEachCanBeBoughtAgain) {
  std::vector<int32_t> seasons;
  for (int i = 0; i < 6; ++i) {
    IBattlePassInstance* season = FindStartedPass(TypeOfBattlePass::Base);
    ASSERT_TRUE(season) << i;
    // Seasons 3 and 4 come round twice, so this also catches a purchase left over from their first
    // time.
    EXPECT_FALSE(season->Purchased());
    seasons.push_back(season->Id());
    // Has to be set anew in every round, as it decides one purchase only.
    The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
    season->TryPurchaseBattlePass().Forget();
    Player().WaitUntil([&] { return season->Purchased(); }, "the purchase");
    // Only the id is kept beyond this point; the pointer to the season is looked up again after
    // the restart.
    Restart(kTwoWeeks);
  }
  // After 5 the cycle goes back to 3, not to 1, so the first season is played once. Pass 2 is
  // absent because it belongs to gold madness and not to the base type.
  EXPECT_THAT(seasons, testing::ElementsAre(1, 3, 4, 5, 3, 4));
}

TEST_F(PlayedPassesTest, TheNextSeasonBeginsAlsoWhileThePlayerStaysAtHome) {
  // The game keeps running while the clock jumps, so the change of season must happen without a
  // new start.
  game.BeAway(kTwoWeeks);
  Player().Wait(1);
  OpenPass();
  Player().WaitForText("SEASON OF BANNERS");
}

TEST_F(PlayedPassesTest, ThatOfGoldMadnessComesAndGoesAlsoWhileThePlayerStaysAtHome) {
  // Five battles at this location are what starts pass 2. It takes the place of the usual pass
  // button at home, and when it ends the usual one has to return.
  The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5);
  Player().WaitUntil([] { return app::PassWithId(2).IsBattlePassStarted(); }, "gold madness");
  Player().Wait(1.5f);
  EXPECT_TRUE(Player().Sees("GoldBattlePass") && !Player().Sees("BigBattlePass"));
  app::PassWithId(2).DebugAddTime(-kTwoWeeks);
  Player().Wait(1.5f);
  EXPECT_TRUE(Player().Sees("BigBattlePass") && !Player().Sees("GoldBattlePass"));
}

TEST_F(PlayedPassesTest, WhatWasEarnedInOneThatEndedUnseenIsGivenAtHomeAndShownOnce) {
  // More points than the whole pass needs, so together with the purchase both cards of every stage
  // are earned, the marble skin among them.
  Pass().AddPoints(10000);
  Pass().SetPurchaseBattlePass();
  Player().Tap("PassPurchased/Content/Answers/Ok");
  // Measured after the window of the purchase is closed, so that the rise seen later comes from
  // the rewards given for the ended season.
  const double gold = Held(CurrencyType::Soft);
  Restart(kTwoWeeks);
  Player().WaitForText("Your rewards");
  EXPECT_TRUE(Player().Find("Awards/Award"));
  EXPECT_GT(Held(CurrencyType::Soft), gold);
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("marble"));
  Player().Wait(2);
  EXPECT_FALSE(Player().Find("ChestRewards")) << "he has not been told why";
  // The rewards are already his when the alert shows; the chests that follow only present them.
  // What he owns is noted here and must be unchanged once they have been opened.
  const std::string given = app::Possessions().Write();
  Player().Tap("Alert/Panel/Answers/Take");
  Player().WaitFor("ChestRewards");
  // The number of chests is not checked here; the limit of 20 only keeps the test from running
  // forever if one should never close.
  for (int chests = 0; chests < 20 && Player().Find("ChestRewards"); ++chests) {
    The<Managers::Router::IRouter>().GoBack();
    Player().Wait(1);
  }
  EXPECT_EQ(app::Possessions().Write(), given);

  // The alert was answered in the last run, so a further start must stay silent about it.
  Restart();
  Player().Wait(2);
  EXPECT_FALSE(Player().SeesText("Your rewards"));
}

TEST_F(PlayedPassesTest, AKillBeforeALateChestOpensNeitherLosesItNorGivesItTwice) {
  The<engine::Translations>().SetLanguage("ru");
  Pass().AddPoints(10000);
  Pass().SetPurchaseBattlePass();
  Player().Tap("PassPurchased/Content/Answers/Ok");
  // A directory under the name of the save's backup makes writing fail, so the last good save
  // stays as it is until the directory is removed.
  const std::string inTheWay = game.folder.Path("main.state.backup");
  // The wait lets the save reach the disk before the way is blocked. In the other order, the state
  // meant to be kept would be lost as well.
  const auto saveForTheLastTime = [&] {
    The<GameCore::ISaving>().SaveNow();
    Player().Wait(1);
    std::filesystem::create_directory(inTheWay);  // as good as a full disk, or a kill
  };
  // The restart comes first and the way is cleared after it, so nothing the closing game tries to
  // write replaces the kept save, while the new run can save again.
  const auto startAnew = [&] {
    game.Restart();
    std::filesystem::remove(inTheWay);
  };
  // Keeps the state in which everything is earned but the season has not ended. The rewards given
  // after this point cannot be saved.
  saveForTheLastTime();
  game.BeAway(kTwoWeeks);
  Player().Tap("Alert/Panel/Answers/Accept");  // it cannot save
  Player().WaitForText("Ваши награды");
  // The kept save knows nothing of the rewards, so they are given and announced a second time
  // after this start. That is right, because the first giving was lost with the run.
  startAnew();
  Player().WaitForText("Ваши награды", 60);
  EXPECT_FALSE(Player().Find("ChestRewards"));
  // Now the save holds the rewards while the chests are still unopened, the opposite case to the
  // first kill.
  saveForTheLastTime();
  const std::string given = app::Possessions().Write();
  startAnew();
  Player().WaitFor("Saves/Device", 60);  // the server has a save of its own
  Player().Tap("Saves/Device");
  Player().Tap("Answers/Continue");
  game.WaitForHome();
  Player().Wait(3);
  // With the rewards in the save, the announcement must not return, and what he owns must equal
  // what was noted before the kill: nothing lost, nothing doubled.
  EXPECT_FALSE(Player().SeesText("Ваши награды") || Player().Find("ChestRewards"));
  EXPECT_EQ(app::Possessions().Write(), given);
}

TEST_F(PlayedPassesTest, WhatWasEarnedInOneThatEndsIsGivenAlsoToWhoStaysAtHome) {
  // Enough for the first stage, so exactly its free reward is due when the season ends.
  Pass().AddPoints(25);
  game.BeAway(kTwoWeeks);
  Player().WaitUntil([] { return Pass().CheckRewardTaken({false, 1}); }, "the reward");
  Player().WaitForText("Your rewards");
}

TEST_F(PlayedPassesTest, WhoHasNoUseForAHeroIsToldOfTheGoldInHisPlace) {
  // Each reward comes with a part of the text that explains the gold: more cards than the hero can
  // use, a loan of a hero he owns, and cards for a hero he has just been given for good.
  const std::pair<const char*, const char*> rewards[]{
      {R"({"reward_type": 2, "hero_key": "archer", "cards_amount": 100000})", "cards that this hero"},
      {R"({"reward_type": 12, "hero_key": "archer", "time": 7200, "hard_coef": 9, "time_coef": 0.005})",
       "This hero is yours already"},
      {R"({"reward_type": 2, "hero_key": "paladin", "cards_amount": 12})", "yours for good now"}};
  // Lends him the paladin for 7200 s first, so that the last reward in the list meets a hero who
  // is there but not owned for good.
  The<RewardsManager>().TakeReward(
      TemporaryHeroReward("paladin", 7, 7200, TypeOfCrystalsCoefficient::TemporaryHero, 0.005f));
  for (const auto& [reward, told] : rewards) {
    const double gold = Held(CurrencyType::Soft);
    The<GameCore::Adapters::IGameAdapter>().TakeBattlePassReward(1, {.AdditionalInfo = reward});
    EXPECT_GT(Held(CurrencyType::Soft), gold);
    Player().WaitForText(told, 4);
  }
  // Taken without a pause in between, the three are to be told in one common text instead of three
  // in a row.
  for (const auto& [reward, told] : rewards)  // as when a whole pass is collected
    The<GameCore::Adapters::IGameAdapter>().TakeBattlePassReward(1, {.AdditionalInfo = reward});
  Player().WaitForText("for heroes and cards", 4);
}

TEST_F(PlayedPassesTest, AStageIsSkippedForCrystals) {
  OpenPass();
  const double crystals = Held(CurrencyType::Hard);
  Player().Tap("Stage[0]/Body/Skip");
  Player().Wait(0.5f);
  EXPECT_EQ(Player().Text("PriceText"), "20");
  // The second tap follows 0.1 s after the first and the third 1.2 s after that. The price of 20
  // may be charged once only, and stage 2 becomes the one to skip, not stage 3.
  for (const float pause : {0.1f, 1.2f, 0.0f}) {  // also while it shows the success
    Player().Tap("Answers/PurchaseButton");
    Player().Wait(pause);
  }
  Player().WaitForNo("StageSkip");
  EXPECT_EQ(Held(CurrencyType::Hard), crystals - 20);
  EXPECT_TRUE(Player().Find("Stage[1]/Body/Skip"));
}

TEST_F(PlayedPassesTest, ClosingOneThatHasEndedCollectsEvenBehindAnAlert) {
  Pass().AddPoints(45);
  OpenPass();
  EXPECT_TRUE(Player().Find("Stage[2]/Body/Skip"));
  // Ending the season while its page is open turns the timer to its ended text and takes away the
  // offer to skip stage 3.
  Pass().DebugAddTime(-kTwoWeeks);
  Player().WaitForText("Ended");
  EXPECT_FALSE(Player().Find("Stage[2]/Body/Skip"));
  Player().Tap("ShowInfoAlertButton");
  // Closes the page from code, as the alert lies over it. The page stays for the first two seconds
  // and must be gone within two more, yet the rewards wait until the alert is closed too.
  GameCore::Features::Screens::CoreScreens()->CloseCurrentFragment();
  Player().Wait(2);
  EXPECT_TRUE(Player().Find("BattlePass"));
  Player().WaitForNo("BattlePass", 2);
  EXPECT_FALSE(Pass().CheckRewardTaken({false, 1}));

  Player().Tap("PassInfo/Panel/Close");
  Player().Wait(1);
  // Both completed stages are collected at once; 45 points had finished stages 1 and 2.
  EXPECT_TRUE(Pass().CheckRewardTaken({false, 1}) && Pass().CheckRewardTaken({false, 2}));

  Restart();
  EXPECT_TRUE(app::PassWithId(3).IsBattlePassStarted());
  EXPECT_FALSE(Pass().IsBattlePassStarted());
}

TEST_F(PlayedPassesTest, ClosingABoughtOneThatHasEndedCollectsToo) {
  Pass().AddPoints(25);
  Pass().SetPurchaseBattlePass();
  Player().Wait(2);
  Player().Tap("PassPurchased/Content/Answers/Ok");
  OpenPass();
  Pass().DebugAddTime(-kTwoWeeks);
  const double crystals = Held(CurrencyType::Hard);
  Player().Key("Escape");
  Player().WaitForNo("BattlePass", 1);
  // The free reward of stage 1 is gold, so the 60 crystals come from its paid card, which is
  // collected because the pass was bought.
  EXPECT_EQ(Held(CurrencyType::Hard), crystals + 60);
  EXPECT_TRUE(Pass().CheckRewardTaken({false, 1}) && Pass().CheckRewardTaken({true, 1}));
}

TEST_F(PlayedPassesTest, NoIconsFlyOverAChestThatIsCollectedWithTheRest) {
  Pass().AddPoints(130);
  OpenPass();
  Pass().DebugAddTime(-kTwoWeeks);
  Player().Key("Escape");
  Player().WaitFor("ChestRewards");
  // Taking a single reward sends icons flying, but here a chest opens over everything, and icons
  // would cross it.
  EXPECT_EQ(IconsInFlight(), 0);
}

TEST_F(PlayedPassesTest, ASkinLeadsToItsStage) {
  Pass().AddPoints(10000);
  Pass().SetPurchaseBattlePass();
  Player().Wait(2);
  Player().Tap("PassPurchased/Content/Answers/Ok");
  // Leads from a skin to the pass, which must open scrolled to stage 20, where the marble skin
  // lies on the paid card.
  The<ISkinNavigation>().OpenBattlePass(1, 100);
  Player().Wait(1);
  EXPECT_EQ(Player().Text("ProgressPoints/Level"), "20");
  Player().Tap(TakeButton(20, "Paid"));
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("marble"));
  // Rows far from the visible part of the list have no body, so a test can only tap a stage it has
  // scrolled to.
  EXPECT_FALSE(Player().Find("Stage[0]/Body")) << "it is far out of sight";
}

TEST_F(PlayedPassesTest, GoldMadnessIsExplainedAndLeadsToAPassWhosePointsAreGold) {
  The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5);
  Player().WaitUntil([] { return app::PassWithId(2).IsBattlePassStarted(); }, "gold madness");
  game.Restart();
  // The explanation spells the name in ordinary letters and the pass in capitals, which is how
  // these tests tell the two apart. Closing the explanation has to lead to the pass.
  Player().WaitForText("Gold madness");
  Player().Wait(1);
  Player().Key("Escape");
  Player().WaitForText("GOLD MADNESS");
  // Every coin counts as a point: 300 of the 370 complete the first stage and 70 remain towards
  // the 700 of the second. That is the 0.1 of the slider and the one reward on the counter.
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Soft, 370);
  Player().WaitForText("70/700");
  Player().Key("Escape");
  Player().Wait(1);
  EXPECT_EQ(Player().Text("GoldBattlePass/Counter"), "1");
  EXPECT_FLOAT_EQ(Player().Get("GoldBattlePass/ActiveState/Progress").Get<engine::ui::Slider>().Share(),
                  0.1f);
}

TEST_F(PlayedPassesTest, AGoldMadnessThatEndsBehindItsExplanationLeadsToNoPass) {
  The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5);
  Player().WaitUntil([] { return app::PassWithId(2).IsBattlePassStarted(); }, "gold madness");
  game.Restart();
  Player().WaitForText("Gold madness");
  // Four days outlast gold madness, so it ends while its explanation is still open. The window
  // stays until Escape, but must then lead home and not to the pass.
  game.BeAway(4 * app::kDay);
  Player().WaitForNoText("Gold madness");
  Player().Key("Escape");
  Player().WaitForNo("GoldBonusAlert");
  Player().Wait(1);
  EXPECT_FALSE(Player().SeesText("GOLD MADNESS")) << "it would sell what is over";
}

TEST_F(PlayedPassesTest, WhoClosesTheGameInABattleKeepsItsGoldAndThePointsForIt) {
  The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5);
  Player().WaitUntil([] { return app::PassWithId(2).IsBattlePassStarted(); }, "gold madness");
  const double gold = Held(CurrencyType::Soft);
  game.StartBattle(0);
  // Gold put into the running battle's reward only, not yet into the player's purse. The next
  // start must pay it out.
  The<BattleState>().Info()->RewardInfo().AddReward(CurrencyType::Soft, 370);
  game.Restart(int64_t(4 * app::kDay));  // it is over by then
  game.WaitForHome();
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 370);
  // The points count although the pass ended in the meantime: 370 gold are 300 for stage 1 and 70
  // towards stage 2.
  EXPECT_EQ(std::pair(app::PassWithId(2).Level(), app::PassWithId(2).Points()), std::pair(2, 70));
}

TEST_F(PlayedPassesTest, WhoLacksTheCrystalsForASkipIsShownPacksAndComesBack) {
  // Less than the 20 that a skip costs, so the purchase button has to lead to the packs.
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Hard, 5);
  OpenPass();
  Player().Tap("Stage[0]/Body/Skip");
  Player().Wait(0.5f);
  Player().Tap("Answers/PurchaseButton");
  Player().WaitForNo("StageSkip");
  Player().Wait(2);
  // 5 and 15 make exactly the price. After he comes back from the packs the skip goes through
  // without another tap, which leaves 0.
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 15);
  Player().Key("Escape");
  Player().WaitFor("Stage[1]/Body/Skip");
  Player().WaitForNo("StageSkip");
  EXPECT_EQ(Held(CurrencyType::Hard), 0);
}

TEST_F(PlayedPassesTest, WavesGivePoints) {
  game.StartBattle(1);
  game.PlayBattle();
  EXPECT_GT(Pass().Points(), 0);
}

TEST_F(PlayedPassesTest, PointsGoToTheNextSeasonOnceTheirOwnIsOver) {
  game.StartBattle(1);
  // The season ends in the middle of the battle, so the points of its waves must go to pass 3
  // instead of the one that ran when it began.
  Pass().DebugAddTime(-kTwoWeeks);
  game.PlayBattle();
  EXPECT_GT(app::PassWithId(3).Points(), 0);
  app::PassWithId(3).DebugAddTime(-kTwoWeeks);
  The<RewardsManager>().TakeReward(
      std::make_shared<BattlePassExperienceReward>(4, TypeOfBattlePass::Base));  // as a quest gives them
  // The reward names a type of pass and not an id, so it finds pass 4, which has started by then.
  // It is new, so it holds exactly these 4 points.
  EXPECT_EQ(app::PassWithId(4).Points(), 4);
}

TEST_F(PlayedPassesTest, TheLineAndTheTimesAreWorkedOut) {
  const Passes::PassServices nobody;
  Passes::BattlePassInstance pass(
      {.stages = {{.completionPoints = 10}, {.completionPoints = 0}, {.completionPoints = 30}}}, nobody);
  const std::tuple<int32_t, int32_t, float> fills[]{
      {1, 5, 0.03f}, {2, 0, 0.16f}, {3, 10, 0.1933f}, {4, 0, 1}};
  for (const auto& [level, points, fill] : fills) {
    pass.FromJson(engine::Json::Object({{"current_level", level}, {"current_points", points}}));
    EXPECT_NEAR(Passes::StageSpacing().FillOf(pass, 900), fill, 0.0001) << level;
  }
  // 273906 s are 3 days, 4 hours, 5 minutes and 6 seconds; what is below an hour is dropped.
  EXPECT_EQ(Passes::PassTimeText(273906), "3 d 4 h");
}

TEST_F(PlayedPassesTest, TheFilesFitTogetherAndEachMistakeIsTold) {
  TrackContent content;
  // Called for every record of the content, it fills each from the configuration the running game
  // holds, so the real files are examined and not made-up ones.
  AllConfigs::Files(content, []<class T>(const char*, T& record) { record = The<T>(); });
  content.skins = *The<Providers::Configs::IConfigsProvider>().GetConfig<SkinCollection>();
  // Creates the view of every reward type and asks it which kind it shows, so that a template
  // wired to the wrong kind is noticed.
  const auto kindsOf = [](const auto& feature) {
    std::map<int32_t, RewardType> kinds;
    for (const auto& look : feature.ViewConfig().rewardItems) {
      const engine::Instance view(engine::Instantiate(look.customRewardViewTemplate));
      kinds[look.type] = view.Get()->Get<TrackRewardView>().Kind();
    }
    return kinds;
  };
  content.passes = The<Passes::BattlePassFeature>().Config();
  content.passViews = kindsOf(The<Passes::BattlePassFeature>());
  content.logins = The<DailyLoginFeature>().Config();
  content.loginViews = kindsOf(The<DailyLoginFeature>());
  EXPECT_THAT(FindTrackFaults(content), testing::IsEmpty());

  // Each entry pairs a change that breaks the content with a part of the message it must cause.
  // Positions count from 0, so `rewards[5]` is day 6.
  const std::pair<const char*, void (*)(TrackContent&)> mistakes[]{
      {"there is no pass 5", [](auto& c) { c.passes.passes.pop_back(); }},
      {"pass 5: no item of the store", [](auto& c) { c.passes.shopItems.pop_back(); }},
      {"pass 1, stage 1: the type 1 has no view",
       [](auto& c) { c.passes.passes[0].stages[0].free->baseReward->type = 1; }},
      {"there is no calendar 1", [](auto& c) { c.logins.calendars[0].id = 2; }},
      {"day 6: a skin needs an alternative",
       [](auto& c) { c.logins.calendars[0].rewards[5].alternativeReward.reset(); }},
      {"day 6: there is no skin", [](auto& c) { c.skins = {}; }}};
  for (const auto& [told, make] : mistakes) {
    TrackContent wrong = content;
    make(wrong);
    // Looks for the message among all that are found, since one broken entry may cause others too.
    EXPECT_THAT(FindTrackFaults(wrong), testing::Contains(testing::HasSubstr(told)));
  }
}

// ---- A season ----

class PlayedSeasonTest : public PlayedPassesTest {
 protected:
  // Everything else comes from the parent, but `Pass()` now gives a pass that can be treated as a
  // season, which the tests below rely on.
  PlayedSeasonTest() : PlayedPassesTest(app::UseSeasonPass) {}

  // As if they were taken: they would open in the middle of the test.
  void LeaveOutChests() {
    // Writes the pass to JSON, replaces just the two lists of taken rewards and reads it back, so
    // the remaining progress is kept. These are the 4 free and 3 paid stages with chests.
    Passes::SeasonBattlePassInstance& season = *Pass().AsSeason();
    engine::Json saved = season.ToJson();
    saved.Set("taken_free_rewards", engine::Json::Parse("[5, 10, 15, 20]"));
    saved.Set("taken_paid_rewards", engine::Json::Parse("[2, 8, 15]"));
    season.FromJson(saved);
  }
};

TEST_F(PlayedSeasonTest, ItsBattleWaitsAfterAWinAndWithNothingEarnedItClosesItself) {
  Passes::SeasonBattlePassInstance& season = *Pass().AsSeason();
  OpenPass();
  EXPECT_EQ(Player().Text("AttackButton/Price"), "0/10");
  season.AddWinBattle();
  // A win puts the next attack on hold, and ten minutes later the button has to be back while the
  // page stays open.
  Player().WaitFor("AttackDelayContainer");
  game.BeAway(600);
  Player().WaitFor("AttackButton");
  Pass().DebugAddTime(-kTwoWeeks);
  // No points were earned, so nothing keeps the page open: it has to close within a second without
  // a tap.
  Player().WaitForNo("BattlePass", 1);
  EXPECT_FALSE(Pass().IsBattlePassStarted());
}

TEST_F(PlayedSeasonTest, BoughtInItsClosingPeriodItGivesEverything) {
  LeaveOutChests();
  Pass().AddPoints(45);
  OpenPass();
  // The page is opened before the season ends, because the offer to take everything belongs to the
  // closing period of an open page.
  Pass().DebugAddTime(-kTwoWeeks);
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  Player().Tap("TakeAllRewardButton");
  Player().WaitFor("PassPurchased");
  Player().Wait(2);
  EXPECT_FALSE(Player().Find("BattlePass"));
  Player().Tap("PassPurchased/Content/Answers/Ok");
  Player().Wait(1);
  // 45 points do not reach stage 20, yet its paid reward is taken, as buying now completes the
  // whole pass.
  EXPECT_TRUE(Pass().CheckRewardTaken({false, 1}) && Pass().CheckRewardTaken({true, 20}));
}

TEST_F(PlayedSeasonTest, WhoBoughtItEarlierCompletesItForCrystalsAndSeesEachChest) {
  Pass().AddPoints(45);
  Pass().SetPurchaseBattlePass();
  Player().Wait(2);
  Player().Tap("PassPurchased/Content/Answers/Ok");
  OpenPass();
  Pass().DebugAddTime(-kTwoWeeks);

  std::vector<double> spent;
  double crystals = Held(CurrencyType::Hard);
  // Notes only falls in the crystals. The rewards of the pass can add some, and a plain
  // before-and-after comparison would mix those with the price.
  const auto watching = The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe([&](CurrencyType) {
    const double before = std::exchange(crystals, Held(CurrencyType::Hard));
    if (crystals < before) spent.push_back(before - crystals);
  });
  Player().WaitFor("TakeAllRewardHardButton");
  auto& button = Player().Get("TakeAllRewardHardButton").Get<engine::ui::Button>();
  // Both clicks come without a frame in between, before the page can react, and 100 crystals may
  // be spent only once.
  button.Click();
  button.Click();
  EXPECT_THAT(spent, testing::ElementsAre(100));

  auto& router = The<Managers::Router::IRouter>();
  int32_t chests = 0;
  // Waits for the last chest to close and the next to open, then looks at where the router stands,
  // because a chest in between home pages would otherwise be missed.
  const auto showsChest = [&] {
    Player().Wait(3);
    return router.CurrentRout().Get()->Data()->identifier ==
           Managers::Router::RoutKeys::Hub::chestRewards.Text();
  };
  for (; chests < 10 && showsChest(); ++chests) router.GoBack();
  // The 4 free and 3 paid chests of the season, each shown by itself. The limit of 10 leaves room
  // to notice one too many.
  EXPECT_EQ(chests, 7);
}

// ---- The daily login ----

class PlayedDailyLoginTest : public PlayedPassesTest {
 protected:
  static DailyLoginFeature& Logins() { return The<DailyLoginFeature>(); }
  static std::string Button(int32_t day, const char* name) {
    return engine::Format("Day[{0}]/Body/Card/RewardContainer/Actions/{1}", day - 1, name);
  }
  // Rewards of old quests can cover the page after days away, so their alert is answered first if
  // it is there.
  void Open() {
    Player().Wait(2);
    const char* lateRewards = "Alert/Panel/Answers/Take";  // of the quests of an earlier day
    if (Player().Sees(lateRewards)) Player().Tap(lateRewards);
    GameCore::Features::Screens::CoreScreens()->OpenDailyLoginPanel();
    Player().Wait(2);
  }
};

TEST_F(PlayedDailyLoginTest, TodayAndMissedDaysAreTakenAndTheNextOneOpensByItself) {
  Logins().TriggerDailyLogin(1);
  // Two days after day 1 it is day 3: days 1 and 2 are missed and can be had for an advertisement,
  // day 3 is free to take and day 4 is still closed.
  Restart(2 * app::kDay);
  Open();
  EXPECT_TRUE(Player().Find(Button(2, "AdsTakeButton")));
  EXPECT_FALSE(Player().Find(Button(4, "TakeButton")));
  const double gold = Held(CurrencyType::Soft);
  // The second tap must not pay the 500 gold again.
  DoubleTap(Button(1, "AdsTakeButton"));
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 500);
  EXPECT_GT(IconsInFlight(), 0);
  Player().Tap(Button(3, "TakeButton"));
  EXPECT_FALSE(Player().Find(Button(3, "TakeButton")));

  game.BeAway(app::kDay);
  Player().WaitFor(Button(4, "TakeButton"));
  EXPECT_THAT(Player().Text("Head/Time"), testing::MatchesRegex("4 d [0-9]+ h"));

  Restart(20 * app::kDay);  // the calendar waits for him
  Open();
  EXPECT_TRUE(Player().Find(Button(4, "TakeButton")));
  // Day 2 was never taken and so must not appear, even though its time has passed.
  EXPECT_THAT(Logins().TakedRewards(), testing::ElementsAre(testing::Key(1), testing::Key(3)));
  Player().Tap("DailyLogin/ContentRoot/Page/Head/Close");
  Player().WaitForNo("DailyLogin");
}

TEST_F(PlayedDailyLoginTest, TheNextCalendarBeginsAlsoWhileThePlayerStaysInTheShop) {
  Logins().TriggerDailyLogin(1);
  Player().Tap("ShopTab");
  Player().WaitFor("Daily/Take");
  game.BeAway(8 * app::kDay);
  Player().Wait(2);
  // Eight days after day 1 is day 9, which still belongs to the old calendar. While that calendar
  // can give the tavern skin, the shop refuses to sell it.
  EXPECT_EQ(Logins().CurrentDay(), 9);
  EXPECT_EQ(The<UnitSkinManager>().CheckBuySkin("tavern").refusal, Refusal::Closed)
      << "it can still be taken";
  game.BeAway(app::kDay);
  Player().Wait(2);
  // One more day and the next calendar is at its first day, without a restart or a visit to its
  // page.
  EXPECT_EQ(Logins().CurrentDay(), 1);
}

TEST_F(PlayedDailyLoginTest, ItsSkinIsOwnedAndItsChestOpensOverIt) {
  Logins().TriggerDailyLogin(1);
  // It is day 7 now, so the skin of day 6 was missed and needs an advertisement, while the chest
  // of day 7 is today's.
  game.BeAway(6 * app::kDay);
  Open();
  Player().Tap(Button(6, "AdsTakeButton"));
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("tavern"));

  Player().Tap(Button(7, "TakeButton"));
  Player().WaitForNo("DailyLogin");
  Player().Wait(2);
  auto& router = The<Managers::Router::IRouter>();
  EXPECT_EQ(router.CurrentRout().Get()->Data()->identifier,
            Managers::Router::RoutKeys::Hub::chestRewards.Text());
  Player().Key("Escape");  // only turns up the first card
  Player().Wait(1);
  EXPECT_FALSE(Player().Find("DailyLogin"));
  // Going back from the chest must return to the calendar, with day 7 no longer on offer.
  router.GoBack();
  Player().WaitFor("DailyLogin");
  EXPECT_FALSE(Player().Find(Button(7, "TakeButton")));
  Player().Key("Escape");
  Player().WaitForNo("DailyLogin");
}

TEST_F(PlayedDailyLoginTest, WhoOwnsItsSkinGetsCrystalsInstead) {
  // Gives him the skin beforehand, so that day 6, which is today after five days, has to pay its
  // alternative of 60 crystals.
  The<UnitSkinManager>().TryPay("tavern");
  Logins().TriggerDailyLogin(1);
  game.BeAway(5 * app::kDay);
  Open();
  const double crystals = Held(CurrencyType::Hard);
  Player().Tap(Button(6, "TakeButton"));
  EXPECT_EQ(Held(CurrencyType::Hard), crystals + 60);
  Restart();
  EXPECT_THAT(Logins().TakedRewards(), testing::ElementsAre(testing::Pair(6, false)));
}

TEST_F(PlayedDailyLoginTest, ARewardThatThisVersionDoesNotKnowGivesWayToItsAlternative) {
  // The main reward has a type nobody handles, the alternative gives 60 crystals. Taking the day
  // must succeed and pay the alternative instead of failing.
  Logins().ApplyConfigurationPatch(R"({"dl_list": [{"id": 1, "day_time_duration": 7, "rewards": [
      {"day": 1, "main_reward": {"type": 99, "additional_info": {"reward_type": 99}},
       "alternative_reward": {"type": 101, "additional_info": {"reward_type": 0, "currency": 1, "amount": 60}}}]}]})");
  Logins().TriggerDailyLogin(1);
  const double crystals = Held(CurrencyType::Hard);
  EXPECT_TRUE(Logins().TakeReward(1, false));
  EXPECT_EQ(Held(CurrencyType::Hard), crystals + 60);
}

TEST_F(PlayedDailyLoginTest, TheLineOfACalendarOfOneDayIsFull) {
  Logins().ApplyConfigurationPatch(
      R"({"dl_list": [{"id": 1, "day_time_duration": 1, "rewards": [{"day": 1}]}]})");
  Logins().TriggerDailyLogin(1);
  Open();
  // With one day there is no stretch between a first and a last one to measure progress on, and
  // the line must still show as full.
  EXPECT_EQ(Player().Get("List/Items/Line").Get<engine::ui::Slider>().Share(), 1);
}

}  // namespace
}  // namespace Tovaru::Game
