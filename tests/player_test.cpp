// The player and what he owns, as the framework and the server see them.
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/net/answers.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/core/battle_pass_look.h"
#include "framework/core/tqgc.h"
#include "framework/meta/events/events_feature.h"
#include "framework/router/router.h"
#include "game/api/battle_flow.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/testing/live_ops_testing.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {
namespace {

using app::PlayedGame;
using GameCore::FeatureDependencyType;
using GameCore::TQGC;
using GameCore::Adapters::IGameAdapter;
using testing::ElementsAre;
using namespace Managers::Router;

struct PlayerTest : testing::Test {
  // The double takes the place of a feature that needs no configuration.
  PlayedGame::Options WithServer() {
    // Tests that start with these options reach the same double later as The<FakeLiveOps>() and
    // set there what it offers.
    return {.beforeStart = [] {
      auto& features = The<GameCore::FeatureCatalogue>();
      features.Add<FakeLiveOps>(FeatureDependencyType::Rate);
    }};
  }
  static IGameAdapter& Adapter() { return The<IGameAdapter>(); }
  static double Crystals() { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); }

  // Collects the outcomes in the order in which they arrive: a success adds "done ", a failure its
  // code. So "done -1 " is a success followed by a failure with code -1, and an operation that
  // answered twice would show up as an extra word.
  std::string answers;
  const Block<> done = [this] { answers += "done "; };
  const FailBlock failed = [this](int64_t code, auto&) { answers += std::to_string(code) + " "; };
};

TEST_F(PlayerTest, WhatHeOwnsSurvivesARestartAndTimeGoesOnWithoutHim) {
  PlayedGame game;
  game.WaitForHome();
  auto& rewards = The<RewardsManager>();
  rewards.TakeReward(HeroReward("knight", 7));
  rewards.TakeReward(CurrencyReward(CurrencyType::Soft, 1000));
  rewards.TakeReward(ChestReward(ChestTier::Tier2));
  // A copy, taken before the upgrade, so that it still holds the old power when it is compared
  // after the restart.
  const HeroStats first = The<HeroesManager>().GetHeroState("knight");
  EXPECT_TRUE(The<HeroesManager>().UpgradeHero("knight"));
  The<SlotManager>().SelectHero("knight");
  EXPECT_TRUE(The<SlotManager>().UpgradeSlot(0));

  // A whole day passes while the game is shut, which is what fills the mine to its capacity for
  // the check below.
  game.Restart(app::kDay);
  game.WaitForHome();
  EXPECT_GT(The<HeroesManager>().GetHeroState("knight").power, first.power);
  EXPECT_GT(The<HeroesManager>().GetHeroState("ogre").health, 1);  // as his unit says
  EXPECT_THAT(The<SlotManager>().GetSelectHeroesId(), ElementsAre("knight"));
  EXPECT_EQ(The<SlotManager>().GetSlotLvl(0), 2);
  const auto& mine = The<IMineManager>();
  EXPECT_EQ(mine.SoftCurrent(), mine.SoftCurrentMaxCapacity());
  // The date is that of the very first start. Had the restart a day later replaced it, it would be
  // 86400 seconds off, far beyond the 60 allowed here.
  EXPECT_NEAR(double(Adapter().StartGameDate()), kTestStartTime, 60);
}

