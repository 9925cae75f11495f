/*
 * Runs the application's start and its life afterwards in a headless program, with fakes for most
 * of the features. The fakes, the bundler and the controller write into one shared Diary, so
 * comparing a single text checks both which calls were made and in what order. Each test hands
 * over its features with Build, then lets OpenRoot create the scene with the test's controller,
 * and from there taps and waits through the driver.
 */
#include "framework/app/app_controller.h"

#include "engine/data/translations.h"
#include "engine/platform/crash_reports.h"
#include "engine/platform/processes.h"
#include "engine/testing/driver.h"
#include "engine/ui/declare.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/app/declare.h"
#include "framework/localization/localization_feature.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore {
namespace {

// What happened, in order.
struct Diary {
  std::string text;
  void Note(const std::string& what) { text += (text.empty() ? "" : " ") + what; }
  // Empties the diary as well, so the next expectation sees only what came later. Reading `text`
  // directly leaves the notes in place.
  std::string Take() { return std::exchange(text, ""); }
};
void Note(const std::string& what) { The<Diary>().Note(what); }

// The roles are the interfaces under which the controller looks for a feature. One fake can have
// several, as Tracking does.
template <class... Roles>
struct Fake : Feature, Roles... {
  explicit Fake(FeatureDependencyType kind) : Feature(kind, "Fake") {}
  Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
};
struct Saving final : Fake<ISaving> {
  Saving() : Fake(FeatureDependencyType::Save) {}
  void Tick(float seconds) override { time += seconds; }
  // "save" is the note for PostInit and "saved" the one for SaveOnExit; the expected texts differ
  // by that one letter.
  void PostInit() override { Note("save"); }
  void SaveOnExit() override { Note("saved"); }
  void SaveNow() override {}
  bool SaveBeforeLeaving() override { return true; }
  bool IsFirstLaunch() const override { return true; }
  bool FirstTouched() const override { return touched; }
  void SetFirstTouched(bool on) override { touched = on; }
  float time = 0;
  bool touched = false;
};
struct Clock final : Fake<IOfflineLimit> {
  Clock() : Fake(FeatureDependencyType::Chronometer) {}
  Task<> CheckOffline() override { return Note("time"), Task<>::Done(); }
};
struct Connection final : Fake<IGameConnection> {
  Connection() : Fake(FeatureDependencyType::CoreDefaults) {}
  void ConnectWithGame(Adapters::IGameAdapter* game, Adapters::IAnalyticsAdapter*) override {
    Note("connected:" + game->PlayerId());
  }
  const Event<>& OnGameConnectedToCore() const override { return connected; }
  Adapters::IGameAdapter* GameAdapter() const override { return nullptr; }
  Adapters::IAnalyticsAdapter* AnalyticsAdapter() const override { return nullptr; }
  EventSource<> connected;
};
struct Consent final : Fake<IConsentCheck> {
  Consent() : Fake(FeatureDependencyType::GDPR) {}
  Task<> CheckForGDPR(std::string player) override { return Note("consent:" + player), Task<>::Done(); }
};
struct Tracking final : Fake<ITrackingConsent, IAdsPreload> {
  Tracking() : Fake(FeatureDependencyType::AppTracking) {}
  using Status = Adapters::AppTracking::AppTrackingStatus;
  bool AuthorizationRequestedEarlier() const override { return false; }
  // An answered request is enough for the controller to ask for an ad, even when the answer is a
  // refusal: the first test expects "ad" after "tracking".
  Task<Status> GetStatusAsync() override { return Task<Status>::Done(Status::Denied); }
  std::string PatchName() const override { return "tracking"; }
  bool ApplyConfigurationPatch(const Json&) override { return true; }
  Task<> TryToStartInitRequest() override { return Note("tracking"), Task<>::Done(); }
  bool IsRewardedAdsAvailable() const override { return false; }
  // Never there.
  Task<bool> TryToLoadRewardedAdsAsync() override { return Note("ad"), Completion<bool>().Wait(); }
};
struct Reports final : Fake<IStartAnalytics> {
  Reports() : Fake(FeatureDependencyType::Analytics) {}
  void SetUserProfileId(const std::string& player) override { Note("profile:" + player); }
  void ReportHardware() override { Note("hardware"); }
  void ReportPostInstall() override { Note("installed"); }
  void ReportFirstTouch(const std::string& player) override { Note("touch:" + player); }
  void ReportSelectedSave(bool) override {}
};
struct Bundles final : Component, IBundler {
  // The count is compared before it goes down. With 1, the first call sees 1 <= 0 and fails, the
  // second sees 0 <= 0 and succeeds, as do the later ones.
  Task<bool> CacheBundles() override { return Note("bundles"), Task<bool>::Done(failures-- <= 0); }
  int failures = 1;
};

struct TestController final : AppController {
  Task<AsyncResultOf<IGameAdapter*>> InitGame() override {
    Note("game");
    // Makes the start of the game take at least a frame, so the controller really has to wait for
    // it.
    co_await NextFrame();
    // Fails as often as `failures` says: with 1, the first attempt gives the error and the second
    // the adapter. Tests that want a smooth start set it to 0.
    if (failures-- > 0) co_return AsyncResultOf<IGameAdapter*>(5, "no units");
    co_return &game;
  }
  Task<> LaunchGame() override { return Note("launched"), Task<>::Done(); }
  void AppPaused() override { Note("paused"); }
  void AppResumed() override { Note("resumed"); }
  Adapters::FakeGameAdapter game;
  int failures = 1;
};

using Features::Alerts::AlertsFeature;
using Features::BackPress::BackPressFeature;

template <class T>
std::unique_ptr<Feature> Make() {
  if constexpr (std::is_same_v<T, AlertsFeature>) {  // with the views that the game has
    using Features::Alerts::AlertsFeatureConfig;
    return std::make_unique<T>(GCConfig::FromContent().Read<AlertsFeatureConfig>("alerts"));
  } else {
    return std::make_unique<T>();
  }
}

class AppControllerTest : public FeatureTest {
 protected:
  AppControllerTest() {
    The<Translations>().Load({"game", "framework"});
    DeclareTemplates();
    ui::DeclareUiComponents();
    DeclareFramework();
    // The root template makes its components by type name. Under this name it gets the test's
    // controller, which OpenRoot counts on when it asks for a TestController.
    The<ComponentTypes>().Add<TestController>("AppController");
    The<ComponentTypes>().Add<Bundles>("Bundles");
  }
  // With a bundler of the test's own when it wants one.
  TestController& OpenRoot(const std::string& bundler = "BundlerManager") {
    Template root{"root", The<Content>().ReadJson("templates/root.json")};
    // The positions below are those in root.json. Taking out child 3 does not move child 2, whose
    // first component is the bundler; a child put in before them would shift both numbers.
    Json& parts = *root.tree.Find("children");
    parts.RemoveAt(3);  // the loading screen is the game's
    parts.FindAt(2)->Find("components")->FindAt(0)->Set("type", bundler);
    return Instantiate(root).Child("Application")->Get<TestController>();
  }
  template <class... T>
  void Build() {
    // The fold runs from left to right, so the features are handed over in the order in which the
    // test names them. They are pushed one by one because an initializer list cannot give up a
    // unique_ptr.
    std::vector<std::unique_ptr<Feature>> all;
    (all.push_back(Make<T>()), ...);
    TQGC::InternalInit(std::move(all));
  }

