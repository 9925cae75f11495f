/*
 * Plays the shop and the roulette of a running game through its driver and compares what the
 * screen says with what the managers hold. The fixtures start a game, set a known balance and walk
 * to the screen under test; the tests then tap objects by path, wait for a route or an object, and
 * read texts, currencies or save data. Steps within a test share one game's state, so their order
 * matters. Tests without a fixture start a game with other content or another player, or call the
 * chest merging directly.
 */
#include <gmock/gmock.h>

#include "app/testing/changed_content.h"
#include "app/testing/played_game.h"
#include "engine/core/text.h"
#include "engine/platform/store.h"
#include "engine/ui/scroll_view.h"
#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/meta/offers/offer_shop_item.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "framework/meta_ui/lucky_wheel/lucky_wheel.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/chests/merge_chests.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/story/storyline_state.h"
#include "game/ui/kit/purchases/buying.h"
#include "game/ui/shop/cards/price_info_button.h"
#include "game/ui/shop/page/shop_canvas.h"
#include "game/ui/shop/roulette/reward_panel.h"
#include "game/ui/shop/roulette/roulette_canvas.h"

namespace Tovaru::Game {
namespace {

using enum CurrencyType;
using namespace Managers::Router;

// GoogleTest builds a new fixture for each test, so no balance, status or bought item carries over
// from one test to the next.
class ShopPage : public testing::Test {
 protected:
  // The order counts: the managers can be set up only once the game has reached home, and the shop
  // is entered last so that it opens with 1000 crystals and the overridden status already in
  // place.
  ShopPage() {
    game.WaitForHome();
    Hold(Hard, 1000);
    Shop().Status().OverrideStatus(StatusType::Diamond);  // or spending would lead to his promotion
    Shop().Status().OnShowAlert();
    Enter();
  }

  engine::Driver& Player() { return *game.driver; }
  static ShopState& Shop() { return The<ShopState>(); }
  static IRouter& Router() { return The<IRouter>(); }
  static double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
  // Replaces the balance outright instead of adding to it, so a test can state exact sums
  // afterwards whatever the saved player owned.
  static void Hold(CurrencyType type, double amount) {
    The<MetaCurrencyManager>().ReplaceCurrency(type, amount);
  }

  // The route alone is not enough: the router may already name the new screen while an order is
  // loading or the loading cover is up, and taps would then come too early. The route's text names
  // the wait.
  void WaitForScreen(const RoutKey& rout) {
    const auto isThere = [&] {
      return The<INavigation>().CurrentRout() == rout && !Router().IsOrderLoading() &&
             !Router().IsLoadingActive();
    };
    Player().WaitUntil(isThere, rout.Text());
  }
  void Enter() {
    Player().Tap("ShopTab");
    WaitForScreen(RoutKeys::Hub::hubShopPage);
  }
  // For objects inside the scrolling page, which may lie outside the view. Things that are in view
  // anyway, such as tabs, alerts and the store's panel, are tapped through the driver directly.
  void Tap(const std::string& name) {
    Player().ScrollTo(name);
    Player().Tap(name);
  }
  // Puts a prefab under the open shop page and names it "Widget", the path by which the tests find
  // it. The page must therefore exist, and an earlier widget should be destroyed before a second
  // is made, or the name would fit both.
  template <class T>
  T& MakeWidget(const std::string& address) {
    engine::Object& object = engine::Instantiate(address, &Player().Get("Shop/Page"));
    object.SetName("Widget");
    return object.Get<T>();
  }

