/*
 * Keeps the features and settings in one object of the engine's context, and runs the start and
 * the end of the program. The static calls look that object up anew each time. Initialize turns
 * away a start that is not due and hands the others to the coroutine Run, which loads the caches,
 * then the remote files, then the features. A failure can lead back to Initialize through the
 * second attempt that the alert offers.
 */
#include "framework/core/tqgc.h"

#include "engine/core/format.h"
#include "engine/core/wait.h"
#include "engine/scene/templates.h"
#include "foundation/base/logger.h"
#include "framework/core/remote_files.h"

using engine::Task;

namespace Tovaru::GameCore {

struct TQGC::Instance final : engine::ServiceKeeper {
  Instance(std::vector<std::unique_ptr<Feature>> features, GameCore::ApplicationSettings settings)
      : features(std::move(features)), settings(std::move(settings)) {}
  // Lets a feature be found by its type, like other services. If two match, the one that
  // AllFeatures gives first wins.
  void* Find(const engine::Wanted& service) const override {
    for (const auto& feature : features.AllFeatures()) {
      if (void* found = service.in(*feature)) return found;
    }
    return nullptr;
  }

  FeatureStorage features;
  GameCore::ApplicationSettings settings;
  std::string quitScene;
  // True while Run works towards its result. The state of the features alone would not stop a
  // second start while the caches still load.
  bool isStarting = false;
};

// One wish to start, with all its attempts.
struct TQGC::Start {
  FeaturesInitOptions options;
  std::vector<engine::Ref<IStartCache>> caches;
  Block<> onComplete;
};

void TQGC::InternalInit(const GCConfig& config) {
  // Asked here as well as in the other overload, or a second call would build all features only to
  // drop them.
  if (IsInternalInitiated()) return;
  InternalInit(The<FeatureCatalogue>().Build(config, The<AppEvents>()), config.ApplicationSettings);
}

void TQGC::InternalInit(std::vector<std::unique_ptr<Feature>> features,
                        GameCore::ApplicationSettings settings) {
  if (IsInternalInitiated()) return;
  engine::Context::Current().Put(std::make_unique<Instance>(std::move(features), std::move(settings)));
}

// Goes past Find(), which would log a warning at each check made before the build.
bool TQGC::IsInternalInitiated() { return FindThe<Instance>() != nullptr; }

TQGC::Instance* TQGC::Find() {
  auto* instance = FindThe<Instance>();
  if (!instance) Logger::Warning("TQGC", "Add 'GCBehaviour' component to your root Scene.");
  return instance;
}

FeatureStorage* TQGC::Features() {
  Instance* instance = Find();
  return instance ? &instance->features : nullptr;
}

const GameCore::ApplicationSettings* TQGC::AppSettings() {
  Instance* instance = Find();
  return instance ? &instance->settings : nullptr;
}

// ---- Starting ----

void TQGC::Initialize(FeaturesInitOptions options, std::vector<engine::Ref<IStartCache>> caches,
                      Block<> onInitComplete) {
  Instance* instance = Find();
  // A call that is turned away reports to neither onInitComplete nor OnError.
  if (!instance || instance->isStarting || instance->features.InitState() != InitializeState::NotInitialized)
    return;
  Run(std::make_shared<Start>(std::move(options), std::move(caches), std::move(onInitComplete))).Forget();
}

Task<> TQGC::Run(std::shared_ptr<Start> start) {
  Instance* instance = Find();
  instance->isStarting = true;

  std::vector<Task<std::string>> loading;
  for (auto& cache : start->caches) {
    if (cache) loading.push_back(cache->Initialize());
  }
  std::string problems;
  for (auto& cache : loading) {
    const std::string problem = co_await cache;
    if (!problem.empty()) problems += problem + "\n";
  }
  // Stands only if a cache failed; otherwise the result of the features replaces it.
  AsyncResult result(kLocalFailure, problems);
  if (problems.empty()) {
    if (const auto* files = instance->features.GetFeature<IRemoteFiles>()) co_await files->FetchNewest();
    result = co_await instance->features.Initialize(start->options);
  }
  // Cleared before the callbacks, since tryAgain goes through Initialize, which returns at once
  // while this is set.
  instance->isStarting = false;
  if (result.Success()) {
    DelegateUtils::SafeInvoke(start->onComplete);
    co_return;
  }

  Logger::Exception(engine::Format("ErrorAlert. TQGC. Error in IntializyAsync. code:{0} message:{1}",
                                   result.ErrorCodeOrDefault(), result.ErrorMessage.value_or("")));
  if (auto* errors = instance->features.GetFeature<IStartErrors>()) {
    // Passes copies on, so that the alert can call it more than once and OnError is still there
    // below.
    auto tryAgain = [start] { Initialize(start->options, start->caches, start->onComplete); };
    errors->ShowStartError(start->options, tryAgain, result);
  }
  DelegateUtils::SafeInvoke(start->options.OnError, result);
}

// ---- Ending ----

void TQGC::SetQuitScene(std::string address) {
  if (Instance* instance = Find()) instance->quitScene = std::move(address);
}

void TQGC::Quit() {
  Instance* instance = Find();
  // Without an instance the program still quits, just without a scene.
  RunQuit(instance ? instance->quitScene : "").Forget();
}

// The scene only covers the others. They end with the context, which first drops the work that waits for
// them.
Task<> TQGC::RunQuit(std::string scene) {
  if (!scene.empty()) engine::Instantiate(scene);
  co_await engine::NextFrame();
  The<engine::Loop>().Quit();
}

}  // namespace Tovaru::GameCore
