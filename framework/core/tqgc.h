#pragma once
#include "framework/core/feature_storage.h"

namespace Tovaru::GameCore {

// Something that has to be loaded before the features start, such as the pictures of the framework's screens.
class IStartCache {
 public:
  virtual ~IStartCache() = default;
  // The text of a failure, or "". Asked again after one it tries anew; once ready it answers at once.
  virtual engine::Task<std::string> Initialize() = 0;
};

// The feature that tells the player of a failed start, even when it has not started itself.
class IStartErrors {
 public:
  virtual ~IStartErrors() = default;
  virtual void ShowStartError(const FeaturesInitOptions& options, Block<> tryAgain,
                              const AsyncResult& failure) = 0;
};

// The framework, as the whole program reaches it:
//
//   if (auto* vibration = FindThe<VibrationFeature>()) vibration->MediumVibrate();
//
// There is one per context. Before it is built, these answer none, with a warning.
class TQGC {
 public:
  // Builds all features; the constructors of features find no TQGC yet.
  static void InternalInit(const GCConfig& config);
  // For tests.
  static void InternalInit(std::vector<std::unique_ptr<Feature>> features, ApplicationSettings settings = {});
  static bool IsInternalInitiated();

  static FeatureStorage* Features();
  static const ApplicationSettings* AppSettings();

  // Waits for the caches, then starts the features. A failure shows an alert that offers to try again, and
  // tells options.OnError; the callback comes once, when all is ready.
  static void Initialize(FeaturesInitOptions options, std::vector<engine::Ref<IStartCache>> caches,
                         Block<> onInitComplete);

  // Shows the quit scene alone, and ends the program a frame later.
  static void Quit();
  static void SetQuitScene(std::string address);

 private:
  struct Start;
  struct Instance;
  static Instance* Find();
  static engine::Task<> Run(std::shared_ptr<Start> start);
  static engine::Task<> RunQuit(std::string scene);
};

}  // namespace Tovaru::GameCore
