/*
 * Drives the router from outside, through its interface and the back key, and checks which screens
 * are seen, in which order and with which arguments. The fixture builds a small game in a
 * temporary folder: a handful of templates, a config that names some templates which do not exist,
 * and a started router. Its screens are Page objects, which count how often they were set up and
 * hidden, and fail on demand. Nothing moves on by itself: a test asks for something, steps some
 * frames and then looks at the result. The last tests leave navigation aside and check visibility
 * on a canvas, the release of old screens and the faults found in a config.
 */
#include "framework/router/router.h"

#include <gmock/gmock.h>

#include "engine/core/clock.h"
#include "engine/core/haste.h"
#include "engine/data/settings.h"
#include "engine/ui/declare.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/router/loading_screens.h"
#include "framework/router/rout_container.h"
#include "framework/router/router_controller.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"

namespace Tovaru::Managers::Router {
namespace {

constexpr RoutArgKey<int> kNumber("n");
constexpr RoutArgKey<bool> kFails("fails");

using namespace engine;

// A screen that closes at a back press, and remembers what it was opened with.
class Page final : public UICanvas {
 public:
  // Runs again each time the screen is opened or returned to, on the same object. The count goes
  // up before the throws, so failed attempts count too. "Broken" thus fails here the first time,
  // in PostInit the second time, and works from the third time on.
  Task<> Init() override {
    co_await UICanvas::Init();
    number = router->GetRoutArgData(kNumber);
    disp += OnBack().Subscribe([this] { GoBack(); });
    ++shown;
    if (router->GetRoutArgData(kFails)) throw std::runtime_error("It does not open again");
    if (GetObject().Name() == "Broken" && shown == 1) throw std::runtime_error("It does not open");
  }
  Task<> PostInit() override {
    if (GetObject().Name() == "Broken" && shown == 2) throw std::runtime_error("It opens, but does not work");
    return Task<>::Done();
  }
  void OnHide() override { ++hidden; }
  int number = -1, shown = 0, hidden = 0;
};

// Members are destroyed in reverse order, so the router goes before the config and the folder that
// it was set up with.
struct RouterTest : GameCore::FeatureTest {
  TemporaryFolder content;
  RouterConfig config;
  std::unique_ptr<IRouterStart> router;

  RouterTest() {
    // Read before the root moves to the empty temporary folder, then written there, so that the
    // settings are still found.
    const std::string settings = The<Content>().Read("config/settings.json");
    The<Content>().SetRoot(content.Path());
    WriteFileSafely(content.Path("config/settings.json"), settings);
    The<Settings>().Set("server_address", "http://127.0.0.1:9");  // nobody is there
    DeclareTemplates();
    DeclareRouter();
    The<ComponentTypes>().Add<Page>("Page");
    auto write = [&](const std::string& name, const std::string& text) {
      WriteFileSafely(content.Path("templates/" + name + ".json"), text);
    };
    write("controller",
          R"({"name": "C", "components": [{"type": "RouterController", "lockUserControlArea": "#Lock"}],
                            "children": [{"name": "Lock", "active": false}]})");
    write("cover",
          R"({"name": "Cover", "components": [{"type": "LoadingScreenContainer", "fadeDuration": 0.1}]})");
    // These differ only in their names, by which Page recognises "Broken".
    for (const char* name : {"A", "B", "C", "Broken", "Over"}) {
      write(name, R"({"name": ")" + std::string(name) + R"(", "components": [{"type": "Page"}]})");
    }
    Reading reading(true);
    // The "nowhere" assets are missing on purpose, for the tests of failures. The buffer limits
    // are small so that a screen can grow old within a few seconds: it is checked every second,
    // may go two seconds after it was left, and only one screen is kept regardless.
    ReadInto(Json::Parse(R"({
      "routerControllerAsset": "controller",
      "routBuffer": {"checkTimer": 1, "maxLifeTime": 2, "releaseCount": 2, "maxContainerCount": 1},
      "scenes": [{"identifier": "game", "sceneAsset": "A", "startRoutKey": "b"},
                 {"identifier": "lost", "sceneAsset": "nowhere"}],
      "loadingScreens": [{"identifier": "loading", "asset": "cover"}, {"identifier": "shop", "asset": "cover"},
                         {"identifier": "lost", "asset": "nowhere"}],
      "routGroups": [{"routs": [{"identifier": "a", "asset": "A"}, {"identifier": "b", "asset": "B"}]},
                     {"routs": [{"identifier": "c", "asset": "C"}, {"identifier": "broken", "asset": "Broken"},
                                {"identifier": "missing", "asset": "nowhere"},
                                {"identifier": "over", "asset": "Over", "hidePrevRout": false}]}]})"),
             config, reading);
    EXPECT_TRUE(reading.faults.empty());
    Add<GameCore::Features::Alerts::AlertsFeature>();
    Add<GameCore::Features::BackPress::BackPressFeature>();
    EXPECT_TRUE(Start());
    The<DInjector>().CreateCompositionRoot(DITag::core);
    CreateObject("First").Add<LoadingScreenContainer>();  // the scene brings it along
    router = IRouterStart::Make();
    router->Init(config).Forget();
    router->PostInit();
  }
  // Opens a screen and waits for it. A failed task is done as well, so a failure gives an empty
  // reference instead of a failed expectation, and tests can check for that.
  RoutRef Open(const char* key, RoutArgs args = {}) {
    Task<RoutRef> going = router->GoToAsync(key, {}, false, std::move(args));
    Step(5);
    EXPECT_TRUE(going.IsDone()) << key;
    return going.HasFailed() ? RoutRef() : going.Result();
  }
  // The reference must not be empty, and a container of another type makes the cast throw.
  static Page& AsPage(const RoutRef& container) { return dynamic_cast<Page&>(*container); }
  // Goes through the feature, as the real key does, so whoever else listens there has a say too.
  void PressBack() {
    The<GameCore::Features::BackPress::BackPressFeature>().Press();
    Step();
  }
};