  // As a member it is built before the constructor's body runs and outlives the body of the test,
  // so widgets left under the page live longer than the test's local variables.
  app::PlayedGame game{{.player = app::TestPlayer::Late}};
};

// Compares configuration with screen, so a pack added to the data without a card, or a roulette
// reward that cannot be converted, is noticed here.
TEST_F(ShopPage, EveryPackHasACardAndEveryRarityAWeight) {
  const auto isPack = [](const ShopItem& item) {
    return item.Data().itemType == ShopItemType::Pack && item.Data().FirstAward();
  };
  const engine::Object& page = Player().Get("Shop/Page");
  EXPECT_EQ(page.AllBelow<ShopCardItem>().size(), std::ranges::count_if(Shop().ShopItems(), isPack));
  // The wider search must find no more cards than the plain one, so no surplus card stays hidden
  // on the page.
  EXPECT_EQ(page.AllBelow<ShopCardItem>(true).size(), page.AllBelow<ShopCardItem>().size());
  EXPECT_EQ(page.AllBelow<SpeedItemController>().size(), The<BattleRewardConfig>().speedX2Cost.size());

  const auto& roulette = The<RouletteFeature>();
  for (const auto& slot : roulette.CurrentElementConfig()->Rewards) {
    const RewardPtr reward = ConvertToBaseReward(slot.MainReward.value());
    ASSERT_TRUE(reward) << slot.Id;
    EXPECT_GT(roulette.Config().WeightOf(slot.MainReward->Rarity), 0) << slot.Id;
    // Reads as "a castle skin implies an alternative": a skin can be owned already, and its slot
    // then has to offer something else.
    EXPECT_TRUE(reward->Type() != RewardType::CastleSkin || slot.AlternativeReward) << slot.Id;
  }
}

TEST_F(ShopPage, CrystalsComeFromTheStoreOnceAndACancelChangesNothing) {
  Player().Tap("Shop/Page/TabBar/Tabs/BattleTab");
  game.WaitForHome();
  Player().Tap("Home/Page/TopBar/AddCurrency");  // bound a second time
  WaitForScreen(RoutKeys::Hub::hubShopPage);

  Tap("Crystals/Items/Card1/Real");
  Player().Tap("LocalStore/Panel/Answers/Cancel");
  // Waits for the loading to end after the cancel as well, since the next purchase needs the page
  // to take input again.
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  EXPECT_EQ(Held(Hard), 1000);

  EXPECT_EQ(Player().Text("Crystals/Items/Card1/Bonus/Text"), "+16");
  Tap("Crystals/Items/Card1/Real");
  Player().Tap("LocalStore/Panel/Answers/Buy");
  Player().WaitUntil([] { return Drops::FindDropSystem()->AmountItems() > 0; }, "flying crystals");
  // The cancelled attempt left 1000, so the whole gain of 96 comes from the single purchase that
  // went through.
  EXPECT_EQ(Held(Hard), 1096);
}

// The purchase outlives the button that began it, so lifting the loading cover must not depend on
// that button still being there.
TEST_F(ShopPage, InputComesBackWhenTheButtonHasGoneDuringItsPurchase) {
  auto& button = MakeWidget<RealButton>("kit/purchases/real");
  button.Init(*Shop().FindItem(11));
  Player().Tap("Widget");
  button.GetObject().Destroy();
  Player().Tap("LocalStore/Panel/Answers/Buy");
  Player().WaitForNo("ShopLoading");
  // An ordinary purchase right after shows that taps reach the page again; a cover left behind
  // would swallow this one.
  Tap("Keys/Items/Card2/Price");
  EXPECT_EQ(Held(Keys), 893);

  // One that the store does not sell ends at once, while the cover is still coming.
  int bought = 0;
  auto& other = MakeWidget<RealButton>("kit/purchases/real");
  const auto heard = other.OnSuccess().Subscribe([&] { ++bought; });
  other.Init(*Shop().FindItem(21));
  Player().Tap("Widget");
  Player().Wait(1);
  // The second tap only counts if the first purchase took its cover away again, hence two
  // successes and not one.
  Player().Tap("Widget");
  EXPECT_EQ(bought, 2);
}

TEST_F(ShopPage, ASaleShowsTheOldPriceAndRoundsHalvesToEven) {
  auto& button = MakeWidget<RealButton>("kit/purchases/real_sale");
  GameCore::Features::Offers::OfferShopItem item(engine::Json::Object({{"default_price", "$4.99"}}));
  // These discounts are exact in binary, so the halves are real ones: 12.5 goes down to 12 and
  // 37.5 up to 38, both to the even neighbour. Rounding halves up would give 13 for the first.
  for (const auto& [discount, text] : {std::pair{0.125f, "−12%"}, {0.375f, "−38%"}, {0.75f, "−75%"}}) {
    item.Discount = discount;
    button.Init(item);
    EXPECT_EQ(Player().Text("Widget/Sale/Badge"), text);
  }
  // Still the last discount of the loop: the price of $4.99 is a quarter of the old one, 4.99 /
  // 0.25 = 19.96, which is shown as $20.00.
  EXPECT_EQ(Player().Text("Widget/OldPrice"), "$20.00");
  item.Discount = 0;
  // The button is not given the item again, yet has to see the changed discount, so it works on
  // the caller's item and not on a copy.
  button.UpdateView();
  EXPECT_FALSE(Player().Find("Widget/OldPrice") || Player().Find("Widget/Sale/Badge"));
  // The item is a local and goes away with this test's body, while the button stays under the
  // page; it has to let go of the item first.
  button.Dispose();
}

// Follows one pack through three states: the plain amount, the amount with a quarter added, and a
// different one again while the merchant's bonus runs. What is promised at the end must be what is
// paid.
TEST_F(ShopPage, InGoldMadnessAPackShowsAndPaysItsBonus) {
  const double plain = The<MetaCurrencyManager>().GetSoftValueByHard({}, 10);
  EXPECT_EQ(Player().Text("Gold/Items/Card1/RewardText"), engine::ToText(plain));
  // Five battles in location 2 are enough to bring the gold madness, and the open page has to
  // switch its cards over without being entered again.
  The<ActivitiesState>().Storyline().GetLocation(2)->SetBattleCount(5);
  Player().WaitUntil([&] { return Player().Find("Content/Gold/Madness"); }, "gold madness");
  EXPECT_EQ(Player().Text("Gold/Items/Card1/MadnessReward/Before"), engine::ToText(plain));
  const auto promised = [&] { return Player().Text("Gold/Items/Card1/MadnessReward/Now"); };
  EXPECT_EQ(promised(), engine::ToText(plain * 1.25));

  auto& bonuses = The<GBonusUpgradeManager>();
  EXPECT_TRUE(bonuses.Pay(bonuses.Bonuses().Find("merchant")->entity));
  Player().Wait(2);
  EXPECT_NE(promised(), engine::ToText(plain * 1.25));
  game.BeAway(1800);  // the merchant has left
  Player().Wait(2);
  EXPECT_EQ(promised(), engine::ToText(plain * 1.25));
  // A tiny known balance makes the sum below exact: whatever is held beyond this 1 was paid by the
  // pack.
  Hold(Soft, 1);
  Tap("Gold/Items/Card1/Price");
  EXPECT_EQ(Held(Soft), 1 + plain * 1.25);
}

TEST_F(ShopPage, APackOfGoldSaysWhatItPaysWhileTheMerchantIsThere) {
  auto& bonuses = The<GBonusUpgradeManager>();
  EXPECT_TRUE(bonuses.Pay(bonuses.Bonuses().Find("merchant")->entity));
  Hold(Soft, 1);
  Player().Wait(1.5f);
  const std::string promised = Player().Text("Gold/Items/Card1/RewardText");
  Tap("Gold/Items/Card1/Price");
  // The 1 held beforehand is taken off and the fraction dropped, since the card's text shows whole
  // gold while the balance keeps fractions.
  EXPECT_EQ(engine::ToText(std::floor(Held(Soft) - 1)), promised);

  // A billion is far beyond the balance, so the alert is sure to open. Its result is not awaited,
  // because the test itself has to go on and act while the alert is up.
  ShowExtraMoneyAlert({Soft, 1e9}).Forget();
  WaitForScreen(RoutKeys::Alerts::extraMoneyAlert);
  EXPECT_EQ(Player().Text("Packs/Row[0]/Card[0]/RewardText"), promised);
  game.BeAway(1800);  // he has left
  Player().Wait(2);
  // The alert stays open while the bonus runs out, so its cards have to follow the change just as
  // those on the shop page do.
  EXPECT_NE(Player().Text("Packs/Row[0]/Card[0]/RewardText"), promised);
}

// The badge counts gifts that wait: one on the first day and, after two days away, days 1, 2 and
// 3. Once all three are taken the block offers its info button in place of the take button.
TEST_F(ShopPage, TheDailyBlockStartsTheCalendarAndCountsTheDaysThatWait) {
  EXPECT_EQ(Player().Text("Daily/Take/Badge"), "1");
  game.BeAway(2 * app::kDay);
  Player().Wait(2);
  EXPECT_EQ(Player().Text("Daily/Take/Badge"), "3");
  for (const int32_t day : {1, 2, 3})
    The<GameCore::Features::DailyLogin::DailyLoginFeature>().TakeReward(day, false);
  Player().Wait(2);
  EXPECT_TRUE(Player().Find("Daily/Info") && !Player().Find("Daily/Take"));
}

TEST(DailyBlock, ACalendarThatIsReplacedOrComesBackLeavesOutNoDay) {
  const char *calendars = "config/remote/daily_login_defaults.json", *hub = "config/remote/hub_config.json";
  // Declared before the game, so the changed folder outlives the game that reads from it.
  app::ChangedContent content;
  app::PlayedGame game({.content = content.folder.Path(), .player = TestPlayer::Late});
  // Expects a calendar of which exactly the first day waits, and takes that day. It begins at
  // home, so it may follow the start of the game or a restart.
  const auto takeGiftOf = [&game](int32_t calendar) {
    game.WaitForHome();
    game.driver->Tap("ShopTab");
    game.driver->Wait(2);
    EXPECT_EQ(game.driver->Text("Daily/Take/Badge"), "1");
    auto& daily = The<GameCore::Features::DailyLogin::DailyLoginFeature>();
    EXPECT_EQ(daily.CurrentElementConfig()->id, calendar);
    EXPECT_TRUE(daily.TakeReward(1, false));
  };
  // Restarts so that changed content is read, then expects neither button: today's gift is gone,
  // even if the calendar it came from has been replaced since.
  const auto seeNoGift = [&game] {
    game.Restart();
    game.WaitForHome();
    game.driver->Tap("ShopTab");
    game.driver->Wait(2);
    EXPECT_FALSE(game.driver->Find("Daily/Take") || game.driver->Find("Daily/Info")) << "nothing to look at";
  };
  takeGiftOf(1);
  // Both files have to change together: one gives the calendar its id, the other names the id that
  // the season uses.
  for (const auto& [file, before, now] : {std::tuple(calendars, "\"id\": 1,", "\"id\": 2,"),
                                          {hub, "\"season_repeat_id\": 1", "\"season_repeat_id\": 2"}}) {
    const std::string text = engine::ReadFile(content.folder.Path(file)).value();
    content.Replace(file, engine::Replace(text, before, now));
  }
  seeNoGift();
  // Only a new day brings the second calendar's gift, and it starts at its own first day.
  game.Restart(app::kDay);
  takeGiftOf(2);
  content.Mend(
      calendars);  // as if a newer one with a mistake had given way; the other still names the second
  seeNoGift();
  game.Restart(app::kDay);
  // The first calendar is back, and its day 1 can be taken again although it was taken at the
  // start of the test.
  takeGiftOf(1);
}

TEST_F(ShopPage, APackOfChestsIsOnePaymentAndOneScreen) {
  Hold(Keys, 9);
  Tap("Chests/Items/Card1/Pack/PackPrice");
  WaitForScreen(RoutKeys::Hub::chestRewards);
  double cards = 0, keys = 0;
  // Adds up what the one rewards screen was given. Heroes are told apart by reward type first, and
  // only the other entries are asked for their currency.
  for (const RewardChestData& entry : Router().GetRoutArgData(RoutArgKeys::Hub::ChestRewards::rewards)) {
    if (entry.rewardType == RewardType::Hero) cards += entry.count;
    if (entry.rewardType != RewardType::Hero && entry.currencyType == Keys) keys += entry.count;
  }
  // All 9 keys went into the pack, so the keys held now are just those that came out of the
  // chests.
  EXPECT_EQ(Held(Keys), keys);
  EXPECT_GE(cards, 5);
  // One step back must lead straight to the shop; a screen for each chest would show the next one
  // here.
  Router().GoBack();
  WaitForScreen(RoutKeys::Hub::hubShopPage);
}

TEST_F(ShopPage, EachChestOfAnItemIsShown) {
  ShopItemData data;
  data.awards = {std::make_shared<ChestReward>(ChestTier::Tier1),
                 std::make_shared<ChestReward>(ChestTier::Tier2)};
  ShopItem item(data, "");
  auto& card = MakeWidget<ChestShopCardItem>("shop/cards/chest");
  card.Init(item);
  Player().Tap("Widget/Price");
  // The screens come in the order of the awards, and the second opens only when the first is put
  // away.
  for (const ChestTier tier : {ChestTier::Tier1, ChestTier::Tier2}) {
    WaitForScreen(RoutKeys::Hub::chestRewards);
    // Gives the screen time to settle, because both chests use the same route and the route alone
    // cannot tell them apart.
    Player().Wait(1);
    const std::string shown = Router().GetRoutArgData(RoutArgKeys::Hub::ChestRewards::chestId);
    EXPECT_EQ(shown, The<ChestsManager>().GetLocationChestId(tier));
    Router().GoBack();
    Player().Wait(1);
  }
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  // The card was set up with a local item and would otherwise stay under the page after that item
  // is gone.
  card.GetObject().Destroy();
}

// Entries keep the place where they first appear: gold, archer, knight, crystals. Gold becomes 300
// + 300 = 600 and the archer 2 + 2 = 4, and the gold that replaces his cards is added up within
// his entry as well, again to 600.
TEST(ChestPacks, EqualEntriesAddUpAndOthersStayApart) {
  const RewardChestData gold(RewardType::Currency, Soft, 300), crystals(RewardType::Currency, Hard, 1);
  RewardChestData archer(RewardType::Hero, "archer", 2), knight(RewardType::Hero, "knight", 1);
  archer.replacedChestData = {gold};
  const ChestTakeResult chests[] = {{"first", {gold, archer}}, {"second", {knight, archer, crystals, gold}}};
  const ChestTakeResult merged = MergeChests(chests);
  EXPECT_EQ(merged.chestId, "first");
  ASSERT_EQ(merged.rewards.size(), 4u);
  EXPECT_EQ(merged.rewards[0].count, 600);
  EXPECT_EQ(merged.rewards[1].count, 4);
  EXPECT_EQ(merged.rewards[1].replacedChestData.at(0).count, 600);
  EXPECT_EQ(merged.rewards[2], knight);
  EXPECT_EQ(merged.rewards[3], crystals);
}

// A hero entry inside the replacement data holds the cards he really took. Here one chest gives 5,
// all taken, and the other 6, of which he takes 1 and gets 50 gold for the rest. Merged that is 11
// cards, 5 + 1 = 6 of them taken, with the gold unchanged; without the full 5 the sum would come
// out too low.
TEST(ChestPacks, CardsThatAHeroCouldTakeOnlyInPartKeepTheirGold) {
  const RewardChestData gold(RewardType::Currency, Soft, 50);
  const RewardChestData all(RewardType::Hero, "archer", 5);
  RewardChestData some(RewardType::Hero, "archer", 6);
  some.replacedChestData = {gold, {RewardType::Hero, "archer", 1}};
  RewardChestData expected(RewardType::Hero, "archer", 11);
  expected.replacedChestData = {gold, {RewardType::Hero, "archer", 6}};
  EXPECT_THAT(MergeChests(std::array{ChestTakeResult{"", {all}}, ChestTakeResult{"", {some}}}).rewards,
              testing::ElementsAre(expected));
}

TEST_F(ShopPage, TheTutorialsChestIsFreeUntilTheShopOpensAgain) {
  // Asking for the target is what makes the chest free, so it has to come before the look at the
  // price.
  const UIButton* target =
      Player().Get("Shop").Get<ShopCanvas>().GetTriggerTarget(TutorialTriggerKey::OpenChest);
  ASSERT_TRUE(target);
  EXPECT_TRUE(Player().Sees("Chests/Items/Card1/Price/FreeText"));
  // Going to the shop while already in it opens it anew, this time with an object to scroll to,
  // and that ends the free chest.
  Router().GoTo(RoutKeys::Hub::hubShopPage, {}, false,
                {RoutArgKeys::Hub::HubShopPage::toScrollObject(ToScroll::Crystalls)});
  Player().Wait(1);
  EXPECT_FALSE(Player().Find("Chests/Items/Card1/Price/FreeText"));
  EXPECT_TRUE(Player().Sees("Crystals/Items/Card1/Heap") && Player().Sees("Crystals/Items/Card6/Real"));
}

TEST_F(ShopPage, GiftsAreTakenOnceAndComeBackWhileThePlayerLooks) {
  for (int round = 0; round < 3; ++round) {
    for (const std::string gift : {"FreeGift", "AdsGift", "Content/ProGift/ProGift"}) {
      // The four balances are summed because a gift may pay in any of these currencies.
      const double before = Held(Soft) + Held(Hard) + Held(Soft2) + Held(Keys);
      Tap(gift + "/Take");
      EXPECT_GT(Held(Soft) + Held(Hard) + Held(Soft2) + Held(Keys), before) << gift;
      EXPECT_FALSE(Player().Find(gift + "/Take")) << gift;
      EXPECT_EQ(Player().Text(gift + "/Waiting/TimerText"), "04:00:00");
    }
    // Five hours are more than the four each gift has to wait, so the next round finds all of them
    // ready. The page is not left in between and has to bring the buttons back itself.
    for (const auto& [kind, gift] : Shop().Free().ActiveRewards()) gift->AddTimeDebug(5 * 3600);
    Player().Wait(1.2f);
  }
}

// The ad item gives 10 minutes, 600 seconds, and vanishes while speed is left. Item 2 then adds
// 3600 for 20 crystals, which makes 4200. The tolerance of 5 allows for the time that runs off
// meanwhile.
TEST_F(ShopPage, SpeedForAnAdIsOnlyThereWhileNoneIsLeft) {
  const BattleSpeedInfo& speed = The<BattleSpeedInfo>();
  EXPECT_EQ(Player().Text("Item1/Time"), "10 MIN");
  Player().ScrollTo("Item1/Ads");
  const engine::Vec2 right = Player().Center("Item1/Ads") + engine::Vec2{60, 0};
  Player().TapAt(right);
  // The item below moves up under the finger, so a quick second tap must not buy it; the crystals
  // checked next prove that nothing was spent.
  Player().TapAt(right);  // where the next item has come
  EXPECT_EQ(Held(Hard), 1000);
  EXPECT_NEAR(speed.Timer(), 600, 5);
  EXPECT_FALSE(Player().Find("Speed/Items/Item1"));
  Player().Wait(0.5f);
  Tap("Item2/Price");
  EXPECT_NEAR(speed.Timer(), 4200, 5);
  EXPECT_EQ(Held(Hard), 980);
}

TEST_F(ShopPage, SpeedThatWasWonOnTheRouletteCountsAtOnce) {
  ASSERT_TRUE(Player().Find("Speed/Items/Item1"));
  BattleSpeedReward prize;
  prize.amount = 1800;
  The<RewardsManager>().TakeReward(prize);
  Player().Wait(0.1f);
  EXPECT_FALSE(Player().Find("Speed/Items/Item1"));
}

// Passing the first location is what brings speed into the shop; until then a fresh player must
// not be offered any.
TEST(Shop, SpeedIsSoldOnceBattlesHaveItsButton) {
  app::PlayedGame game{{.player = app::TestPlayer::Fresh}};  // spared the tutorial
  const auto sellsSpeed = [&] {
    game.driver->Tap("ShopTab");
    game.driver->WaitFor("Shop/Page");
    // Without this pause a missing item could simply mean that the page is not filled yet.
    game.driver->Wait(1);
    return game.driver->Find("Speed/Items/Item1") != nullptr;
  };
  game.WaitForHome();
  EXPECT_FALSE(sellsSpeed());
  game.driver->Tap("CastleTab");
  game.driver->WaitFor("Castle/Page");
  The<ActivitiesState>().Storyline().SetPassedLocation(1, false);
  EXPECT_TRUE(sellsSpeed());
}

// A full box opens its alert on the next visit only; the second visit shows just the timer. Buying
// costs 60 crystals, 1000 down to 940, and starts the box again at 0 of 10, where only the locked
// button with its explanation is left.
TEST_F(ShopPage, AFullBoxOfKeysSaysSoOnceAndIsEmptiedByBuyingIt) {
  Shop().KeysBox().Add(1000);
  Router().GoTo(RoutKeys::Hub::hubShopPage);
  WaitForScreen(RoutKeys::Hub::keysBoxAlert);
  Player().Tap("KeysBoxAlert/Panel/Close");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  Router().GoTo(RoutKeys::Hub::hubShopPage);
  Player().Wait(1);
  EXPECT_TRUE(Player().Find("Content/KeysBox/Timer"));
  Tap("Content/KeysBox/Price");
  EXPECT_EQ(Held(Keys), 898);
  EXPECT_EQ(Held(Hard), 940);
  EXPECT_EQ(Player().Text("Content/KeysBox/Progress"), "0/10");
  EXPECT_FALSE(Player().Find("Content/KeysBox/Price")) << "an empty one is not for sale";
  Tap("Content/KeysBox/Locked");
  WaitForScreen(RoutKeys::Hub::keysBoxInfo);
}

TEST_F(ShopPage, TheLastChanceForAFullBoxWaitsUntilThePlayerIsBackOnThePage) {
  Shop().KeysBox().Add(1000);
  Tap("Content/KeysBox/Info");
  WaitForScreen(RoutKeys::Hub::keysBoxAlert);
  Player().Tap("KeysBoxAlert/Panel/Close");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  Router().GoTo(RoutKeys::Hub::roulette);
  WaitForScreen(RoutKeys::Hub::roulette);
  // A day is enough for the box's time to come to its end, but on the roulette the alert must hold
  // back, or it would cover a screen that has nothing to do with it.
  game.BeAway(app::kDay);
  Player().Wait(2);
  EXPECT_EQ(The<INavigation>().CurrentRout(), RoutKeys::Hub::roulette);
  Router().GoBack();
  WaitForScreen(RoutKeys::Hub::keysBoxAlert);
}

TEST_F(ShopPage, KeysThatWereBoughtInTheAlertFlyOnTheReturn) {
  Shop().KeysBox().Add(1000);
  // Closing comes first because it leaves the box full for the second pass. Only the purchase
  // sends keys flying and brings back the progress display, so both checks follow the same flag.
  for (const bool buys : {false, true}) {
    Tap("Content/KeysBox/Info");
    WaitForScreen(RoutKeys::Hub::keysBoxAlert);
    Player().Tap(buys ? "KeysBoxAlert/Panel/Offer/Answers/Price" : "KeysBoxAlert/Panel/Close");
    WaitForScreen(RoutKeys::Hub::hubShopPage);
    Player().Wait(0.3f);
    EXPECT_EQ(Drops::FindDropSystem()->AmountItems() > 0, buys);
    EXPECT_EQ(bool(Player().Find("Content/KeysBox/Progress")), buys);
  }
}

TEST_F(ShopPage, APromotionIsShownOnceTheChestThatBroughtItIsPutAway) {
  Shop().Status().OverrideStatus(StatusType::None);
  Shop().Status().OnShowAlert();
  Tap("Chests/Card3/Price");
  WaitForScreen(RoutKeys::Hub::chestRewards);
  // Leaves the promotion time to push in early, which it must not do while the chest's rewards are
  // on screen.
  Player().Wait(2);
  EXPECT_EQ(The<INavigation>().CurrentRout(), RoutKeys::Hub::chestRewards);
  Router().GoBack();
  WaitForScreen(RoutKeys::Hub::playerStatus);
  Player().Key("Escape");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  Tap("Keys/Items/Card1/Price");  // mere progress
  Player().Wait(1);
  EXPECT_EQ(The<INavigation>().CurrentRout(), RoutKeys::Hub::hubShopPage);
}

TEST_F(ShopPage, APromotionThatWasBoughtRaisesTheBonusOfThePacks) {
  Shop().FindItem(13)->Update({.Price = "449 ₽"});
  Shop().Status().OverrideStatus(StatusType(4));
  EXPECT_THAT(Player().Text("Status/UpperText"), testing::HasSubstr(" 449 ₽"));
  Hold(Hard, 1000);
  // The first card serves as a gauge: its bonus goes from +7 to +10 though a different card is
  // bought, so the promotion has to refresh cards that had no part in it.
  EXPECT_EQ(Player().Text("Crystals/Items/Card1/Bonus/Text"), "+7");
  Tap("Crystals/Items/Card4/Real");
  Player().Tap("LocalStore/Panel/Answers/Buy");
  WaitForScreen(RoutKeys::Hub::playerStatus);
  Player().Key("Escape");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  EXPECT_EQ(Player().Text("Crystals/Items/Card1/Bonus/Text"), "+10");
}

TEST_F(ShopPage, TheInviteCardOpensTheInvitationsAndTheShopIsStillThereAfterwards) {
  Shop().Status().OverrideStatus(StatusType::None);
  Tap("Referrals/Invite");
  Player().WaitFor("Rows/Link/Action");
  // Notes the spending directly, so the promotion falls due while the invitations are open and not
  // through a purchase on the page.
  Shop().Status().NoteSpending(StatusRequirementsType::HardCurrency, 60);
  Player().Wait(1);
  Player().Key("Escape");
  Player().WaitForNo("Rows/Link/Action");
  WaitForScreen(RoutKeys::Hub::playerStatus);  // which had waited, and left the key to the invitations
  Player().Key("Escape");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  // Shows that after both overlays the shop not only is the current route but takes taps again.
  Tap("Keys/Items/Card2/Price");
  EXPECT_EQ(Held(Keys), 893);
}

TEST_F(ShopPage, MorePacksThanTheScreenHoldsScroll) {
  const ExtraMoneyAlertData request{{{Soft, 1e9}, {Hard, 1}, {Soft2, 1}, {Keys, 1}}, 0};
  Router().GoTo(RoutKeys::Alerts::extraMoneyAlert, {}, false,
                {RoutArgKeys::Alerts::ExtraMoneyAlert::currencyData(request)});
  WaitForScreen(RoutKeys::Alerts::extraMoneyAlert);
  // Four currencies are missing at once, and their packs fill six rows. The pack bought next is in
  // the last one, which makes the list scroll.
  ASSERT_EQ(Player().FindAll("Packs/Row").size(), 6u);
  const double before = Held(Soft2);
  Tap("Packs/Row[5]/Card[1]/Price");
  EXPECT_EQ(Held(Soft2), before + 200);
  Player().Wait(0.5f);
  EXPECT_TRUE(Player().Sees("Packs/Row[5]/Card[1]/Price")) << "it stays where it was";
  Player().Tap("ExtraMoney/Panel/Close");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
}

// Traces one request through another. Of 300 scrolls 120 are there, so 180 are missing; a pack of
// 60 leaves 120 missing and no crystals. The next pack costs 160 crystals, so the alert asks for
// those first, then returns to the scrolls, still 120 short. That pack brings 180 + 200 = 380,
// which covers the request and closes the alert.
TEST_F(ShopPage, MissingMoneyCountsDownAndReturnsToTheEarlierRequest) {
  const std::string missing = "Need/Missing/Text";
  Hold(Soft2, 120);
  Hold(Hard, 55);
  ShowExtraMoneyAlert({Soft2, 300}).Forget();
  WaitForScreen(RoutKeys::Alerts::extraMoneyAlert);
  EXPECT_EQ(Player().Text(missing), "180");
  Player().Tap("Packs/Row/Card[1]/Price");  // 60 scrolls for 55 crystals
  EXPECT_EQ(Player().Text(missing), "120");

  Player().Tap("Packs/Row/Card[2]/Price");
  Player().WaitForText("Not enough crystals");
  EXPECT_EQ(Player().Text(missing), "160");
  Player().WaitFor("Packs/Row[1]");
  EXPECT_EQ(Player().FindAll("Packs/Row").size(), 2u);
  Player().Tap("Packs/Row[0]/Card[1]/Real");
  Player().Tap("LocalStore/Panel/Answers/Buy");
  Player().WaitForText("Not enough scrolls");
  EXPECT_EQ(Player().Text(missing), "120");

  // The crystals fill two rows and the scrolls one, so once the second row is gone the next tap
  // meets a scroll pack.
  Player().WaitForNo("Packs/Row[1]");
  Player().Tap("Packs/Row/Card[2]/Price");
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  EXPECT_EQ(Held(Soft2), 380);
}

TEST_F(ShopPage, MissingMoneyIsAWholeNumberAndAPackIsBoughtForIt) {
  Hold(Soft, 99.5);
  ShowExtraMoneyAlert({Soft, 300}).Forget();
  WaitForScreen(RoutKeys::Alerts::extraMoneyAlert);
  // 300 - 99.5 = 200.5, shown rounded up, since 200 more would not be enough.
  EXPECT_EQ(Player().Text("Need/Missing/Text"), "201");
  Player().Tap("Packs/Row[0]/Card[0]/Price");
  EXPECT_LT(Held(Hard), 1000);
}

TEST_F(ShopPage, MoneyThatComesWhileItsScreenStillOpensClosesIt) {
  Hold(Soft, 100);
  ShowExtraMoneyAlert({Soft, 300}).Forget();
  // Comes before the alert has had time to open, so it must check the balance on arrival and not
  // only on later changes.
  Hold(Soft, 300);
  Player().Wait(2);
  EXPECT_FALSE(Player().Sees("ExtraMoney"));
}

// The button asks its check for every tap. With exactly 1000 crystals it calls back and takes
// nothing; with 999 it changes colour at once and leads to the alert, and the callback count stays
// at 1.
TEST_F(ShopPage, APriceInfoButtonTakesNothingAndLeadsToWhatIsMissing) {
  auto& button = MakeWidget<PriceInfoButton>("shop/cards/price_info");
  int allowed = 0;
  button.Init([] { return PurchaseCheck::Of({Hard, 1000}, The<MetaCurrencyManager>()); }, [&] { ++allowed; });
  Player().Tap("Widget");
  EXPECT_EQ(Held(Hard), 1000);
  const auto& face = Player().Get("Widget/Main").Get<engine::ui::Image>();
  const engine::Color affordable = face.GetColor();
  Hold(Hard, 999);
  EXPECT_NE(face.GetColor(), affordable);
  Player().Tap("Widget");
  WaitForScreen(RoutKeys::Alerts::extraMoneyAlert);
  EXPECT_EQ(allowed, 1);
}

TEST_F(ShopPage, AFilledSectorOfTheLuckyWheelKeepsItsFill) {
  auto& sector = MakeWidget<GameCore::Features::LuckyWheel::LuckyWheelSectorAnimator>("lucky_wheel/sector");
  const auto colorOf = [&](const char* part) {
    return Player().Get(part).Get<engine::ui::Image>().GetColor();
  };
  const engine::Color lit{1, 0, 0, 1}, resting{0, 0, 1, 1};
  sector.SetSectorColor(resting);
  sector.StartIdleSequence(2, lit);
  Player().Wait(0.25f);
  EXPECT_GT(Player().Get("IconRect").Scale().x, 1.5f);
  sector.SetItemFilled(true);
  // Stopping in the middle of the pulse must bring the sector's colour and the icon's size back to
  // rest, while the fill keeps the lit colour that marks the sector as won.
  sector.StopAnimation();
  Player().Wait(0.2f);
  EXPECT_EQ(colorOf("SectorImage"), resting);
  EXPECT_EQ(colorOf("SectorFillImage"), lit);
  EXPECT_EQ(Player().Get("IconRect").Scale().x, 1);
}

// The shop fixture's constructor runs first, so the roulette is opened from the shop page and
// closing it leads back there.
class RouletteScreen : public ShopPage {
 protected:
  RouletteScreen() { Open(); }