TEST_F(PlayerTest, ABattleOfHellModeTakesOneEnergyAndKeepsALentHeroToItsEnd) {
  PlayedGame game;
  game.WaitForHome();
  auto& heroes = The<HeroesManager>();
  auto& hell = The<HellModeManager>();
  The<RewardsManager>().TakeReward(
      TemporaryHeroReward("paladin", 1, 5, TypeOfCrystalsCoefficient::TemporaryHero, 0));
  // The lent hero has to stand in the slot before the battle starts, since the checks below follow
  // him through it.
  The<SlotManager>().SelectHero("paladin");
  const int32_t energy = hell.State().EnergyCount();
  EXPECT_TRUE(hell.HellModeBattleStart());
  // Refused at once, while the first start is still under way. The energy count below shows that
  // the two calls together cost one energy and not two.
  EXPECT_FALSE(hell.HellModeBattleStart());  // a second tap
  game.driver->Wait(7);
  EXPECT_TRUE(The<IBattleFlow>().IsBattle());
  EXPECT_EQ(hell.State().EnergyCount(), energy - 1);
  EXPECT_TRUE(heroes.HeroIsSelect("paladin"));
  The<BattleCurrencyManager>().AddCurrency(CurrencyType::Battle, 100);
  EXPECT_TRUE(The<SlotManager>().UpgradeBattleSlot(0, "paladin"));
  game.driver->Step();

  The<IBattleFlow>().CloseBattle();
  // Polled for instead of checked at once, as the loan need not end in the same frame in which the
  // battle is closed. Until then the checks above have found him still selected.
  game.driver->WaitUntil([&] { return !heroes.CheckOpenHero("paladin"); }, "the end of the loan");
}

TEST_F(PlayerTest, RewardsRaiseTheCastleAndPresentWhatIsNew) {
  PlayedGame game;
  game.WaitForHome();
  auto& rewards = The<RewardsManager>();
  auto& upgrades = The<MetaUpgradeManager>();
  // Read before any reward and compared on the last line of the test: levels, groups and a skin
  // that come as rewards must leave his gold as it was.
  const double gold = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft);

  const auto damage = upgrades.GetProperty("damage");
  rewards.TakeReward(PropertyUpgradeReward("damage", 2));
  EXPECT_EQ(damage->Level(), 2);
  // The limit counts the levels he already has. With a maximum of 10, say, and level 2 reached, a
  // reward of 8 still fits and one of 9 is refused.
  EXPECT_TRUE(rewards.CheckCanTakeReward(PropertyUpgradeReward("damage", damage->MaxLevel() - 2)));
  EXPECT_FALSE(rewards.CheckCanTakeReward(PropertyUpgradeReward("damage", damage->MaxLevel() - 1)));

  const auto& groups = upgrades.GetPropertyCategory("attack")->groups;
  // Builds the reward that opens a group of the "attack" category, by the position of the group
  // and not by its id, so the checks below don't depend on the ids in the configuration.
  auto opening = [&](size_t group) {
    CategoryUpgradeReward reward;
    reward.categoryId = "attack";
    reward.groupId = groups.at(group).id;
    return reward;
  };
  // Groups open one after another. While group 1 is shut, its properties can't be raised by a
  // reward, and group 2 can't be opened either; only the opening of group 1 is acceptable at this
  // point.
  EXPECT_FALSE(rewards.CheckCanTakeReward(PropertyUpgradeReward(groups.at(1).properties[0].Text(), 1)));
  EXPECT_TRUE(rewards.CheckCanTakeReward(opening(1)));
  EXPECT_FALSE(rewards.CheckCanTakeReward(opening(2)));
  rewards.TakeReward(opening(1));
  rewards.TakeReward(opening(2));
  // Two groups were opened in a row without a frame between them. The alert must name the first
  // property of group 2, and after Escape no other alert for group 1 may follow from behind it.
  game.driver->WaitFor("PropertyAlert");
  EXPECT_EQ(The<IRouter>()
                .GetRoutArgData(RoutArgKeys::Alerts::UnitPropertyAlert::unitPropertyKey)
                .unitPropertyItems.at(0)
                .first,
            groups[2].properties[0]);
  game.driver->Key("Escape");
  game.driver->Wait(1);
  EXPECT_FALSE(game.driver->Sees("PropertyAlert")) << "only the latest is presented";

  std::string paid;
  // Hears which skin was paid, so the test can tell that the id in the parsed reward arrives
  // unchanged at the skin manager.
  auto listening = The<UnitSkinManager>().OnPaySkin().Subscribe([&](auto& id) { paid = id; });
  rewards.TakeReward(ParseReward(R"({"reward_type": 10, "skin_id": "royal"})"));
  EXPECT_EQ(paid, "royal");
  EXPECT_EQ(The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft), gold);
}