// When "b" is asked for the second time, the first "b" is only waiting and not opening yet, so it
// is not refused. Both entries share one object, which must stay active when the second opening
// hides what lies below, and again when a back press leads from "b" to "b".
TEST_F(RouterTest, RequestsWaitForTheirTurn) {
  std::string order;
  Bag bag;
  bag += router->OnStartLoadRout().Subscribe([&](const RoutData& data) { order += data.identifier; });
  router->GoTo("a");
  router->GoTo("b");
  router->GoTo("b");
  EXPECT_TRUE(router->IsOrderLoading());
  Step(20);
  EXPECT_EQ(order, "abb");
  EXPECT_FALSE(router->IsOrderLoading());
  EXPECT_EQ(router->CurrentRout().Get()->GetObject().Name(), "B");
  EXPECT_TRUE(router->CurrentRout().Get()->GetObject().IsActive());  // it did not hide itself
  PressBack();
  EXPECT_TRUE(router->CurrentRout().Get()->GetObject().IsActive());
}

// A screen heeds only one back press a second. The steps between the two presses let that time
// pass, which must work even though the scaled time stands still.
TEST_F(RouterTest, AScreenOpenedTwiceCanBeLeftWhileTheTimeStandsStill) {
  const RoutRef below = Open("a");
  The<Clock>().SetTimeScale(0);
  Open("b");
  Open("b");
  PressBack();
  Step(70);
  PressBack();
  EXPECT_TRUE(router->CurrentRout().Get() == below);
}

// Three frames are too few to get through the loading screen, so "a" is still opening when it is
// asked for again. The refusal comes at once, without a step, as an empty result and not as a
// failure.
TEST_F(RouterTest, AScreenThatIsOpeningCannotBeAskedForAgain) {
  router->GoTo("a", "loading");
  Step(3);
  Task<RoutRef> again = router->GoToAsync("a");
  EXPECT_TRUE(again.IsDone());
  EXPECT_FALSE(again.Result());
  EXPECT_TRUE(HasLogged("двойной переход на экран routKey =a"));
  EXPECT_TRUE(router->IsLoadingActive());
  Step(30);
  EXPECT_FALSE(router->IsLoadingActive());
  EXPECT_EQ(AsPage(router->CurrentRout().Get()).shown, 1);
}

