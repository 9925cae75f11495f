/*
 * Follows offers through the running game: triggers start them, they open by themselves, count
 * down, get sold and end, and their rewards are shown and paid. Tests either set off the real
 * triggers or put offers in place with RunOffers and OpenOffer, then drive the screens as a player
 * would and read the outcome back from the managers. The later ones watch the demonstrations that
 * some offers play behind their screen. These use the same battles as the home page, so closing
 * the screen has to bring the player's own story back.
 */
#include "app/testing/running_offers.h"
#include "engine/platform/store.h"
#include "engine/scene/templates.h"
#include "engine/ui/label.h"
#include "framework/router/rout_container.h"
#include "game/api/routes.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/skills/skill.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/ui/kit/currencies/shown_money.h"
#include "game/ui/shop/offers/offer_backgrounds.h"
#include "game/ui/shop/offers/reward_factory.h"
#include "tests/battle_testing.h"

namespace Tovaru::Game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class OffersTest : public PlayedBattleTest {
 protected:
  // The game may have started offers on its own by now; forgetting them gives each test an empty
  // start.
  OffersTest() : PlayedBattleTest({.player = app::TestPlayer::PastTutorial}) { ForgetOffers(); }

  engine::Driver& Player() { return *game.driver; }
  static OffersManager& Manager() { return The<OffersManager>(); }
  static MetaUpgradeManager& Upgrades() { return The<MetaUpgradeManager>(); }
  static double Crystals() { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); }
  // An offer without a history counts as bought 0 times.
  static int32_t Purchases(const char* id) {
    const auto* history = TheOffers().Storage().FindHistoryById(id);
    return history ? history->PurchaseCount : 0;
  }
  static std::vector<std::string> Running() {
    std::vector<std::string> ids;
    for (const RunningOffer& each : Manager().Running()) ids.push_back(each.activation.Id);
    return ids;
  }
  // The set is a copy that shrinks: each skill that appears with damage strikes out its own id,
  // and the wait ends when none is left. With {"blast"} the first harmful blast is enough.
  void WaitUntilHurtBy(std::set<std::string> skillIds) {  // each of them has hurt somebody
    Filter<Skill, CreateChangeHealth> hurting(GetWorld());
    const auto hearing = hurting.OnAdded().Subscribe([&](Entity skill) {
      // A change of health need not be a harmful one, so damage is asked for first.
      if (skill.Get<CreateChangeHealth>().HasDamage()) skillIds.erase(std::string(skill.Get<Skill>().Id()));
    });
    SecondsUntil([&] { return skillIds.empty(); });
  }
  void CloseOffer() {
    Player().Tap("OfferScreen/Page/Close");
    Player().WaitForNo("OfferScreen/Page");
    game.WaitForHome();
  }
  void Buy() {
    // This must come before the tap. Otherwise the local store would open its panel and wait for
    // an answer, as one test below lets it do.
    The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
    Player().Tap("OfferScreen/Page/Card/Panel/RealBuyButton");
    Player().WaitForNo("OfferScreen/Page");
  }
  void TurnTheChestsCards() {
    Player().WaitFor("ChestRewards/Continue");
    // The number of cards varies, so Escape is pressed until the button for closing appears.
    while (!Player().Sees("ChestRewards/Close")) {
      Player().Key("Escape");
      Player().Wait(0.3f);
    }
    Player().Tap("ChestRewards/Close");
    Player().WaitForNo("ChestRewards");
  }
  void GiveUpBattle() {
    game.StartBattle(0);
    game.CloseBattle();
  }
  void ExpectStoryBehindHome() {
    SecondsUntil([] { return !Battles().IsDemo() && Battles().IsLocationOpen() && Battles().IsHubSpawn(); });
    game.WaitForHome();
    // Another second, so that a demonstration which starts late is noticed too.
    Player().Wait(1);
    EXPECT_FALSE(Battles().IsDemo());
    // A property of the exploding dead and circling fireballs are traces that a demonstration
    // could leave in the player's own battle.
    EXPECT_FALSE(The<IGameState>().BattleProperties()->GetProperty("boomDeadBodyChance"));
    EXPECT_THAT(All<CircleMoveComponent>(), IsEmpty());
  }
};