  void Open() {
    Tap("RouletteCard/Open");
    WaitForScreen(RoutKeys::Hub::roulette);
  }
  // Sums the takes that remain over all slots, read from the save data, so a spin that is shown
  // but not recorded would be noticed. A finished spin lowers the sum by one.
  static int32_t TakesLeft() {
    int32_t sum = 0;
    const engine::Json saved = The<RouletteFeature>().GenerateSaveData();
    for (const auto& slot : saved["reward_info"].AsList()) sum += slot["slot"]["tkcnt"].AsInt();
    return sum;
  }
  // Waits for the close button, which is missing during a spin. The extra half second is needed
  // because the reward panel ignores taps that come right after it opens. A chest has a screen of
  // its own and is left by going back, anything else by the panel's button.
  void SeeItOut() {
    Player().WaitUntil([&] { return Player().Find("Roulette/Page/Close"); }, "the end of the spin");
    Player().Wait(0.5f);
    Player().Find("ChestRewards") ? Router().GoBack() : Player().Tap("RewardPanel/Button");
    WaitForScreen(RoutKeys::Hub::roulette);
  }
};

TEST_F(RouletteScreen, TheWayWindsAndEverySpinTakesOneRewardUntilNoneIsLeft) {
  // The way turns at the ends of its rows: slots 3 and 4 stand above each other, as do 6 and 7,
  // and 6 lies left of 4 because the second row runs backwards.
  EXPECT_EQ(Player().Center("Slot4").x, Player().Center("Slot3").x);
  EXPECT_EQ(Player().Center("Slot7").x, Player().Center("Slot6").x);
  EXPECT_LT(Player().Center("Slot6").x, Player().Center("Slot4").x);
  const int32_t all = TakesLeft();
  Player().Tap("Buttons/Free");
  Player().Key("Escape");
  SeeItOut();  // it stops by itself
  EXPECT_EQ(TakesLeft(), all - 1);

  Hold(Hard, 1e5);
  for (int32_t spin = 2; spin <= all; ++spin) {
    // Spin 1 was free, spins 2 to 4 use up the three ads, and the rest are paid.
    Player().Tap(spin <= 4 ? "Buttons/Ads" : "Buttons/Paid");
    Player().Wait(0.5f);
    // The last three spins are left to stop by themselves, so both ways of ending a spin are
    // covered.
    if (spin < all - 2) Player().Tap("Buttons/Stop");
    SeeItOut();
    ASSERT_EQ(TakesLeft(), all - spin);
    if (spin != 4) continue;
    EXPECT_EQ(Player().Text("Buttons/Ads/Left"), "0/3");
    Player().Tap("Buttons/Ads");
    EXPECT_FALSE(Player().Find("Buttons/Stop"));
  }
  EXPECT_FALSE(Player().Find("Buttons/Paid") || Player().Find("Runner/Dog"));

  Player().Tap("Roulette/Page/Close");
  // An emptied board is filled again when the roulette is next opened, but the free spin does not
  // come back with it.
  Open();
  EXPECT_EQ(TakesLeft(), all);
  EXPECT_EQ(Player().Text("Buttons/Paid/Amount"), "20");
  EXPECT_FALSE(Player().Find("Buttons/Free"));
}

TEST_F(RouletteScreen, WhoLeavesDuringASpinWinsAllTheSame) {
  const int32_t all = TakesLeft();
  Player().Tap("Buttons/Free");
  Router().GoTo(RoutKeys::Hub::hubShopPage);
  WaitForScreen(RoutKeys::Hub::hubShopPage);
  // The reward has to be taken without the roulette's screen, which the player has left in the
  // middle of the spin.
  Player().Wait(3);
  EXPECT_EQ(TakesLeft(), all - 1);

  Open();
  Player().Tap("Buttons/Paid");
  Player().Wait(0.5f);
  Player().Tap("Buttons/Stop");
  game.Restart();
  game.WaitForHome();
  EXPECT_EQ(TakesLeft(), all - 1);
  EXPECT_TRUE(The<RouletteFeature>().RewardWasTaken());
}

TEST_F(RouletteScreen, HurriedTapsNeitherStopASpinNorPutAwayWhatItWins) {
  The<RouletteFeature>().SetRouletteItem(4, 0, true);  // its chest has a screen of its own
  const engine::Vec2 button = Player().Center("Buttons/Free");
  Player().TapAt(button);
  // This tap lands where the stop button now is and must be ignored, as the button still found
  // after three seconds shows.
  Player().TapAt(button);
  Player().Wait(3);
  EXPECT_TRUE(Player().Find("Buttons/Stop"));
  EXPECT_FALSE(Player().Find("Roulette/Page/TopBar/AddCurrency")) << "what is won would not be seen";
  Player().Tap("Buttons/Stop");
  Player().WaitFor("RewardPanel");
  // The same guard protects the reward panel: a tap at once leaves it open, one half a second
  // later closes it.
  Player().TapAt(button);
  EXPECT_TRUE(Player().Find("RewardPanel"));
  Player().Wait(0.5f);
  Player().TapAt(button);
  EXPECT_FALSE(Player().Find("RewardPanel"));
  EXPECT_TRUE(Player().Find("Roulette/Page/TopBar/AddCurrency"));
}

// Ten cards were won, but the hero takes 3 and the others turn into 200 gold. The panel first
// shows the full 10 and then the split, and showing the hero removes his mark as new.
TEST_F(RouletteScreen, AHeroShowsTheCardsThatHeTookBesideTheGoldForTheOthersAndIsNewOnce) {
  The<NewBoardManager>().Add(RewardType::Hero, "archer");
  Player()
      .Get("Roulette")
      .FindBelow<RouletteRewardPanel>(true)
      ->ShowAsync(HeroTakeResult{3, 200, "archer"}, std::make_shared<HeroReward>("archer", 10))
      .Forget();
  Player().Wait(0.4f);
  EXPECT_EQ(Player().Text("HeroCards/Hero/Count"), "10");
  EXPECT_TRUE(Player().Find("HeroCards/Hero/New"));
  Player().Wait(1.5f);
  EXPECT_EQ(Player().Text("HeroCards/Hero/Count"), "3");
  EXPECT_EQ(Player().Text("HeroCards/Gold/Amount"), "200");
  EXPECT_FALSE(The<NewBoardManager>().IsNew(RewardType::Hero, "archer"));
}

TEST_F(RouletteScreen, ASpinThatWasSavedUnfinishedIsMadeAgainOnceAndForNothing) {
  const int32_t all = TakesLeft();
  auto& roulette = The<RouletteFeature>();
  Player().Tap("Buttons/Free");
  // Kept from the middle of the spin, this stands for a game that was closed before the spin
  // ended.
  const engine::Json midSpin = roulette.GenerateSaveData();
  SeeItOut();
  Player().Tap("Roulette/Page/Close");

  roulette.PrepareFromSave(midSpin);
  // With no crystals left, the repeated spin can only go through if it is free. Opening the
  // roulette starts it, without any button.
  Hold(Hard, 0);
  Open();
  SeeItOut();
  EXPECT_EQ(TakesLeft(), all - 1);
  Player().Tap("Roulette/Page/Close");
  Open();
  EXPECT_FALSE(Player().Find("Buttons/Stop"));
}

TEST_F(RouletteScreen, AnEntryWithoutARewardIsOnNeitherBoardNorWheelAndALongSeasonFits) {
  auto& roulette = The<RouletteFeature>();
  auto& slots =
      const_cast<GameCore::Features::Roulette::RouletteElementConfig*>(roulette.CurrentElementConfig())
          ->Rewards;
  // Copied before the list is replaced, since the slot it comes from disappears with the old list.
  const auto keys = slots[10].MainReward;  // five of them
  slots = {{.Id = 1, .TakenCount = 1}};
  // The count is of takes that remain: only slot 17 has both a reward and a take left, so the spin
  // must end there. Slot 1 has a take but no reward, and must not count.
  for (int32_t id = 2; id <= 18; ++id)
    slots.push_back({.Id = id, .TakenCount = id == 17, .MainReward = keys});
  Player().Tap("Roulette/Page/Close");
  Open();
  EXPECT_FALSE(Player().Find("Slot1"));
  // Slots 2 to 18 are 17 places, joined by 16 pieces of road.
  EXPECT_EQ(Player().FindAll("Slots/Road").size(), 16u);
  for (const char* end : {"Slot2", "Slot18"})
    EXPECT_TRUE(UICanvas::IsVisibleOnCanvas(Player().Get("Page/Board"), Player().Get(end))) << end;

  const double before = Held(Keys);
  Player().Tap("Buttons/Free");
  SeeItOut();
  EXPECT_EQ(Held(Keys), before + 5);
  EXPECT_TRUE(Player().Find("Slot17/Taken"));
  EXPECT_FALSE(Player().Find("Buttons/Paid"));
}

// Either answer hides the panel, but only "Price" pays and calls back. The panel takes the
// crystals itself, so the callback must not charge again.
TEST_F(RouletteScreen, TheConfirmationTakesItsPriceOnlyForAYes) {
  auto& panel = *Player().Get("Roulette").FindBelow<SpendHardConfirmPanel>(true);
  const int32_t price = The<RouletteFeature>().GetSpinPrice();
  int confirmed = 0;
  for (const std::string answer : {"Back", "Price"}) {
    panel.Show([&] { ++confirmed; });
    Player().Tap("ConfirmPanel/Panel/Answers/" + answer);
    EXPECT_FALSE(panel.IsShown()) << answer;
  }
  EXPECT_EQ(confirmed, 1);
  EXPECT_EQ(Held(Hard), 1000 - price);
}

TEST_F(RouletteScreen, AnOwnedSkinGivesWayToItsAlternative) {
  EXPECT_FALSE(Player().Find("Slot8/Amount"));
  CastleSkinReward skin;
  skin.skinId = "crystal";
  The<RewardsManager>().TakeReward(skin);
  // The board is built when the roulette opens, so the new owner sees the alternative only after
  // coming back in.
  Player().Tap("Roulette/Page/Close");
  Open();
  EXPECT_EQ(Player().Text("Slot8/Amount"), "250");
}

}  // namespace
}  // namespace Tovaru::Game
