/*
 * Checks buttons, timers, texts, currency bars, flying icons and tab badges in a running game, by
 * tapping, letting time pass and reading the screen. A test gets its own game on the home page and
 * either puts a widget on a sheet above it or uses the page's own bar and tabs. Gains and
 * purchases go through the currency manager; the bars follow with a delay, so the moment of
 * reading matters as much as the value. Events are counted in one shared number, through
 * subscriptions that the fixture holds.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/data/translations.h"
#include "engine/platform/analytics.h"
#include "engine/scene/templates.h"
#include "framework/core/tqgc.h"
#include "framework/router/rout_container.h"
#include "framework/time/time_module.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/api/time_manager.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/kit/currencies/drop_bar.h"
#include "game/ui/kit/currencies/shown_money.h"
#include "game/ui/kit/pages/tab_bar.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/widgets/camera_position.h"
#include "game/ui/kit/widgets/rig_container.h"
#include "game/ui/kit/widgets/scroll_gradients.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {
namespace {

using engine::Object;
using enum CurrencyType;

// The kit's widgets on a sheet of their own, over the home page.
class KitTest : public testing::Test {
 protected:
  // The home page must be there before the sheet is laid over it. The canvas order of 300 puts the
  // sheet in front, so that taps reach the widget and not the page.
  KitTest() {
    game.WaitForHome();
    driver.Wait(1);
    sheet = &engine::CreateObject("Sheet");
    sheet->Add<engine::ui::Canvas>().SetOrder(300);
  }

  // The widget gets a fixed name, so tests find it as Sheet/Widget. Two of them in one test would
  // share that address; Build keeps the name given in the JSON.
  template <class T>
  T& Make(const std::string& address) {
    Object& object = engine::Instantiate("kit/" + address, sheet);
    object.SetName("Widget");
    return object.Get<T>();
  }
  Object& Build(std::string_view json) {
    return engine::Instantiate(engine::Template{"test", engine::Json::Parse(json)}, sheet);
  }
  static MetaCurrencyManager& Money() { return The<MetaCurrencyManager>(); }
  static Drops::DropItemSystem& Icons() { return *Drops::FindDropSystem(); }
  // The bar must have an item for this currency, as FindItem gives null for one that it does not
  // show. An item that is hidden at the moment can be read too, which the tests of the keys rely
  // on.
  static std::string TextOf(const CurrencyContainer& bar, CurrencyType type) {
    return bar.FindItem(type)->GetObject().FindBelow<engine::ui::Label>(true)->Text();
  }
  CurrencyContainerDrop& Bar() const {
    return *driver.Get("Home/Page/TopBar").FindBelow<CurrencyContainerDrop>();
  }
  // The bar of the page that the router shows now. Bar() stays with the home page, also when the
  // shop is open.
  static CurrencyContainerDrop& BarOfTheScreen() {
    const auto& screen = The<Managers::Router::IRouter>().CurrentRout().Get();
    return *screen->GetObject().FindBelow<CurrencyContainerDrop>();
  }
  // Sets the balance and lets eight seconds pass, so that icons and counting set off by the change
  // are over before the test begins.
  void Hold(CurrencyType type, double amount) {
    Money().ReplaceCurrency(type, amount);
    driver.Skip(8);
  }

  app::PlayedGame game{{.player = TestPlayer::PastTutorial}};
  // Refers into the game above, so it must be declared after it.
  engine::Driver& driver = *game.driver;
  Object* sheet = nullptr;
  int32_t heard = 0;
  // Declared last and so destroyed first, while the counter and the game that the subscriptions
  // refer to still exist.
  engine::Bag bag;
};

TEST_F(KitTest, TheTutorialCanClickABlockedButtonButNotOneThatIsOff) {
  UIButton& button = Make<UIButton>("purchases/upgrade");
  bag += button.OnClick().Subscribe([this] { ++heard; });
  // Blocks the tap but leaves the button itself switched on. The tap is not heard, yet its
  // position is recorded, as the check of x shows.
  sheet->Add<engine::ui::Group>().SetInteractable(false);
  driver.TapAt(driver.Center("Sheet/Widget"));
  EXPECT_EQ(heard, 0);
  EXPECT_NEAR(UIButton::ClickPositionLast().x, 360, 1);
  // The direct call passes by the blocked group and is heard. After the button itself is switched
  // off the same call does nothing, so the count stays at 1.
  button.OnClickCallback();
  button.SetInteractableState(false);
  button.OnClickCallback();
  EXPECT_EQ(heard, 1);
}

TEST_F(KitTest, APriceIsTakenOnceAndOneThatIsTooHighLeavesTheGamePlayable) {
  Hold(Hard, 80);
  PriceButton& button = Make<PriceButton>("purchases/price");
  const auto sell = [&button](Price price) {
    // The price is copied into both functions, since they run at a later tap, when the parameter
    // of sell is long gone.
    button.Init([price] { return PurchaseCheck::Of(price, Money()); }, [price] { Money().Buy(price); });
  };
  // The second Init must replace the first. One tap then leaves 80 - 50 = 30; if both sales had
  // stayed, 20 would be left.
  sell({Hard, 10});
  sell({Hard, 50});
  bag += button.OnSuccess().Subscribe([this] { ++heard; });
  driver.Tap("Sheet/Widget");
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(Money().GetCurrency(Hard), 30);

  // 30 is less than 50, so nothing is sold and a panel opens instead. It has to be closed before
  // the button can be tapped again.
  driver.Tap("Sheet/Widget");
  driver.Wait(1);
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(Money().GetCurrency(Hard), 30);
  EXPECT_TRUE(driver.Sees("ExtraMoney/Panel"));
  driver.Tap("ExtraMoney/Panel/Close");

  // An empty price is free, and the tap raises the count to 2. The tap after Disable must not
  // raise it further.
  sell({});
  EXPECT_TRUE(driver.Sees("Widget/FreeText"));
  driver.Tap("Sheet/Widget");
  button.Disable();
  driver.Tap("Sheet/Widget");
  EXPECT_EQ(heard, 2);
}

TEST_F(KitTest, ARewardButtonIsBusyForOneRealSecond) {
  auto& tips = engine::Instantiate("kit/widgets/tips", sheet).Get<TipsAnimationContainer>();
  AdsButton& button = Make<AdsButton>("purchases/reward");
  button.Init("test", &tips);
  bag += button.OnSuccess().Subscribe([this] { ++heard; });
  // A stopped game and one at fourfold speed must behave alike, as the second is measured in real
  // time. At 0.7 seconds the button is still busy and the second tap has brought only a tip; at
  // 1.1 seconds it is ready and the tip is gone.
  for (const float speed : {0.0f, 4.0f}) {
    heard = 0;
    The<engine::Clock>().SetTimeScale(speed);
    driver.Tap("Sheet/Widget");
    driver.Wait(0.5f);
    driver.Tap("Sheet/Widget");
    driver.Wait(0.2f);
    EXPECT_EQ(heard, 1);
    EXPECT_TRUE(driver.SeesText("Just a moment"));
    driver.Wait(0.4f);
    EXPECT_TRUE(driver.Sees("Widget/ReadyState"));
    EXPECT_FALSE(driver.SeesText("Just a moment"));
  }
  button.Disable();
  driver.Tap("Sheet/Widget");  // only wakes it
  EXPECT_EQ(heard, 1);
  driver.Tap("Sheet/Widget");
  EXPECT_EQ(heard, 2);
}

TEST_F(KitTest, ARewardButtonReportsWhatItGrantsAndTapsThatComeTooEarly) {
  Make<AdsButton>("purchases/reward").Init("test");
  driver.Tap("Sheet/Widget");
  // Comes while the first tap still keeps the button busy, so it is reported as too early and
  // grants nothing.
  driver.Tap("Sheet/Widget");
  driver.Wait(2);
  std::vector<std::string> sent;
  for (const auto& event : The<engine::Analytics>().Events()) {
    if (event.name.starts_with("ads_")) sent.push_back(event.name);
  }
  EXPECT_EQ(sent, (std::vector<std::string>{"ads_rew_free", "ads_not_ready"}));
}

TEST_F(KitTest, ATimerCompletesOnceAndMayBeStartedAgainFromThere) {
  TimerContainer& timer = Make<TimerContainer>("widgets/timer");
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  // Hours appear from 3600 seconds on, and they run past 24: 90000 seconds are 25 hours, not a day
  // and an hour.
  for (const auto& [seconds, text] : {std::pair(3599, "59:59"), {3600, "01:00:00"}, {90000, "25:00:00"}}) {
    timer.StartTimer(now, now + seconds);
    EXPECT_EQ(driver.Text("Sheet/Widget"), text);
  }
  bag += timer.OnComplete().Subscribe([&] {
    // Starts the timer again from inside its own completion, but only the first time. The second
    // completion must leave it at rest.
    if (++heard == 1) timer.StartTimer(now, now + 30);
  });
  timer.InstantComplete();
  EXPECT_EQ(driver.Text("Sheet/Widget"), "00:30");
  // 32 seconds outlast the 30 of the second run, which brings the count to 2. The further ticks
  // must not complete it again.
  driver.Skip(32);
  timer.Tick();
  timer.Tick();
  EXPECT_EQ(heard, 2);
  EXPECT_FALSE(driver.Sees("Sheet/Widget"));
}

TEST_F(KitTest, ATextThatWasFilledWhileHiddenKeepsItsValuesAndFollowsTheLanguage) {
  Object& object =
      Build(R"({"name": "Words", "active": false, "text": {}, "uiText": {"key": "PRICE_LEVELS"}})");
  // The object is not active yet, so the value has to be kept until the text is shown. It must
  // also outlive the change of language, where the words change and the 3 stays.
  object.Get<UIText>().SetText({"3"});
  object.SetActive(true);
  EXPECT_EQ(driver.Text("Words"), "3 LV");
  The<engine::Translations>().SetLanguage("ru");
  EXPECT_EQ(driver.Text("Words"), "3 УР.");
}

TEST_F(KitTest, TheLoadingWordFollowsTheLanguage) {
  engine::Instantiate("loading/dots", sheet).SetName("Word");
  for (const auto& [language, word] : {std::pair("en", "LOADING."), {"ru", "ЗАГРУЗКА."}}) {
    The<engine::Translations>().SetLanguage(language);
    driver.Wait(0.5f);
    // Only the beginning is compared, because the number of dots changes with time.
    EXPECT_THAT(driver.Text("Sheet/Word"), testing::StartsWith(word));
  }
}

TEST_F(KitTest, AnEdgeFadesWhereThereIsMoreBeyondIt) {
  Object& list = Build(
      R"({"name": "List", "rect": {"size": [200, 100]}, "scroll": {"horizontal": true, "vertical": false},
    "components": [{"type": "ScrollGradientChanger", "scrollRect": "#."}], "children": [
      {"name": "Content", "rect": {"anchor": "left", "size": [600, 100]}},
      {"name": "LeftGradient", "image": {}}, {"name": "RightGradient", "image": {}}]})");
  const auto alpha = [&](const char* edge) {
    return list.Child(edge)->Get<engine::ui::Image>().GetColor().a;
  };
  // The list shows 200 of 600 and stands at its left end: nothing lies beyond the left edge, 400
  // beyond the right one. With a content of 150 everything fits, and the right edge must clear as
  // well.
  list.Get<ScrollGradientChanger>().Init();
  EXPECT_EQ(alpha("LeftGradient"), 0);
  EXPECT_EQ(alpha("RightGradient"), 1);
  list.Child("Content")->Rect().SetSize({150, 100});
  driver.Step(2);
  EXPECT_EQ(alpha("RightGradient"), 0);
}

TEST_F(KitTest, TheCastleStandsAtItsAnchorAlsoInAnotherWindow) {
  Object& anchor =
      Build(R"({"name": "Anchor", "rect": {"position": [-150, 200]}, "cameraAnchor": {"kind": "Castle"}})");
  anchor.Get<CameraPositionContainer>().Init();
  const auto& cameras = The<CamerasController>();
  // A narrow and a wide window. The camera gets time to settle, then the castle's place on the
  // screen may be at most 4 away from the anchor.
  for (const int width : {720, 1600}) {
    driver.Resize(width, 1280);
    driver.Wait(3);
    const Vec2 castle = cameras.WorldToScreenPoint(cameras.Target()->Position(), &anchor);
    EXPECT_LT(engine::Distance(castle, anchor.Position().Flat()), 4) << width;
  }
}

TEST_F(KitTest, AFigureWearsTheLookThatWasAskedForLast) {
  RigContainer& figure = Make<RigContainer>("widgets/figure");
  EXPECT_EQ(figure.GetAnimationDuration(AnimationType::Idle), 0);
  // Both are asked for before either has loaded, so they may finish in any order. The figure must
  // still end up with the second one.
  const engine::Task<> first = figure.Init("wizard"), second = figure.Init("dog");
  driver.WaitUntil([&] { return first.IsDone() && second.IsDone(); }, "both looks");
  EXPECT_GT(figure.GetAnimationDuration(AnimationType::Idle), 0);
  const auto dog = The<engine::Assets<engine::skeletal::SkeletonData>>().LoadNow("dog");
  // Compares addresses: the figure has to wear the very data that the asset store gives out for
  // this name.
  EXPECT_EQ(&*figure.GetObject().FindBelow<engine::SkeletonPlayer>()->Data(), &*dog);
}

TEST_F(KitTest, IconsLandOneAfterTheOtherOrAllAtOnce) {
  IconReceiver* gold = Bar().ReceiverOf(Soft);
  bag += gold->OnItemDelivered().Subscribe([this] { ++heard; });
  const auto coin = The<engine::Assets<engine::Sprite>>().LoadNow("coin");
  const IconDropItem four = *CreateDropItem(Soft, coin, {300, 600}, {4, 4});
  Icons().DropItem(four, gold);
  // The count must be exactly 1, 2, 3 and 4 in turn; two icons landing in the same frame would
  // fail the check.
  for (int32_t landed = 1; landed <= 4; ++landed) {
    driver.WaitUntil([&] { return heard >= landed; }, "the next icon");
    EXPECT_EQ(heard, landed);
  }

  // Twice four would be 8 icons, but the last argument keeps it to 5 in flight.
  Icons().DropItem(four, gold, nullptr, 5);
  Icons().DropItem(four, gold, nullptr, 5);
  EXPECT_EQ(Icons().AmountItems(), 5);
  driver.Wait(0.5f);
  // Lands the five at once: 4 + 5 = 9. The wait after it shows that none of them is delivered a
  // second time.
  CompleteFlyingIcons();
  EXPECT_EQ(heard, 9);
  driver.Wait(2);
  EXPECT_EQ(heard, 9);
  // Five pictures have served nine deliveries, so icons that have landed are taken again for later
  // drops.
  EXPECT_EQ(Icons().GetObject().AllBelow<engine::ui::Image>(true).size(), 5u) << "they are used again";
}

TEST_F(KitTest, TheBattlesIconsLandAlsoWhenTheirLayerGoes) {
  DropContainer& layer = Make<DropContainer>("drops/battle_layer");
  bag += AddReceiver(Battle, sheet->AddChild("Iron"))->OnItemDelivered().Subscribe([this] { ++heard; });
  DropBattleIcons(Battle, {300, 600}).Forget();
  driver.Wait(0.5f);
  // The icon is still on its way here. Its delivery must not be lost with the layer, or what waits
  // for it would never hear of it.
  layer.Disable();
  EXPECT_EQ(heard, 1);
  layer.Init();
  EXPECT_FALSE(driver.Sees("DropItem"));
}

TEST_F(KitTest, WhatCameWhileNoBarWasSeenFliesInOnce) {
  Hold(Soft, 600);
  Object& bar = Bar().GetObject();
  // With the bar hidden the gain has nowhere to fly. It is caught up when the bar returns: first
  // the old 600 with the icons in the air, then 900.
  bar.SetActive(false);
  Money().AddCurrency(Soft, 300);
  driver.Wait(1);
  bar.SetActive(true);
  driver.Wait(0.9f);
  EXPECT_EQ(TextOf(Bar(), Soft), "600");
  EXPECT_GE(Icons().AmountItems(), 7);
  EXPECT_LE(Icons().AmountItems(), 9);
  driver.Wait(1.3f);
  EXPECT_EQ(TextOf(Bar(), Soft), "900");

  driver.Tap("ShopTab");
  driver.Wait(2);
  EXPECT_EQ(TextOf(BarOfTheScreen(), Soft), "900");
  // The shop's bar begins at the full balance, so a gain that was shown at home does not fly in
  // again.
  EXPECT_EQ(Icons().AmountItems(), 0);
}

TEST_F(KitTest, ACounterAlwaysComesToRestAtTheBalance) {
  Hold(Soft, 100);
  // Whole pieces make icons: a gain of 5.9 sends 5, one of 0.5 sends none.
  for (const auto& [gain, icons] : {std::pair(5.9, 5), {0.5, 0}}) {
    Money().AddCurrency(Soft, gain);
    driver.Wait(0.5f);
    EXPECT_EQ(Icons().AmountItems(), icons);
    driver.Skip(3);
  }
  Hold(Soft, 100);
  for (const float seconds : {0.0f, 0.5f, 1.5f}) {  // spent before, during the wait and during the count
    Money().AddCurrency(Soft, 200);
    driver.Wait(seconds);
    Money().Buy({Soft, 150});
    driver.Skip(3);
    // Compared with the balance itself, which moves on from round to round: 150, 200, then 250.
    EXPECT_EQ(TextOf(Bar(), Soft), engine::ToText(Money().GetCurrency(Soft)));
  }
}

TEST_F(KitTest, NoCounterGivesAwayWhatAChestHolds) {
  Hold(Soft, 100);
  Money().AddCurrency(Soft, 50);  // a chest is taken first, and then shown
  // Not waited for, since the test has to go on and close the chest itself.
  ShowChest({"unknown", {{RewardType::Currency, Soft, 50}}}).Forget();
  driver.WaitFor("ChestRewards/Continue/Text");
  driver.Wait(3);
  EXPECT_EQ(TextOf(Bar(), Soft), "100");
  Managers::Router::IRouter& router = The<Managers::Router::IRouter>();
  // Only after the chest is left may the bar count up to 150; until then it would tell what is
  // inside.
  router.GoBack();
  driver.Wait(2.5f);
  EXPECT_EQ(TextOf(Bar(), Soft), "150");
}

TEST_F(KitTest, ACounterNeverGoesBackWhileMoneyComes) {
  Hold(Keys, 2);
  Hold(Soft, 100);
  const auto read = [this](CurrencyType type) { return std::stoi(TextOf(Bar(), type)); };
  int keys = read(Keys), gold = read(Soft);
  for (int32_t frame = 0; frame < 400; ++frame) {
    if (frame == 10 || frame == 40 || frame == 130) {  // before the keys are in sight, and while they count
      Money().AddCurrency(Keys, 3);
      Money().AddCurrency(Soft, 20);
    }
    driver.Step();
    // The exchange stores the new reading and hands back that of the frame before, so each frame
    // is compared with the last one.
    EXPECT_GE(read(Keys), std::exchange(keys, read(Keys))) << frame;
    EXPECT_GE(read(Soft), std::exchange(gold, read(Soft))) << frame;
  }
  // Three gains each: 2 + 3 * 3 = 11 keys and 100 + 3 * 20 = 160 gold, so both counters have come
  // to rest within the 400 frames.
  EXPECT_EQ(keys, 11);
  EXPECT_EQ(gold, 160);
}

TEST_F(KitTest, ABarWithOtherCurrenciesShowsTheirAmounts) {
  Hold(Soft, 100);
  Hold(Hard, 7);
  Hold(Soft2, 30);
  // Replaces the bar's set of currencies. The new items must show their balances at once, and a
  // currency that is no longer in the set has no item at all.
  Bar().SetCurrenciesTypes({Soft2, Hard});
  EXPECT_EQ(TextOf(Bar(), Soft2), "30");
  EXPECT_EQ(TextOf(Bar(), Hard), "7");
  EXPECT_EQ(Bar().FindItem(Soft), nullptr);
  Money().Buy({Soft2, 10});
  driver.Step();
  EXPECT_EQ(TextOf(Bar(), Soft2), "20");
}

TEST_F(KitTest, TheKeysSlideInWhenSomeCome) {
  Hold(Keys, 2);
  const Object& keys = Bar().FindItem(Keys)->GetObject();
  EXPECT_FALSE(keys.IsActive());
  Money().AddCurrency(Keys, 3);
  // At this moment the keys have slid in but still show the old amount, with three icons in the
  // air. Four seconds later they have counted to 5 and are hidden again.
  driver.Wait(1.5f);
  EXPECT_GT(keys.Rect().Size().x, 100);
  EXPECT_EQ(TextOf(Bar(), Keys), "2");
  EXPECT_EQ(Icons().AmountItems(), 3);
  driver.Wait(4);
  EXPECT_EQ(TextOf(Bar(), Keys), "5");
  EXPECT_FALSE(keys.IsActive());
}

TEST_F(KitTest, LongAmountsKeepTheirUnitsWhileTheKeysVisit) {
  Hold(Keys, 2);
  for (const CurrencyType type : {Soft, Hard, Soft2}) Hold(type, 888'888'888);
  Money().AddCurrency(Keys, 3);
  // The keys are in sight now, so four items share the width of the bar and it is at its tightest.
  driver.Wait(1.5f);
  for (const CurrencyType type : {Soft, Hard, Soft2, Keys}) {
    const auto& amount = *Bar().FindItem(type)->GetObject().FindBelow<engine::ui::Label>(true);
    EXPECT_FALSE(amount.Layout().IsCut()) << amount.Text();
  }
}

TEST_F(KitTest, AStartOfIconsHoldsForOneGain) {
  Hold(Soft, 100);
  Money().AddCurrency(SpeedTickets, 1);  // which no bar shows
  // Set before the gain that it is meant for. It is used up when the icons of that gain start, or
  // the next gain would start from the same place.
  The<ShownMoney>().origin = engine::Vec2(10, 20);
  Money().AddCurrency(Soft, 5);
  driver.Wait(0.2f);
  EXPECT_GT(Icons().AmountItems(), 0);
  EXPECT_FALSE(The<ShownMoney>().origin);
}

TEST_F(KitTest, AScreenMayHoldItsBarBack) {
  Hold(Soft, 100);
  Bar().SetAdditionConditionUpdate([this] { return heard > 0; });
  Money().AddCurrency(Soft, 50);
  driver.Wait(3);
  EXPECT_EQ(TextOf(Bar(), Soft), "100");
  // The balance falls from 150 to 70, below the 100 on show. The bar goes straight to 70, and when
  // the condition opens later the held gain of 50 must not be added to it.
  Money().Buy({Soft, 80});
  driver.Step();
  EXPECT_EQ(TextOf(Bar(), Soft), "70") << "what is spent is seen at once";
  ++heard;
  driver.Wait(2.2f);
  EXPECT_EQ(TextOf(Bar(), Soft), "70");
}

TEST_F(KitTest, TheShopsBarCountsGainsUpFromTheLastClick) {
  Hold(Hard, 10);
  driver.Tap("ShopTab");
  driver.Wait(2);
  Money().AddCurrency(Hard, 3);
  driver.Wait(0.5f);
  // The icons are still flying, so the bar of the open page keeps the old amount until they land.
  EXPECT_EQ(TextOf(BarOfTheScreen(), Hard), "10");
  EXPECT_EQ(Icons().AmountItems(), 3);
  driver.Wait(2);
  EXPECT_EQ(TextOf(BarOfTheScreen(), Hard), "13");
  Money().AddCurrency(Hard, 1);
  driver.Wait(1.2f);
  EXPECT_EQ(TextOf(BarOfTheScreen(), Hard), "14") << "a single one is counted as its icon lands";
}

TEST_F(KitTest, TheShopsBadgeCountsWhatWaitsThere) {
  Hold(Keys, 0);
  The<ActivitiesState>().Storyline().SetPassedLocation(0, true);
  Money().AddCurrency(Soft, 1);  // it counts again
  const int waiting = std::stoi(driver.Text("ShopTab/StoreCounter"));
  Money().AddCurrency(Keys, 1000);
  // 1000 keys may pay for several chests, but together they add just 1 to the badge.
  EXPECT_EQ(driver.Text("ShopTab/StoreCounter"), engine::ToText(waiting + 1)) << "one for all the chests";
}

TEST_F(KitTest, TheShopsBadgeCountsTheSameAtHomeAndInTheShopWhichMarksTheChest) {
  The<ActivitiesState>().Storyline().SetPassedLocation(3, true);
  Hold(Keys, 1000);
  const std::string atHome = driver.Text("ShopTab/StoreCounter");
  driver.Tap("ShopTab");
  driver.Wait(2);
  EXPECT_EQ(driver.Text("ShopTab/StoreCounter"), atHome);
  EXPECT_EQ(driver.FindAll("Price/Badge").size(), 1u);
}

TEST_F(KitTest, TheCastlesBadgeIsThereInAPagesFirstFrame) {
  The<MetaState>().FreeUpgradesInfo().Add("range", 2);
  driver.Tap("ShopTab");
  // Goes on as soon as the page's tab bar exists, with no further wait, so a badge that came some
  // frames later would fail here.
  driver.WaitFor("Shop/Page/TabBar");
  EXPECT_TRUE(driver.Sees("CastleTab/CastleCounter"));
}

TEST_F(KitTest, TheShopsBadgeTellsOfAGiftThatComesBackWhileThePlayerStaysAtHome) {
  const auto waiting = [&] { return std::stoi(driver.Text("ShopTab/StoreCounter")); };
  const int before = waiting();
  (*The<ShopState>().Free().ActiveRewards().Find(FreeRewardType::Free))->TryTakeReward();
  EXPECT_EQ(waiting(), before - 1);
  // Taking the gift has lowered the count by 1. After five hours away it is back, and the badge
  // must follow without a tap or a change of page.
  game.BeAway(5 * app::kHour);
  driver.Wait(1.5f);
  EXPECT_EQ(waiting(), before);
}

TEST_F(KitTest, TheShopsBadgeLeavesOutWhatIsNotOpenYet) {
  auto& story = The<ActivitiesState>().Storyline();
  The<ShopState>().Status().OverrideStatus(StatusType::Bronze);  // whose first reward waits
  // The small gain makes the badge count again, as the tests above do it too. Passing one more
  // location then adds the status reward that was left out before.
  const auto waiting = [&](int32_t passed) {
    story.SetPassedLocation(passed, true);
    Money().AddCurrency(Soft, 1);
    return std::stoi(driver.Text("ShopTab/StoreCounter"));
  };
  const int before = waiting(0);
  EXPECT_EQ(waiting(1), before + 1);
}

TEST_F(KitTest, OnlyOneTabSwitchRunsAtATimeAndLockedClansSayWhy) {
  auto& tabs = driver.Get("Home/Page/TabBar").Get<HubTabBarContainer>();
  bag += The<Managers::Router::IRouter>().OnStartLoadRout().Subscribe([this](const auto&) { ++heard; });
  for (TabItem* tab : tabs.GetObject().AllBelow<TabItem>(true))
    tab->SwitchState(tab->PageType() == HubPageType::Clans ? TabItem::State::Locked
                                                           : TabItem::State::DeActive);
  // The locked tab gives one notice and loads nothing. The battle tab is where the player already
  // is, so it loads nothing either.
  tabs.SwitchTab(HubPageType::Clans);
  tabs.SwitchTab(HubPageType::Battle);
  EXPECT_EQ(The<GameCore::Features::Notifications::NotificationsFeature>().Queue().size(), 1u);
  EXPECT_EQ(heard, 0);

  tabs.GetTriggerTarget(TutorialTriggerKey::TabBarHubHeroes)->OnClickCallback();
  // Asked for while the heroes' page is still loading, so it is dropped: one load is heard, and
  // the heroes' page is the one that opens.
  tabs.SwitchTab(HubPageType::Castle);
  driver.Wait(1);
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(The<Managers::Router::IRouter>().CurrentRout().Get()->Data()->identifier, "hub_heroes_page");
}

}  // namespace
}  // namespace Tovaru::Game