TEST_F(OffersTest, TheThirdBattleBringsAnOfferThatShowsItselfOnceAndRunsOut) {
  // Battles that are given up count as well, and the count has to outlive the restart.
  GiveUpBattle();
  GiveUpBattle();
  game.Restart();
  game.WaitForHome();
  EXPECT_THAT(Running(), IsEmpty());
  game.StartBattle(0);
  // Without health the castle falls, so the third battle ends in a defeat and still brings the
  // offer.
  Castle().Get<Health>().SetValue(0);
  game.PlayBattle();
  EXPECT_THAT(Running(), ElementsAre("starter"));
  game.Restart();
  Player().WaitForText("Starter pack");
  EXPECT_TRUE(Player().SeesText("1 d 23 h"));
  CloseOffer();

  game.Restart(app::kDay);
  game.WaitForHome();
  Player().Wait(2);
  EXPECT_FALSE(Player().Sees("OfferScreen/Page"));
  // The offer runs for two days. Shortly after its start that reads "1 d 23 h"; a day later a
  // little less than 24 hours are left, shown as hours and minutes.
  EXPECT_THAT(Player().Text("MiniOffer"), testing::StartsWith("23:5"));
  // Still 1: coming home again has not opened it a second time.
  EXPECT_EQ(TheOffers().Storage().FindHistoryById("starter")->ViewCount, 1);

  game.Restart(app::kDay);
  game.WaitForHome();
  EXPECT_FALSE(Player().Sees("MiniOffer"));
  EXPECT_THAT(The<OffersState>().OffersViewed(), IsEmpty()) << "it is to show itself again next time";
}

TEST_F(OffersTest, NoneOpensAfterADefeatAndOnlyOneInTheFirstHour) {
  OfferEvents::RegisterTriggerEvent(LocationPassedTriggerEvent(0));
  OfferEvents::RegisterTriggerEvent(PropertyLevelUpTriggerEvent("fireballsSpeed", 1));
  // Two must run, or the end of this test could not tell an offer that is held back from one that
  // is missing.
  ASSERT_EQ(Running().size(), 2u);
  GiveUpBattle();
  game.WaitForHome();
  Player().Wait(2);
  EXPECT_FALSE(Player().Sees("OfferScreen/Page"));

  game.Restart();
  Player().WaitForText("The wizard");
  CloseOffer();
  // The other offer is still unseen, but it is handed out only after an hour has passed.
  EXPECT_FALSE(Manager().TakeUnseenOffer());
  game.BeAway(app::kHour);
  EXPECT_TRUE(Manager().TakeUnseenOffer());
}

TEST_F(OffersTest, WhatThePlayerDoesReachesTheTriggers) {
  // Whatever ran before is forgotten first, so the result names only what this deed has started.
  // Those offers keep running after the call, and the checks that follow some of the calls build
  // on that.
  auto startedBy = [&](const std::function<void()>& deed) {
    ForgetOffers();
    deed();
    return Running();
  };
  auto& rewards = The<RewardsManager>();
  // Plenty of gold, so that a lack of it cannot stop the upgrades below.
  rewards.TakeReward(CurrencyReward(CurrencyType::Soft, 1e6));
  EXPECT_THAT(startedBy([] { OpenGroupsUpTo("attack", 3); }), ElementsAre("light_archers"));
  OpenGroupsUpTo("defence", 5);
  EXPECT_THAT(Running(), ElementsAre("light_archers")) << "another category leaves it alone";
  OpenGroupsUpTo("attack", 5);
  EXPECT_THAT(Running(), IsEmpty()) << "he has what it sold";

  EXPECT_THAT(startedBy([] { Upgrades().Upgrade("fireballsSpeed"); }), ElementsAre("fire_ring"));
  Upgrades().GiveUpgrades("fireballsCount", 3);
  EXPECT_THAT(Running(), IsEmpty()) << "its levels no longer fit";
  // The same upgrade brought fire_ring before. That offer can no longer be sold, so another one
  // runs in its place.
  EXPECT_THAT(
      startedBy([] { OfferEvents::RegisterTriggerEvent(PropertyLevelUpTriggerEvent("fireballsSpeed", 1)); }),
      ElementsAre("treasure"))
      << "its fallback";

  // The slot is upgraded until it refuses; the condition does the work and the body stays empty.
  EXPECT_THAT(startedBy([] {
                while (The<SlotManager>().UpgradeSlot(0)) {
                }
              }),
              ElementsAre("treasure"));
  EXPECT_THAT(startedBy([&] {
                for (int count = 0; count < 15; ++count) rewards.TakeReward(ChestReward(ChestTier::Tier1));
              }),
              ElementsAre("treasure"));

  // Replaces the location's waves with four small ones and slays whatever comes until there is a
  // result, so a real victory takes little time.
  auto win = [&](int32_t location) {
    SetWaves(std::vector(4, Wave(0.5f, {1})), size_t(location));
    game.StartBattle(location);
    SlayUntil([] { return State().Info()->HasResult(); });
  };
  EXPECT_THAT(startedBy([&] { win(0); }), ElementsAre("wizard"));
  The<ActivitiesState>().Storyline().GetLocation(0)->SetRewardState(true);
  game.Restart();
  // After the restart the offer opens over the home page and has to be closed before the next
  // battle.
  Player().WaitForText("The wizard");
  CloseOffer();
  // One battle can set off more than one offer.
  EXPECT_THAT(startedBy([&] { win(1); }), ElementsAre("gothic", "blasting_bolts"));
}