  // Comes first because the driver is built on it, and is therefore also destroyed after the
  // driver.
  Program program{{.headless = true}};
  Driver driver{program};
  Diary& diary = The<Diary>();
};

TEST_F(AppControllerTest, EveryStepWaitsForTheOneBeforeAndAFailedOneIsTriedAgain) {
  Build<Reports, AlertsFeature, BackPressFeature, Clock, Connection, Consent, Tracking, Saving>();
  TestController& controller = OpenRoot("Bundles");
  driver.WaitFor("Alert");
  // The bundler has failed once, and the game's start has not begun: its "game" would be here too.
  EXPECT_EQ(diary.Take(), "bundles");
  driver.Tap("Accept");
  // Looks without taking, so the same two notes can be compared again after the pause. This
  // "bundles" is the second, successful attempt.
  driver.WaitUntil([&] { return diary.text == "bundles game"; }, "the game's own start");
  driver.Wait(0.3f);  // the first alert is gone, the second is there
  EXPECT_FALSE(controller.IsInitialized());
  // The controller does not yet listen to the application, so neither "saved" nor "paused" may
  // appear.
  The<Loop>().Pause();  // there is nothing to save yet
  The<Loop>().Resume();
  EXPECT_EQ(diary.Take(), "bundles game");
  driver.Tap("Accept");
  driver.WaitUntil([&] { return controller.IsInitialized(); }, "the start");
  // "game" is the second attempt. "ad" is followed by the rest although its task never ends,
  // because the controller forgets that task instead of awaiting it. The player's id is known in
  // each of these notes, as the adapter came first.
  EXPECT_EQ(diary.Take(),
            "game consent:player time tracking ad connected:player profile:player hardware installed "
            "launched save");
}

TEST_F(AppControllerTest, SavesWhenThePlayerLeavesAndNotesHisFirstTouchOnce) {
  Build<Reports, AlertsFeature, BackPressFeature, Saving>();
  TestController& controller = OpenRoot();
  controller.failures = 0;
  driver.WaitUntil([&] { return controller.IsInitialized(); }, "the start");
  diary.Take();
  // The first tap marks the save as touched, so the second adds no note, whether it falls into the
  // same frame or a later one.
  driver.TapAt({5, 5});
  driver.TapAt({5, 5});
  EXPECT_EQ(diary.Take(), "touch:player");
  The<Loop>().Pause();
  The<Loop>().Resume();
  // The save comes before the game's own hook on a pause, and a resume saves nothing.
  EXPECT_EQ(diary.Take(), "saved paused resumed");

  // The key goes to the back press feature, which the controller enabled when the game began.
  // Accepting its alert raises OnExit for the first save, and the quit event brings the second.
  driver.Key("Escape");
  driver.WaitFor("Alert");
  driver.Tap("Accept");
  driver.WaitUntil([&] { return program.IsOver(); }, "the end");
  EXPECT_EQ(diary.Take(), "saved saved");  // when he says so, and at the very end
  EXPECT_NE(driver.Find("Quit"), nullptr);
}

TEST_F(AppControllerTest, StartsWithNoFeatureAtAll) {
  // The alerts are still built, since the controller takes them with The and not with FindThe, by
  // which it looks for features that may be absent.
  Build<AlertsFeature>();
  TestController& controller = OpenRoot();
  controller.failures = 0;
  driver.WaitUntil([&] { return controller.IsInitialized(); }, "the start");
  // There is no "bundles", as OpenRoot uses the framework's bundler here, which writes nothing
  // into the diary.
  EXPECT_EQ(diary.Take(), "game launched");
  controller.TryToRestartGame();
  EXPECT_TRUE(The<Processes>().WantsRestart());
}

}  // namespace
}  // namespace Tovaru::GameCore