// The history is a, b, c, and each press takes one away. Returning to a screen sets it up again
// with the arguments of its own opening, so "a" shows 1 again although "b" has set 2 since. The
// third press empties the current screen but leaves "a" visible, so that the player does not face
// an empty picture; opening "c" hides it at last.
TEST_F(RouterTest, BackPressesLeadThroughAllScreensToTheFirst) {
  const RoutRef a = Open("a", {kNumber(1)}), b = Open("b", {kNumber(2)}), c = Open("c");
  EXPECT_FALSE(a->GetObject().IsActive());
  EXPECT_EQ(AsPage(b).number, 2);
  EXPECT_EQ(AsPage(c).number, 2);  // names are known to all
  PressBack();
  EXPECT_EQ(router->CurrentRout().Get(), b);
  EXPECT_EQ(router->CurrentRouts().Items(), std::vector{b});
  PressBack();
  EXPECT_EQ(router->CurrentRout().Get(), a);
  EXPECT_TRUE(a->GetObject().IsActive());
  EXPECT_TRUE(b->IsDeactive());
  EXPECT_EQ(AsPage(a).number, 1);  // set up again, as it was opened
  EXPECT_EQ(AsPage(a).shown, 2);
  PressBack();
  EXPECT_FALSE(router->CurrentRout().Get());
  EXPECT_TRUE(a->GetObject().IsActive());  // nothing lies below
  Open("c");
  EXPECT_FALSE(a->GetObject().IsActive());
}

// The first press comes while "c" is on its way and has to be lost. Had it closed "b", the second
// press would lead from "c" to "a" instead of "b".
TEST_F(RouterTest, TheBackKeyWaitsForAScreenFromTheMomentItIsAskedFor) {
  Open("a");
  const RoutRef b = Open("b");
  router->GoTo("c");
  PressBack();
  Step(5);
  PressBack();
  EXPECT_EQ(router->CurrentRout().Get(), b);
}

// "over" does not hide the screen before it, so "a" stays active beneath it. As "a" was never
// hidden, the back press does not set it up a second time, and its count stays at 1.
TEST_F(RouterTest, AnAlertLiesOverTheScreenBelow) {
  const RoutRef a = Open("a"), over = Open("over");
  EXPECT_TRUE(a->GetObject().IsActive());
  EXPECT_EQ(router->CurrentRouts().Items(), (std::vector{over, a}));
  EXPECT_EQ(over->Canvas().Order(), 1);
  PressBack();
  EXPECT_EQ(AsPage(a).shown, 1);
  EXPECT_EQ(router->CurrentRouts().Items(), std::vector{a});
}

// The history is a, over, over, b. Hiding has to reach past both entries of the pop-up down to
// "a", and the back press has to bring back both screens, with the pop-up listed only once.
TEST_F(RouterTest, APageAlsoHidesThePageBelowAPopUp) {
  const RoutRef a = Open("a"), over = Open("over");
  Open("over");
  const RoutRef b = Open("b");
  EXPECT_FALSE(over->GetObject().IsActive());
  EXPECT_FALSE(a->GetObject().IsActive());
  EXPECT_EQ(router->CurrentRouts().Items(), std::vector{b});
  PressBack();
  EXPECT_TRUE(over->GetObject().IsActive());
  EXPECT_TRUE(a->GetObject().IsActive());
  EXPECT_EQ(router->CurrentRouts().Items(), (std::vector{over, a}));
}

// The same object "a" stands twice in the history, below the pop-up and above it. Opened the
// second time without an argument it reads 0, the default; the -1 would mean that it was not set
// up at all. The back press has to give it its place below the pop-up and its first argument, 1,
// again.
TEST_F(RouterTest, WhatIsSeenAndInWhichOrderFollowsTheHistory) {
  const RoutRef a = Open("a", {kNumber(1)}), over = Open("over");
  Open("a");
  EXPECT_EQ(AsPage(a).number, 0);
  EXPECT_FALSE(over->GetObject().IsActive());
  PressBack();
  EXPECT_TRUE(a->GetObject().IsActive()) << "it still lies below the pop-up";
  EXPECT_LT(a->Canvas().Order(), over->Canvas().Order());
  EXPECT_EQ(AsPage(a).number, 1);
  EXPECT_EQ(router->CurrentRouts().Items(), (std::vector{over, a}));

  const RoutRef b = Open("b");
  // The pop-up lies below "b" at this moment, so it leaves the history without changing the
  // current screen. The next press then goes from "b" straight to "a".
  AsPage(over).GoBack();  // as one that closes by itself
  EXPECT_TRUE(over->IsDeactive());
  EXPECT_EQ(router->CurrentRout().Get(), b);
  PressBack();
  EXPECT_EQ(router->CurrentRout().Get(), a);

  // Ten more entries must not raise the order: it counts from the screens that are seen, so "over"
  // gets 1 above a single page.
  for (int i = 0; i < 10; ++i) Open(i % 2 ? "b" : "c");
  EXPECT_EQ(Open("over")->Canvas().Order(), 1) << "panels lie above, however much he has seen";
}