TEST_F(OffersTest, ASkinThatThePlayerHasIsNotSoldToHimAgain) {
  RunOffers({"gothic"});
  EXPECT_THAT(Running(), ElementsAre("gothic"));
  // He gets the skin without buying the offer, and the offer ends all the same.
  The<UnitSkinManager>().TryPay("gothic");
  EXPECT_THAT(Running(), IsEmpty());
  ForgetOffers();
  OfferEvents::RegisterTriggerEvent(WavePassedTriggerEvent(1, 2));
  EXPECT_THAT(Running(), ElementsAre("treasure")) << "its fallback";
}

TEST_F(OffersTest, NothingIsNotSold) {
  // A default item has no rewards, like one of whose rewards none could be read. Such an item must
  // be refused, and so must a null one.
  const MixedOfferItem ofUnknownRewards;
  EXPECT_FALSE(Manager().IsCanTakeReward(&ofUnknownRewards));
  EXPECT_FALSE(Manager().IsCanTakeReward(nullptr)) << "the file no longer has it for this player";
}

TEST_F(OffersTest, BuyingPaysOnceEndsTheOfferAndShowsItsChest) {
  const double before = Crystals();
  OpenOffer(game, "starter");
  Buy();
  TurnTheChestsCards();
  game.WaitForHome();
  // The counter needs time to reach the new sum before its text is compared.
  Player().Wait(4);
  const double paid = Crystals();
  // At least 300: the offer's chest may hold crystals of its own.
  EXPECT_GE(paid, before + 300);
  EXPECT_FALSE(Player().Sees("MiniOffer"));
  EXPECT_TRUE(Player().SeesText(engine::ToText(paid)));

  game.Restart();
  game.WaitForHome();
  // Exactly the same sum: the restart must neither lose the payment nor repeat it.
  EXPECT_EQ(Crystals(), paid);
  EXPECT_EQ(Purchases("starter"), 1);
}

TEST_F(OffersTest, NoCounterGivesAwayWhatItsChestHolds) {
  const auto buyAndLook = [&](const char* button) {
    The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
    Player().Tap(button);
    Player().WaitFor("ChestRewards/Continue");
    // The money is his already, but while the chest is closed the counters must hold it back. Once
    // the cards are turned and the icons have had their time, nothing may be left unseen.
    EXPECT_GE(The<ShownMoney>().Unseen(CurrencyType::Hard), 300) << button;
    TurnTheChestsCards();
    Player().Wait(3);
    EXPECT_EQ(The<ShownMoney>().Unseen(CurrencyType::Hard), 0);
  };
  OpenOffer(game, "starter");
  buyAndLook("OfferScreen/Page/Card/Panel/RealBuyButton");
  // The same once more from the shop's strip, which has a button of its own.
  RunOffers({"wizard"});
  Player().Tap("ShopTab");
  Player().WaitForText("The wizard");
  buyAndLook("Offer[0]/RealBuyButton");
}

TEST_F(OffersTest, AnOfferOfUpgradesEndsAsBoughtAndPresentsThem) {
  OpenOffer(game, "light_archers");
  Buy();
  EXPECT_EQ(Purchases("light_archers"), 1);
  EXPECT_TRUE(Upgrades().IsOpenGroup("attack", "light"));
  Player().WaitForText("The chance that a shot becomes a beam");
}