TEST_F(PlayerTest, HeMayBuyWhatHeLacksAndPanelsComeBackAfterwards) {
  PlayedGame game;
  game.WaitForHome();
  game.driver->Tap("Home/Page/SettingsButton");
  game.driver->WaitFor("Settings");
  // Derived from what he holds, so that exactly 30 are missing whatever the player starts with:
  // with 100 crystals the price is 130.
  const auto price = int64_t(Crystals()) + 30;
  // Asks for more crystals than he has, then waits until the offer of the missing ones is up and
  // the panel that was open has made way for it. The answer through done or failed comes only
  // later, when the offer is closed or the crystals arrive.
  const auto prepare = [&] {
    Adapter().PrepareForSpendHardCurrency(price, done, failed);
    game.driver->WaitFor("ExtraMoney/Panel");
    EXPECT_EQ(game.driver->Text("Need/Missing/Text"), "30");
    game.driver->WaitForNo("Settings");
  };
  prepare();
  game.driver->Tap("ExtraMoney/Panel/Close");
  game.driver->WaitFor("Settings");
  // Closing the offer without buying answers with -200. The exchange also empties the string, so
  // the second round starts with no answers and can check that none comes too early.
  EXPECT_EQ(std::exchange(answers, ""), "-200 ");
  // If this took a part of the crystals, the second prepare would no longer find 30 missing.
  Adapter().SpendHardCurrency(price, {});  // takes nothing

  prepare();
  std::string balance;  // of a screen that comes back
  // Stores the balance each time a change is announced. It must already be the new amount at that
  // moment, because a screen that returns reads it then.
  const auto showing = Adapter().OnChangeCurrency().Subscribe([&] { balance = Adapter().CurrencyAmount(); });
  EXPECT_EQ(answers, "");
  // Exactly what is missing, with no tap on the offer: the arrival of the crystals alone must
  // close it, bring Settings back and answer "done ".
  Adapter().AddHardCurrency(30);
  game.driver->WaitFor("Settings");
  EXPECT_EQ(balance, std::to_string(price));
  EXPECT_EQ(answers, "done ");
  Adapter().SpendHardCurrency(price, {});
  // He held precisely the price after the 30 were added, so paying it leaves nothing.
  EXPECT_EQ(Adapter().CurrencyAmount(), "0");
  game.driver->Key("Escape");
  game.Leave();  // which asks in an alert
}

TEST_F(PlayerTest, RulesHearWhenAScreenIsLeftInAnyWay) {
  PlayedGame game;
  game.WaitForHome();
  auto& navigation = The<INavigation>();
  auto& router = The<IRouter>();
  // Two rounds, one for each way out: first back through the history, then straight to another
  // page. The wait for leaving has to end in both.
  for (bool goesBack : {true, false}) {
    const auto opening = navigation.Open(RoutKeys::Hub::hubHeroesPage);
    game.driver->WaitUntil([&] { return opening.IsDone(); }, "the heroes");
    const auto leaving = navigation.WaitUntilLeft(RoutKeys::Hub::hubHeroesPage);
    // The page stays open for a moment to show that the wait doesn't end by itself before he
    // leaves.
    game.driver->Wait(0.5f);
    EXPECT_FALSE(leaving.IsDone());
    goesBack ? router.GoBack() : router.GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
    game.driver->WaitUntil([&] { return leaving.IsDone(); }, "the way out");
  }
}

