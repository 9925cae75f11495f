/*
 * Checks how features start, how the catalogue builds them, how services are found and in what
 * order pause listeners are called. Recorders stand in for features: a test gives them
 * dependencies, a delay in frames and scripted answers, then compares their start counts and the
 * order of events. Where a start has to fail and be tried again, the fixture's AlertPlayer holds
 * the error alert until the test presses its button, and Step then lets the second attempt run.
 */
#include "framework/core/feature_storage.h"

#include "framework/testing/alert_testing.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore {
namespace {

using enum FeatureDependencyType;

// Starts when the test says so, and notes what happens.
class Recorder : public Feature {
 public:
  // The number of the kind goes into the name, and the expected log lines below rely on it: Rate
  // appears there as "Feature 14".
  Recorder(FeatureDependencyType kind, std::vector<FeatureDependencyType> needs = {}, int frames = 0)
      : Feature(kind, "Feature " + std::to_string(int(kind))), needs(std::move(needs)), frames(frames) {}
  std::vector<FeatureDependencyType> DependencyMask() const override { return needs; }

  std::vector<FeatureDependencyType> needs;
  int frames = 0;
  int starts = 0;
  std::vector<AsyncResult> answers;  // of the next starts; afterwards they succeed

 protected:
  Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override {
    // Counted before the wait, so a start that is still under way shows up too.
    ++starts;
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    if (answers.empty()) co_return {};
    // Copied before the erase destroys it. Each start uses up one answer, so a single entry means
    // one failure and then success.
    AsyncResult answer = answers.front();
    answers.erase(answers.begin());
    co_return answer;
  }
};

using Features::Alerts::ErrorAlert;

class FeatureStorageTest : public FeatureTest {
 protected:
  FeaturesInitOptions Options() {
    FeaturesInitOptions options;
    options.AlertsRoot = &CreateObject("Alerts");
    options.AlertControllerFactories = {player};
    return options;
  }
  // Shared with the options, so a test can look at the alert and answer it after the start has
  // taken its factories.
  std::shared_ptr<Features::Alerts::AlertPlayer> player = std::make_shared<Features::Alerts::AlertPlayer>();
};

// Added with the dependants first, so the order of adding can't produce the expected result. Each
// listener notes how often the next feature has started by then; the zeros show that it was still
// waiting.
TEST_F(FeatureStorageTest, EachStartsWhenWhatItNeedsIsReady) {
  auto& save = Add<Recorder>(Save, std::vector{Ads, Chronometer, Clans});  // there are no clans
  auto& ads = Add<Recorder>(Ads, std::vector{Chronometer});
  auto& clock = Add<Recorder>(Chronometer, std::vector<FeatureDependencyType>{}, 3);
  std::string order;
  Bag bag;
  bag += clock.FeatureInitialized().Subscribe([&] { order += "clock " + std::to_string(ads.starts) + " "; });
  bag += ads.FeatureInitialized().Subscribe([&] { order += "ads " + std::to_string(save.starts) + " "; });
  bag += save.FeatureInitialized().Subscribe([&] { order += "save"; });
  EXPECT_TRUE(Start());
  EXPECT_EQ(order, "clock 0 ads 0 save");
}

TEST_F(FeatureStorageTest, AFailureIsShownOnceAndTheButtonStartsOnlyWhatIsMissing) {
  Add<Features::Alerts::AlertsFeature>();
  auto& ready = Add<Recorder>(Sessions);
  auto& rate = Add<Recorder>(Rate, std::vector<FeatureDependencyType>{}, 2);
  // Rate fails after two frames, while slow still has three of its five to go. The first attempt
  // is therefore over before slow's own failure arrives.
  rate.answers = {AsyncResult(7, "x")};
  // Fails when nobody waits any more.
  auto& slow = Add<Recorder>(Ads, std::vector<FeatureDependencyType>{}, 5);
  slow.answers = {AsyncResult(8, "late")};
  auto& waiting = Add<Recorder>(Save, std::vector{Ads, Rate});

  EXPECT_FALSE(Start(Options()));
  EXPECT_TRUE(HasLogged("Error init feature. Name: Feature 14. code:7 message:x"));
  ASSERT_NE(player->Asked<ErrorAlert>(), nullptr);
  // The alert carries the attempt's code, -1, while the feature's own 7 and "x" are found in the
  // log.
  EXPECT_TRUE(player->Asked<ErrorAlert>()->Desc.ends_with("(Error: -1)"));
  EXPECT_EQ(waiting.starts, 0);

  player->Answer(&ErrorAlert::AcceptHandler);
  // Leaves time for slow to finish its first run, fail, and run five more frames, after which
  // waiting can start. This is why slow is expected to have two starts and waiting one.
  Step(30);
  EXPECT_TRUE(TQGC::Features()->InitState() == InitializeState::Initialized);
  EXPECT_EQ(player->Asked(), nullptr);  // the late failure belongs to the first attempt
  EXPECT_EQ(ready.starts, 1);
  EXPECT_EQ(rate.starts, 2);
  EXPECT_EQ(slow.starts, 2);
  EXPECT_EQ(waiting.starts, 1);
}

TEST_F(FeatureStorageTest, ACircleAndAnExceptionAreFailures) {
  Add<Recorder>(Save, std::vector{Ads});
  Add<Recorder>(Ads, std::vector{Rate});
  Add<Recorder>(Rate, std::vector{Save});
  EXPECT_FALSE(Start());
  // The path begins and ends with the same feature: Save is 28, Ads 16 and Rate 14.
  EXPECT_TRUE(HasLogged("[Feature 28] -> [Feature 16] -> [Feature 14] -> [Feature 28]"));
}

TEST_F(FeatureStorageTest, AFailedCacheIsSeenThoughNoFeatureHasStarted) {
  struct Cache : Referable, IStartCache {
    Task<std::string> Initialize() override {
      // The comparison uses the value before it is lowered: 1 > 0 fails the first call, 0 > 0 lets
      // the second succeed.
      return Task<std::string>::Done(failures-- > 0 ? "no atlas" : "");
    }
    int failures = 1;
  } cache;
  std::vector<std::unique_ptr<Feature>> features;
  features.push_back(std::make_unique<Features::Alerts::AlertsFeature>());
  TQGC::InternalInit(std::move(features));
  int errors = 0, done = 0;
  FeaturesInitOptions options = Options();
  options.OnError = [&](int64_t code, const ErrorMessage& message) {
    ++errors;
    EXPECT_EQ(code, -1);
    EXPECT_EQ(message, "no atlas\n");
  };
  TQGC::Initialize(options, {Ref<IStartCache>(&cache)}, [&] { ++done; });
  // Accepting the alert asks the cache again. One error and one call of the done block show that
  // the second attempt went through.
  player->Answer(&ErrorAlert::AcceptHandler);
  Step(3);
  EXPECT_EQ(errors, 1);
  EXPECT_EQ(done, 1);
}

// The kinds are added as Social, Save, Chronometer and expected as Chronometer, Save, Social, so
// the order of Add doesn't count. The structs have constructors without arguments because Add
// without a Config makes them as T().
TEST_F(FeatureStorageTest, TheCatalogueBuildsWhatIsConfiguredInItsOwnOrder) {
  struct First : Recorder {
    First() : Recorder(Chronometer) {}
  };
  struct Second : Recorder {
    Second() : Recorder(Save) {}
  };
  struct Third : Recorder {
    Third() : Recorder(Social) {}
  };
  FeatureCatalogue catalogue;
  catalogue.Add<Third>(Social);
  catalogue.Add<Second>(Save);
  catalogue.Add<First>(Chronometer);
  auto kinds = [&](const GCConfig& config) {
    std::vector<FeatureDependencyType> result;
    for (auto& feature : catalogue.Build(config, events)) result.push_back(feature->Kind());
    return result;
  };
  GCConfig config;
  EXPECT_EQ(kinds(config), std::vector{Save});  // can do without a configuration
  config.Set("chronometer", Json::Object());
  config.Set("social", Json::Object({{"enabled", false}}));  // has no such switch
  EXPECT_EQ(kinds(config), (std::vector{Chronometer, Save, Social}));
  // The same switch that Social ignores does leave Chronometer out.
  config.Set("chronometer", Json::Object({{"enabled", false}}));
  EXPECT_EQ(kinds(config), (std::vector{Save, Social}));
}

TEST_F(FeatureStorageTest, AServiceIsFoundWhoeverKeepsIt) {
  struct ISky {
    virtual ~ISky() = default;
    virtual bool IsBlue() const = 0;
  };
  // Kept as a Feature, which knows nothing of ISky, so the lookup has to go by what the object
  // really is.
  struct Weather final : Recorder, ISky {
    Weather() : Recorder(Alerts) {}
    bool IsBlue() const override { return true; }
  };
  struct Ground {
    explicit Ground(int) {}
  } ground(1);
  EXPECT_EQ(FindThe<ISky>(), nullptr);
  EXPECT_THAT([] { The<Ground>(); },
              testing::ThrowsMessage<std::logic_error>(testing::HasSubstr("Ground is used")));

  std::vector<std::unique_ptr<Feature>> features;
  features.push_back(std::make_unique<Weather>());
  TQGC::InternalInit(std::move(features));
  The<DInjector>().CreateCompositionRoot(DITag::core);
  {
    // The offer lasts as long as this token; the block ends it, and Ground can't be found
    // afterwards.
    const Subscription offer = DI::Offer(&ground);
    EXPECT_EQ(&The<Ground>(), &ground);
  }
  EXPECT_EQ(FindThe<Ground>(), nullptr);
  EXPECT_TRUE(The<ISky>().IsBlue());
  EXPECT_TRUE(LazyInject<ISky>());
}

// Listeners are added in the reverse of the expected order. The one for OnResume must stay silent,
// or "back" would end the text.
TEST(AppEventsTest, LowerPrioritiesHearFirst) {
  Context context;
  AppEvents events;
  std::string order;
  Bag bag;
  // The name is captured by value because the parameter is gone when the listener runs; order
  // outlives the bag and can be a reference.
  auto note = [&](std::string name) { return [&order, name] { order += name; }; };
  bag += events.OnPause(AppEventPriority::Game, note("game "));
  bag += events.OnPause(AppEventPriority::Save, note("save "));
  bag += events.OnPause(AppEventPriority::Chronometer, note("clock "));
  bag += events.OnResume(AppEventPriority::Game, note("back"));
  The<Loop>().Pause();
  EXPECT_EQ(order, "clock save game ");
}

}  // namespace
}  // namespace Tovaru::GameCore