TEST_F(OffersTest, APurchaseIsPaidAlsoWhenItsOfferHasEndedOrItsIdIsLost) {
  RunOffers({"gothic"});
  const double before = Crystals();
  const auto purchase = Manager().BuyOfferShopItem(Manager().Running().at(0).activation);
  Player().WaitFor("LocalStore/Panel");
  // The purchase is waiting in the store's panel while this jump in time ends the offer. What he
  // then pays for must still arrive.
  TheOffers().RegisterLifetimeEvent(GameCore::Features::Offers::TickLifetimeEvent(0, 1'000'000));
  ASSERT_THAT(Running(), IsEmpty());
  Player().Tap("LocalStore/Panel/Answers/Buy");
  Player().WaitUntil([&] { return purchase.IsDone(); }, "the purchase");
  EXPECT_TRUE(purchase.Result().Success());
  EXPECT_EQ(Crystals(), before + 200);
  EXPECT_EQ(Purchases("gothic"), 1);

  // The item decides what is paid and where it is counted, not the id that comes with it.
  // OFFER_TREASURE with the id of gothic still counts for treasure, and the two calls pay 150
  // crystals each: from 200 to 500.
  for (const char* id : {"", "gothic"})
    Manager().OfferItemPurchased(*TheOffers().Storage().FindShopItemByName("OFFER_TREASURE"), id);
  EXPECT_EQ(Crystals(), before + 500);
  EXPECT_EQ(Purchases("treasure"), 2);
}

TEST_F(OffersTest, ClosingEndsOnlyAnOfferThatAsksForIt) {
  OpenOffer(game, "starter");
  CloseOffer();
  EXPECT_TRUE(Player().Sees("MiniOffer"));
  // Nothing is left on the home page after this, so starter had made way for treasure, and closing
  // has ended treasure too.
  OpenOffer(game, "treasure");
  CloseOffer();
  EXPECT_FALSE(Player().Sees("MiniOffer"));
}

TEST_F(OffersTest, ItsScreenLeavesWithItAndWithNoOther) {
  OpenOffer(game, "treasure");
  RunOffers({"treasure"});  // another one ends
  Player().Wait(1);
  EXPECT_TRUE(Player().Sees("OfferScreen/Page"));
  // RunOffers takes the complete list of what is to run: an offer that is not named ends.
  RunOffers({});
  Player().WaitForNo("OfferScreen/Page");
}

TEST_F(OffersTest, AnOfferThatEndsLeavesTheScreenAboveItAlone) {
  OpenOffer(game, "wizard");
  Player().Tap("Rewards/Hero");
  Player().Wait(2);
  // Kept so that it can still be asked after the offer below it has ended.
  const auto top = The<Managers::Router::IRouter>().CurrentRout().Get();
  EXPECT_EQ(top->Data()->identifier, "hero_stat_alert");
  RunOffers({});
  Player().Wait(1);
  EXPECT_TRUE(top->IsActive());
  // Leaving the alert must lead straight home, as the offer's page beneath it has no offer any
  // more.
  Player().Key("Escape");
  Player().WaitForNo("OfferScreen/Page");
  game.WaitForHome();
}

TEST_F(OffersTest, AnOfferThatStartsAgainCountsDownAnew) {
  RunOffers({"starter"});
  game.BeAway(app::kHour);
  Player().Wait(2);
  // An offer put in place by RunOffers lasts a day: 24 hours less one hour and two seconds reads
  // 22:59. Running it again sets the clock back to the full day.
  EXPECT_THAT(Player().Text("MiniOffer"), testing::StartsWith("22:59"));
  RunOffers({"starter"});
  EXPECT_EQ(Player().Text("MiniOffer"), "1 d 0 h");
}

TEST_F(OffersTest, TheShopsStripSellsWhatRunsAndHidesWhenNothingDoes) {
  RunOffers({"wizard", "gothic"});
  Player().Tap("ShopTab");
  Player().WaitForText("The wizard");
  EXPECT_TRUE(Player().SeesText("New hero"));
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  // Once the wizard is sold, the next offer moves up to index 0, so the same path means gothic
  // from here on.
  Player().Tap("Offer[0]/RealBuyButton");
  Player().WaitForNoText("The wizard");
  EXPECT_EQ(Purchases("wizard"), 1);
  TurnTheChestsCards();

  Player().Tap("Offer[0]/Rewards/Skin");  // touches are back, though the button was bound anew
  Player().WaitForText("It feeds on the fallen");
  RunOffers({});
  EXPECT_FALSE(Player().Find("Content/Offers"));
}

TEST_F(OffersTest, AHeroIsNewOnlyToWhoeverLacksHim) {
  RunOffers({"wizard"});
  Player().Tap("ShopTab");
  Player().WaitForText("New hero");
  The<RewardsManager>().TakeReward(HeroReward("wizard", 1));  // the shop has chests, and the roulette
  // The shop stays open: the label has to go by itself while the offer remains.
  Player().Wait(0.1f);
  EXPECT_TRUE(Player().SeesText("The wizard") && !Player().SeesText("New hero"));
}