// The listener is added before "b" opens, and still has to be asked before it. It takes every
// press until its subscription ends; only then does a press reach the screen.
TEST_F(RouterTest, WhatLiesOverTheScreensTakesTheBackKeyAlsoWhenItCameFirst) {
  Open("a");
  auto& backPress = The<GameCore::Features::BackPress::BackPressFeature>();
  int taken = 0;
  Subscription alert = backPress.AddListener([&] { return ++taken > 0; });
  const RoutRef b = Open("b");
  PressBack();
  EXPECT_EQ(taken, 1);
  EXPECT_EQ(router->CurrentRout().Get(), b);
  alert.End();
  PressBack();
  EXPECT_FALSE(router->CurrentRout().Get() == b);
}

// Page answers OnBack with a GoBack of its own, so one call to the router leads to two requests.
// Only one may count: otherwise "c" would be hidden twice, or "b" would close along with it.
TEST_F(RouterTest, AScreenClosesOnceWhoeverSendsItBack) {
  const RoutRef a = Open("a"), b = Open("b"), c = Open("c");
  router->GoBack();  // c asks for the same when it hears of it
  EXPECT_EQ(router->CurrentRout().Get(), b);
  EXPECT_EQ(AsPage(c).hidden, 1);
  PressBack();
  EXPECT_EQ(router->CurrentRout().Get(), a);
  EXPECT_EQ(AsPage(b).hidden, 2);  // the first time when c opened
}

TEST_F(RouterTest, AFailedScreenLeavesThePlayerInControl) {
  const RoutRef a = Open("a");
  // Four ways to fail: "broken" throws in Init, then, with its count at 2, in PostInit; "missing"
  // is a route without a template, and "nowhere" is no route at all.
  for (const char* key : {"broken", "broken", "missing", "nowhere"}) {
    Task<RoutRef> failing = router->GoToAsync(key, "loading");
    Step(40);
    EXPECT_TRUE(failing.HasFailed()) << key;
    EXPECT_TRUE(HasLogged(std::string("The way to the screen ") + key + " failed")) << key;
    EXPECT_FALSE(router->IsLoadingActive()) << key;
    EXPECT_EQ(router->CurrentRout().Get(), a) << key;
    EXPECT_EQ(a->GetObject().Parent()->AllBelow<Page>().size(), 1u) << key;  // nothing lies over it
    // Another screen must open and close as usual after each failure, which shows that neither the
    // queue nor the back key is stuck.
    const RoutRef b = Open("b");
    PressBack();
    EXPECT_EQ(router->CurrentRout().Get(), a) << key;
    Wait(1.1);  // screens heed one back press a second
  }
  EXPECT_TRUE(HasLogged("Роута с указанным ключом не существует: nowhere"));
}

// The failed opening uses the same object as the entry of "b" further down, so that entry has to
// go too. What remains is "over" on top of "a", and after the second failure "a" alone.
TEST_F(RouterTest, AScreenThatFailsWhenItIsOpenAlreadyGivesWay) {
  const RoutRef a = Open("a"), b = Open("b"), over = Open("over");
  EXPECT_FALSE(Open("b", {kFails(true)}));
  EXPECT_FALSE(b->GetObject().IsActive());
  EXPECT_EQ(router->CurrentRouts().Items(), (std::vector{over, a}));
  EXPECT_FALSE(Open("over", {kFails(true)}));
  EXPECT_EQ(router->CurrentRout().Get(), a);
  EXPECT_TRUE(a->GetObject().IsActive());
}

// The screen opens as the first one, so "a" has been left and there is nothing to fall back to.
// The alert's handler is the only way on. The first attempt fails in Init, the second in PostInit,
// and the third, after two calls of the handler, succeeds.
TEST_F(RouterTest, WithNothingLeftToSeeAnAlertTriesAgain) {
  Open("a");
  using namespace GameCore::Features::Alerts;
  Block<> tryAgain;
  auto asked = The<AlertsFeature>().OnAlertShow().Subscribe(
      [&](const Alert& alert) { tryAgain = dynamic_cast<const ErrorAlert&>(alert).AcceptHandler; });
  router->GoTo("broken", {}, true);
  for (int i = 0; i < 2; ++i) {
    Step(5);
    EXPECT_FALSE(router->CurrentRout().Get());
    ASSERT_TRUE(tryAgain);
    // Emptied before the call, so that the check in the next round proves that a new alert came.
    std::exchange(tryAgain, {})();
  }
  Step(5);
  EXPECT_EQ(router->CurrentRout().Get()->GetObject().Name(), "Broken");
  EXPECT_FALSE(tryAgain);
}