TEST_F(PlayerTest, TheFrameworksFeaturesPayThroughTheAdapter) {
  using enum GameCore::BattlePassRewardType;
  PlayedGame game(WithServer());
  game.WaitForHome();
  auto& liveOps = The<FakeLiveOps>();

  // An ad answers once, and pays only when it was watched to its end.
  Adapter().ShowAds(done, failed);
  liveOps.ad.onClick({});
  liveOps.ad.onSuccess({});
  liveOps.ad.onSkip({});
  Adapter().ShowAds(done, failed);
  liveOps.ad.onSkip({});
  liveOps.hasAd = false;
  Adapter().ShowAds(done, failed);
  // One answer for each of the three requests: "done " for the ad that succeeded, where neither
  // the click before nor the skip after it adds anything, then -1 for the skipped ad and -1 when
  // there was no ad to show.
  EXPECT_EQ(answers, "done -1 -1 ");

  liveOps.passes[0].stages = {{.free = {{GameCore::TrackReward{0, R"({"amount": 5})"}}}},
                              {.paid = {{GameCore::TrackReward{0, R"({"reward_type": 8})"}}}}};
  // Levels count from 1, while the stages lie in a list from 0, so level 1 reads stages[0].
  auto offered = [](bool isPaid, int32_t level) {
    return Adapter().CanTakeBattlePassReward(1, {isPaid, level});
  };
  // In the order of the list: the free card of level 1 has a reward; its paid card is empty; the
  // paid card of level 2 holds the reward of type 8, for which the alternative is offered; level 3
  // lies past the last stage and level 0 before the first, and both must be answered without a
  // failure.
  EXPECT_THAT((std::vector{offered(false, 1), offered(true, 1), offered(true, 2), offered(true, 3),
                           offered(false, 0)}),
              ElementsAre(Base, NoneOrTaken, Alternative, NoneOrTaken, NoneOrTaken));

  // Seasons come back, and a skin can be had once.
  const GameCore::TrackReward skin{10, R"({"reward_type": 10, "skin_id": "gothic"})"};
  // Level 1 has the skin first and 5 crystals as its replacement; level 2 has the skin alone. Once
  // the skin is owned, level 1 switches to the replacement and level 2 stays with the skin.
  liveOps.passes[0].stages = {{.paid = {{skin, GameCore::TrackReward{0, R"({"amount": 5})"}}}},
                              {.paid = {{skin}}}};
  EXPECT_EQ(offered(true, 1), Base);
  The<UnitSkinManager>().TryPay("gothic");
  EXPECT_EQ(offered(true, 1), Alternative);
  EXPECT_EQ(offered(true, 2), Base) << "there is nothing else to give";
  liveOps.passes[0].taken = {{1, true}};
  EXPECT_EQ(offered(true, 1), Base) << "a skin that he has won stays on its card";

  const double before = Crystals();
  // This text is no JSON. It must pay nothing and break nothing, so that the 5 crystals counted
  // below come from the second call alone.
  Adapter().TakeBattlePassReward(1, {.AdditionalInfo = "no reward"});
  Adapter().TakeBattlePassReward(1, {.AdditionalInfo = R"({"currency": 1, "amount": 5})"});
  EXPECT_EQ(Crystals(), before + 5);
  EXPECT_FALSE(The<IRouter>().IsOrderLoading());
  Adapter().TakeDailyLoginReward({.AdditionalInfo = R"({"reward_type": 1, "chest_tire": 1})"});
  game.driver->WaitFor("ChestRewards/Continue");

  const auto gold = Adapter().CreateResourceList().at(0);
  EXPECT_TRUE(gold.icon.Exists());
  // Spending is all or nothing: one more than he holds is refused, and the exact amount goes
  // through and leaves 0. An id that isn't in the list, such as 77, is refused as well.
  const double held = Adapter().GetCurrentAmountOfResources(gold);
  EXPECT_FALSE(Adapter().SpendResource(gold.type, gold.id, held + 1));
  EXPECT_FALSE(Adapter().AddResource(gold.type, 77, 1));
  EXPECT_TRUE(Adapter().SpendResource(gold.type, gold.id, held));
  EXPECT_EQ(The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft), 0);
}