TEST_F(OffersTest, TheShopsStripPromisesTheGoldThatIsPaid) {
  RunOffers({"starter"});
  const std::string gold = "Offer[0]/Rewards/Currency[1]";
  // Passing location 2 triples the gold: 660 becomes 1980, shown as 1.98K. The location is passed
  // at the end of a round, so it counts from the second one on.
  for (const char* shown : {"660", "1.98K"}) {  // a crystal is worth more behind each location
    Player().Tap("ShopTab");
    Player().WaitFor(gold);
    EXPECT_EQ(Player().Text(gold), shown);
    Player().Tap("Shop/Page/TabBar/Tabs/BattleTab");
    game.WaitForHome();
    The<ActivitiesState>().Storyline().SetPassedLocation(2, true);
  }
}

TEST_F(OffersTest, RewardViewsAreUsedAgainInTheOrderOfTheRewards) {
  engine::Object& row = engine::Instantiate("shop/offers/rewards/row", &Player().Get("Home/Page"));
  auto& factory = row.Child("Default")->Get<OfferRewardFactory>();
  // Releases the views of the previous call, asks for one view per reward and writes the row down
  // as text. A view with a label reads "Currency:7", one without it just "Chest".
  auto show = [&](const char* json) {
    factory.ReleaseAllRewards();
    for (const RewardPtr& reward : engine::Read<std::vector<RewardPtr>>(engine::Json::Parse(json)))
      factory.GetRewardController(*reward);
    std::string shown;
    for (const auto* view : row.AllBelow<BaseOfferRewardItem>()) {
      const auto* label = view->GetObject().FindBelow<engine::ui::Label>();
      shown += view->GetObject().Name() + (label ? ":" + label->Text() : "") + " ";
    }
    return shown;
  };
  EXPECT_EQ(
      show(
          R"([{"amount": 1500}, {"currency": 1, "amount": 7}, {"reward_type": 4, "property_id": "damage", "upgrade_count": 3}])"),
      "Currency:1.5K Currency:7 Property:+3 ");
  // Levels start at 0 inside and at 1 on the card, so 6 is shown as 7.
  Upgrades().GetProperty("damage")->SetLevel(6);
  Player().Tap("Rewards/Property");
  Player().WaitFor("PropertyAlert");
  EXPECT_EQ(Player().Text("PropertyAlert/Card/Property/Level/Text"), "7");
  Player().Key("Escape");
  Player().WaitForNo("PropertyAlert");
  // The reward of type 7 and the unknown hero get no view and leave no gap: of four rewards two
  // are shown.
  EXPECT_EQ(
      show(
          R"([{"reward_type": 1}, {"reward_type": 7}, {"reward_type": 2, "hero_key": "nobody"}, {"amount": 2}])"),
      "Chest Currency:2 ");
  // Counted with the inactive ones: both currency views of the first call still exist, though the
  // second call needed only one.
  EXPECT_EQ(row.AllBelow<CurrencyOfferRewardItem>(true).size(), 2u);
  show(R"([{"reward_type": 1, "chest_tire": 2}])");
  Player().Wait(1);
  EXPECT_EQ(Player().Get("Rewards/Chest/MainImage").Get<engine::ui::Image>().GetSprite()->name,
            "chests/tier_2");

  OpenGroupsUpTo("defence", 1);
  // The view follows what is open: three stats after the first group, and a single one after the
  // sixth.
  show(R"([{"reward_type": 5, "category_id": "defence"}])");
  EXPECT_EQ(row.AllBelow<CategoryUpgradeStatController>().size(), 3u);
  OpenGroupsUpTo("defence", 6);
  show(R"([{"reward_type": 5, "category_id": "defence"}])");
  EXPECT_EQ(row.AllBelow<CategoryUpgradeStatController>().size(), 1u) << "its last group";
}

TEST_F(OffersTest, ThePreviewShowsAnOffersHeroOrHides) {
  RunOffers({"wizard", "starter"});
  engine::Object& view = engine::Instantiate("shop/offers/unit_preview", &Player().Get("Home/Page"));
  view.Get<OfferUnitPreviewController>().Init("wizard");
  // The rig is loaded over time, so the hero has to be ready before the preview is judged.
  SecondsUntil([&] { return view.FindBelow<RigContainer>()->IsInit(); });
  Player().Wait(1);
  // The shape behind him turns, so after a second its angle is no longer 0.
  EXPECT_NE(view.Child("ShapeImage")->Rotation().z, 0);
  // This offer has no hero, and the preview must hide instead of keeping the previous one.
  view.Get<OfferUnitPreviewController>().Init("starter");
  EXPECT_FALSE(view.IsActive());
}