// "start" stands for the loading screen that the scene brought along, "First"; the config of this
// test has no entry for it. The others come from the template "Cover".
TEST_F(RouterTest, LoadingScreensGoInTheOrderInWhichTheyAreAskedTo) {
  auto seen = [] {
    auto* cover = The<Scenes>().FindFirst<LoadingScreenContainer>();
    return cover ? cover->GetObject().Name() : "";
  };
  router->ShowLoadingScreen("start", true).Forget();
  EXPECT_EQ(seen(), "First");
  router->GoTo("a");  // without one of its own, it removes the latest
  Step(40);
  EXPECT_EQ(seen(), "");

  // "loading" is asked for twice but shown once, so two calls to hide are enough for these three
  // requests: the first removes "shop", the second "loading".
  for (const char* key : {"loading", "loading", "shop"}) router->ShowLoadingScreen(key, false).Forget();
  Step(5);
  EXPECT_TRUE(router->IsLoadingActive());
  router->HideLoadingScreen().Forget();
  Step(10);
  EXPECT_EQ(seen(), "Cover");
  router->HideLoadingScreen().Forget();
  Step(10);
  EXPECT_EQ(seen(), "");

  // The second round shows that a failed loading screen leaves nothing behind that would pass for
  // a shown one.
  for (int i = 0; i < 2; ++i) {
    Task<> failing = router->ShowLoadingScreen("lost", true);
    Step(5);
    EXPECT_TRUE(failing.HasFailed()) << i;
  }
  for (const char* key : {"loading", "start"}) router->ShowLoadingScreen(key, true).Forget();
  router->CancelLoadingScreen().Forget();  // while they are still coming
  Step(5);
  EXPECT_EQ(seen(), "");
  EXPECT_FALSE(router->IsLoadingActive());
}

TEST_F(RouterTest, FramesHurryOnlyWhileNothingLiesOverTheLoadingScreen) {
  ui::DeclareUiComponents();
  auto show = [](const std::string& canvas) -> Object& {
    return Instantiate(Template{
        "",
        Json::Parse(R"({"children": [{"name": "Ground", "rect": "fill", "image": {}}],)" + canvas + "}")});
  };
  // Steps a frame first, because the answer is formed anew as frames go by.
  auto hurries = [this] {
    Step();
    return The<Haste>().IsAsked();
  };
  show(R"("name": "Hub", "canvas": {"order": 1})");
  EXPECT_FALSE(hurries());
  // The order decides: the loading screen at 2 covers the hub at 1, so frames may hurry. The alert
  // at 3 lies above it and has to be seen, so they may not until it is inactive.
  show(R"("name": "Loading", "canvas": {"order": 2}, "group": {},
          "components": [{"type": "LoadingScreenContainer", "hidesAll": true}])");
  EXPECT_TRUE(hurries());
  Object& alert = show(R"("name": "Alert", "canvas": {"order": 3})");
  EXPECT_FALSE(hurries());
  alert.SetActive(false);
  EXPECT_TRUE(hurries());
}

// The scene is made from the template "A" but starts with the route "b", so the current screen
// tells that the start route was opened. A scene that is there already gives false, while one
// without a template fails, and its loading screen has to go all the same.
TEST_F(RouterTest, ScenesOpenWithTheirFirstScreen) {
  Task<bool> loading = router->LoadScene("game", "loading", LoadSceneMode::Additive);
  Step(40);
  EXPECT_TRUE(loading.Result());
  EXPECT_EQ(router->CurrentRout().Get()->GetObject().Name(), "B");
  loading = router->LoadScene("game", "loading", LoadSceneMode::Additive);
  Step(40);
  EXPECT_FALSE(loading.Result());  // it is there

  loading = router->LoadScene("lost", "loading", LoadSceneMode::Additive);
  Step(40);
  EXPECT_TRUE(loading.HasFailed());
  EXPECT_FALSE(router->IsLoadingActive());

  // Unloading takes the screens along: both the current one and the list are empty, and a screen
  // can still be opened afterwards.
  Task<> unloading = router->UnloadScene("game", {});
  Step(40);
  EXPECT_TRUE(unloading.IsDone());
  EXPECT_EQ(router->CurrentRout().Get(), nullptr);
  EXPECT_TRUE(router->CurrentRouts().IsEmpty());
  EXPECT_TRUE(Open("a"));

  // The screens went with the old scenes.
  loading = router->LoadScene("game", "loading", LoadSceneMode::Single);
  Step(40);
  EXPECT_TRUE(loading.Result());
  EXPECT_EQ(router->CurrentRouts().Size(), 1u);
  // LoadScene would answer false here, as the scene is loaded; reloading has to replace it and
  // leave the router working.
  Task<> reloading = router->ReloadScene("game", "loading", LoadSceneMode::Additive);
  Step(40);
  EXPECT_FALSE(reloading.HasFailed());
  EXPECT_TRUE(The<Scenes>().Find("A"));
  EXPECT_TRUE(Open("a"));
}

