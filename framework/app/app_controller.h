#pragma once
#include "engine/scene/component.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/app/root_scene.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore {

// What the game adds to the start.
struct AppInitializationOptions {
  std::vector<std::shared_ptr<Features::Alerts::IAlertControllerFactory>> AlertControllerFactories;
  std::vector<std::shared_ptr<Features::Save::ISaveService>> SaveServices;
  bool SkipAppPlatformInitialization = false;
};

// Brings the application up: the platform, the features, downloads, the game itself, the player's language
// and consents, the save; then the game begins. Afterwards it saves when the player leaves.
//
// The game derives its own controller, puts it into the root scene and says how it starts:
//
//   Task<AsyncResultOf<IGameAdapter*>> InitGame() override { ... co_return adapter.get(); }
//   Task<> LaunchGame() override { ... }
//
// Either may fail: the player is told, and can try again.
class AppController : public engine::Component, public IAppRestartController {
 public:
  void StartInitialize(AppInitializationOptions options = {});  // once; by itself unless `initOnStart` is off
  bool IsInitialized() const { return isInitialized; }
  // Just before the game begins.
  const engine::Event<>& OnInitializeComplete() const { return initializeComplete; }
  void TryToRestartGame() override;

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;  // a derived one calls this first

  static void Fields(auto& self, auto& field) {
    field("frameRate", self.frameRate, {.min = 30, .max = 120});
    field("useRefreshRateAsTargetFrameRate", self.useRefreshRate);
    field("initOnStart", self.initOnStart);
    field("hub", self.hub);
    field("coreCanvas", self.coreCanvas);
    field("bundler", self.bundler, {.optional = true});
  }

 protected:
  using IGameAdapter = Adapters::IGameAdapter;

  // The adapter lives as long as the controller.
  virtual engine::Task<AsyncResultOf<IGameAdapter*>> InitGame() = 0;
  virtual engine::Task<> LaunchGame() = 0;
  virtual void OnErrorInitializeCore(int64_t /*code*/, const ErrorMessage&) {
  }  // the player sees an alert already
  virtual void AppPaused() {}
  virtual void AppResumed() {}

 private:
  engine::Routine Start(AppInitializationOptions options);
  engine::Routine StartCore(AppInitializationOptions options);
  engine::Routine CacheBundles();
  engine::Routine StartGame();
  engine::Routine PrepareLaunch();
  engine::Routine ChooseLanguage();
  engine::Routine AskForTracking();
  engine::Routine BeginGame();
  void ListenToApplication();
  void ReportStart();
  void ReportFirstTouch();
  std::string PlayerId() const { return gameAdapter ? gameAdapter->PlayerId() : ""; }
  void SaveOnExit();

  int32_t frameRate = 60;
  bool useRefreshRate = false;
  bool initOnStart = true;
  engine::Ref<GCBehaviour> hub;
  engine::Ref<CoreCanvasController> coreCanvas;
  engine::Ref<IBundler> bundler;

  engine::Subscription otherLanguage;
  bool isStartInitialized = false;
  bool isInitialized = false;
  engine::EventSource<> initializeComplete;
  ISaving* saving = nullptr;  // none before the features are there, nor after a failed start
  IStartAnalytics* analytics = nullptr;
  IGameAdapter* gameAdapter = nullptr;
  bool wasTouched = false;  // since the last frame
};

}  // namespace Tovaru::GameCore