TEST_F(OffersTest, WhatOffersSellWorksInARealBattle) {
  OpenGroupsUpTo("attack", 6);
  OpenGroupsUpTo("defence", 5);
  // High levels make the rare effects come up soon enough to wait for.
  for (const char* key : {"reboundChance", "boomDeadBodyChance", "fireballsCount"})
    Upgrades().GetProperty(key)->SetLevel(100);
  SetWaves({Wave(20, {120})});
  game.StartBattle(0);
  WaitUntilHurtBy({"lightning_hit", "blast", "circling_fire_hit"});
  // The number of fireballs does not simply follow the level: at 100 there are 6.
  EXPECT_EQ(All<CircleMoveComponent>().size(), 6u);
}

// ---- Demonstrations ----

TEST_F(OffersTest, EveryShotOfTheLightArchersLeapsAndThePlayerKeepsHisOwn) {
  // The demonstration dresses the castle's archers differently and gives them upgrades, so his own
  // look is noted first and compared at the end.
  const std::string own = Upgrades().State().PlayerState().CastlePeopleRigId();
  OpenOffer(game, "light_archers");
  EXPECT_FALSE(Player().Sees("Home/Page"));
  SecondsUntil([] { return All<BeamComponent>().size() > 1; });
  CloseOffer();
  ExpectStoryBehindHome();
  EXPECT_EQ(Upgrades().State().PlayerState().CastlePeopleRigId(), own);
  EXPECT_EQ(Upgrades().GetProperty("reboundCount")->Level(), 0);
}

TEST_F(OffersTest, FallenEnemiesBlowUpBesideAHeroWhoLeavesThemToTheCastle) {
  OpenOffer(game, "blasting_bolts");
  // The hero is weakened for the show. The check for an empty list must come first, since he may
  // not be there yet.
  SecondsUntil([] { return !All<HeroTag>().empty() && All<HeroTag>()[0].Get<Power>().value < 1; });
  WaitUntilHurtBy({"blast"});
  CloseOffer();
  ExpectStoryBehindHome();
}

TEST_F(OffersTest, TheOfferedFireballsCircleAndBurn) {
  OpenOffer(game, "fire_ring");
  SecondsUntil([] { return All<CircleMoveComponent>().size() == 4; });
  WaitUntilHurtBy({"circling_fire_hit"});
}

TEST_F(OffersTest, ADemonstrationIsUndoneHoweverSoonItsScreenCloses) {
  RunOffers({"blasting_bolts"});
  // Setting up a demonstration takes several frames, so the screen is closed at different moments
  // of it, from at once to well into the show. Each round ends at home, where the next one can
  // begin.
  for (int frames : {0, 1, 2, 4, 8, 30}) {
    SCOPED_TRACE(frames);
    using namespace Managers::Router;
    auto& router = The<IRouter>();
    // The asynchronous call tells when the offer is open, so the steps are counted from there.
    const auto opening = router.GoToAsync(RoutKeys::Hub::offer, {}, false,
                                          {RoutArgKeys::Hub::Offer::offerId("blasting_bolts")});
    Player().WaitUntil([&] { return opening.IsDone(); }, "the offer");
    Player().Step(frames);
    router.GoBack();
    ExpectStoryBehindHome();
  }
}

TEST_F(OffersTest, ADemonstrationThatLacksItsDataGivesTheHomePageBack) {
  // He has not opened this property, so the demonstration fails with this error, which must be
  // allowed before it is raised.
  game.AllowError("There is no open property fireballsCount");
  const auto rewards = engine::Read<std::vector<RewardPtr>>(
      engine::Json::Parse(R"([{"reward_type": 4, "property_id": "fireballsCount"}])"));
  engine::Instantiate("shop/offers/backgrounds/fire", &Player().Get("Home/Page"))
      .Get<OfferAlertBackgroundController>()
      .SetViewRewards(rewards);
  // The location has to be seen closing first; otherwise the next check could pass before the
  // demonstration has even begun.
  SecondsUntil([] { return !Battles().IsLocationOpen(); });
  ExpectStoryBehindHome();
}

}  // namespace
}  // namespace Tovaru::Game