// The canvas is 1440 / 2 = 720 units wide, so its edges lie 360 from the middle. An element of 100
// reaches 50 to each side: at 309 it ends at 359 and is visible, at 311 it ends at 361 and is not.
TEST_F(RouterTest, AnElementIsVisibleWhenAllItsCornersAre) {
  The<Window>().Resize(1440, 2560);  // two pixels a unit
  Object& canvas = CreateObject("Canvas");
  canvas.Add<ui::Canvas>();
  Object& element = CreateObject("Element", &canvas);
  element.GetOrAddRect().SetSizeDelta({100, 100});
  for (auto [x, isVisible] : {std::pair(0, true), {309, true}, {311, false}, {-311, false}, {900, false}}) {
    element.Rect().SetAnchoredPosition({float(x), 0});
    EXPECT_EQ(UICanvas::IsVisibleOnCanvas(canvas, element), isVisible) << x;
  }
}

// Three screens are loaded where one may stay, and six seconds are well over the two that a left
// screen is kept. Two could go at a time, so it is not the number that spares "a": it goes free
// only because a back press from "b" returns to it. "b" is still open. The references empty
// themselves when their screen is destroyed.
TEST_F(RouterTest, ScreensLeftLongAgoGoUnlessABackPressReturnsToThem) {
  The<Chronometer::TimeModule>().Start({});
  const Ref<RoutContainer> a = Open("a"), b = Open("b"), c = Open("c");
  PressBack();
  Wait(6);
  EXPECT_FALSE(c);
  EXPECT_TRUE(b);
  EXPECT_TRUE(a);  // hidden, but below b
}

// The first config fits and gives no sentence. In the second, "a" stands in two groups, which
// counts as twice, and "loading" is a listed screen but not the required start key. ElementsAre
// also checks the order, so it has to follow that of FindMisfits: controller, routes, loading
// screens, scenes, start key.
TEST_F(RouterTest, TheConfigurationSaysWhatDoesNotFitTogether) {
  const auto faults = [](const char* text) {
    RouterConfig wrong;
    Reading reading(true);
    ReadInto(Json::Parse(text), wrong, reading);
    return wrong.FindMisfits();
  };
  EXPECT_THAT(faults(R"({
      "routerControllerAsset": "controller", "startAppLoadingKey": "start",
      "loadingScreens": [{"identifier": "start", "asset": "cover"}],
      "scenes": [{"identifier": "game", "sceneAsset": "A", "startRoutKey": "a"}],
      "routGroups": [{"routs": [{"identifier": "a", "asset": "A"}]}]})"),
              testing::IsEmpty());
  EXPECT_THAT(
      faults(R"({
      "routerControllerAsset": "lost", "startAppLoadingKey": "loading",
      "loadingScreens": [{"identifier": "loading", "asset": "lost"}],
      "scenes": [{"identifier": "game", "sceneAsset": "lost", "startRoutKey": "b"}],
      "routGroups": [{"routs": [{"identifier": "a", "asset": "lost"}]},
                     {"routs": [{"identifier": "a", "asset": "A"}, {"identifier": "", "asset": "A"}]}]})"),
      testing::ElementsAre("routerControllerAsset: there is no template \"lost\"",
                           "rout \"a\": there is no template \"lost\"", "rout \"a\": it stands there twice",
                           "rout \"\": it needs an identifier",
                           "loading screen \"loading\": there is no template \"lost\"",
                           "scene \"game\": there is no template \"lost\"",
                           "scene \"game\": there is no rout \"b\" to start with",
                           "startAppLoadingKey: it has to be \"start\", and one of the loading screens"));
}

}  // namespace
}  // namespace Tovaru::Managers::Router