TEST_F(PlayerTest, PassesAreDressedByTheirKindAndSoldInTheStore) {
  // Declared before the game, and so destroyed after it, because the double below keeps a plain
  // pointer to this item.
  PELX::PELXShopItem paidTrack(engine::Json::Object({{"id", 1}, {"iap", "pass"}}), "");
  PlayedGame game(WithServer());
  game.WaitForHome();
  auto& liveOps = The<FakeLiveOps>();
  EXPECT_EQ(liveOps.passes[0].MainViewConfig()->GameIcon().Address(), "icons/pass");
  EXPECT_EQ(liveOps.passes[1].MainViewConfig()->GameIcon().Address(), "passes/gold");

  liveOps.passItems = {&paidTrack};
  // Called by hand once the double has its items, and before the purchases that rely on them.
  The<ShoppingManager>().PostInit();
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  Adapter().PurchaseBattlePass(1, done, failed);
  Adapter().PurchaseBattlePass(2, done, failed);  // not for sale
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Cancelled);
  Adapter().PurchaseBattlePass(1, done, failed);
  // Pass 1 is paid for, pass 2 has no item in the store, and the second try at pass 1 is
  // cancelled. The two failures share the code -1.
  EXPECT_EQ(answers, "done -1 -1 ");
}

TEST_F(PlayerTest, ASkinWhosePurchaseEndsWithoutItsScreenIsHisAllTheSame) {
  PlayedGame game(WithServer());
  game.WaitForHome();
  EXPECT_FALSE(The<UnitSkinManager>().Invoker().IsOwned("royal"));
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  // Buys straight from the store and drops the result, so no screen of the game is there to
  // receive it. The skin has to be handed over by the time the game is home again after the
  // restart.
  The<engine::Store>().Buy("skin_royal").Forget();
  game.Restart();
  game.WaitForHome();
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("royal"));
}

TEST_F(PlayerTest, ASkinThatWasBoughtForMoneyIsHisWhateverSaveHePlaysOnWith) {
  std::string older;
  // The hook runs again at each Restart. While older is empty it leaves the folder alone; once the
  // test fills it, the next start finds that text in main.state in place of the newer save. It is
  // captured by reference and declared before the game, so it outlives the hook.
  PlayedGame game({.beforeStart = [&older] {
    if (!older.empty()) engine::WriteFileSafely(The<engine::DataFolder>().Path("main.state"), older);
  }});
  game.WaitForHome();
  game.Restart();
  game.WaitForHome();
  // Read before the purchase, so this save knows nothing of the skin. The restart before it lets
  // the game write its state first; value() would throw if there were no file.
  const std::string before = engine::ReadFile(game.folder.Path("main.state")).value();
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  The<ShoppingManager>().BuyShopItem(*The<ShopState>().FindItem(51)).Forget();
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("royal"));
  // From here on the next start plays with the old save. If the skin were recorded in main.state
  // alone, it would be gone after this restart.
  older = before;
  game.Restart();
  game.WaitForHome();
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("royal"));
}

TEST_F(PlayerTest, OnlyTheFirstBattleEventOfTheCalendarCanBeFought) {
  PlayedGame game(WithServer());
  game.WaitForHome();
  EXPECT_FALSE(Adapter().CheckCanBattle(7, 0, {}));
  // The answer has to be in place before the calendar is asked for. Of its three events, 6 has
  // another type, 7 is the first of type 2 and 8 the second, so only 7 can be fought. Before the
  // calendar is loaded, even 7 is refused.
  The<engine::Answers>().Replace("events/get", engine::Answers::Text(R"({"response": {"current_event": [
      {"event_type": 1, "event_id": 6}, {"event_type": 2, "event_id": 7}, {"event_type": 2, "event_id": 8}]}})"));
  const auto loading = The<GameCore::Features::Events::EventsFeature>().GetMainInfo();
  game.driver->WaitUntil([&] { return loading.IsDone(); }, "the calendar");
  for (int32_t id : {6, 7, 8}) EXPECT_EQ(Adapter().CheckCanBattle(id, 0, {}), id == 7) << id;
}

}  // namespace
}  // namespace Tovaru::Game
