#pragma once
#include "engine/scene/object.h"
#include "foundation/base/callbacks.h"
#include "foundation/base/di.h"

namespace engine::ui {
class Group;
}

namespace Tovaru::GameCore {

namespace Features::Save {
class ISaveService;
}
namespace Features::Alerts {
class IAlertControllerFactory;
}

// The kinds of features. One that is not built counts as ready for those that depend on it.
enum class FeatureDependencyType : int32_t {
  None = -1,
  Localization = 1,
  Alerts = 3,
  Notifications = 4,
  BackPress = 5,
  Chronometer = 7,
  PELX = 8,
  PELXFiles = 9,
  CoreDefaults = 10,
  Sessions = 11,
  GDPR = 12,
  AppUpdate = 13,
  Rate = 14,
  AppTracking = 15,
  Ads = 16,
  Referrals = 17,
  GameServer = 18,
  Screens = 19,
  TQGames = 20,
  DropItemSystem = 21,
  Leagues = 22,
  Clans = 23,
  Vibration = 24,
  LocalNotifications = 25,
  RemoteNotifications = 26,
  SaveExchange = 27,
  Save = 28,
  Analytics = 29,
  SplitTesting = 30,
  Settings = 31,
  DebugMode = 32,
  Offers = 34,
  PVPArena = 35,
  Events = 36,
  LuckyWheel = 37,
  BattlePass = 38,
  Social = 39,
  Quests = 40,
  DailyLogin = 41,
  Rewards = 42,
  Roulette = 43,
};

enum class InitializeState : int32_t { NotInitialized, Initializing, Initialized };

class IAppRestartController {
 public:
  virtual ~IAppRestartController() = default;
  virtual void TryToRestartGame() = 0;
};

// The place of one layer of screens, and the group that fades and blocks it.
struct PanelRootData {
  engine::Ref<engine::Object> Root;
  engine::Ref<engine::ui::Group> CanvasGroup;
};

struct ScreensFeatureInitOptions {
  PanelRootData CoreRootData, ClansRootData, GameRootData;
};

// What every feature is given when it starts.
struct FeaturesInitOptions {
  ScreensFeatureInitOptions Screens;
  engine::Ref<engine::Object> AlertsRoot;
  engine::Ref<engine::Object> DropItemSystemsRoot;
  IAppRestartController* AppRestartController = nullptr;
  FailBlock OnError;
  std::vector<std::shared_ptr<Features::Save::ISaveService>> SaveServices;  // beside the save feature's own
  std::vector<std::shared_ptr<Features::Alerts::IAlertControllerFactory>> AlertControllerFactories;
};

class IFeatureStorage;

// A service of the framework with a start-up of its own. It is made with its configuration when the program
// starts, and must not ask for other features then; it starts when all those in its mask are ready.
//
//   class SessionsFeature final : public Feature {
//    public:
//     SessionsFeature() : Feature(FeatureDependencyType::Sessions, "Sessions Feature") {}
//    protected:
//     engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override {
//       sessionId = GuidUtils::Generate();
//       co_return {};  // a failure would be an AsyncResult(code, message)
//     }
//   };
class Feature : public engine::Referable {
 public:
  using IsOffered = void;
  Feature(FeatureDependencyType kind, std::string name) : kind(kind), name(std::move(name)) {}
  Feature(const Feature&) = delete;

  const std::string& Name() const { return name; }
  FeatureDependencyType Kind() const { return kind; }
  InitializeState InitState() const { return state; }
  bool IsInitialized() const { return state == InitializeState::Initialized; }
  virtual std::vector<FeatureDependencyType> DependencyMask() const { return {}; }
  const engine::Event<>& FeatureInitialized() const { return initialized; }

  // Asked again while it starts, it answers with the same result; after a failure it tries anew.
  engine::Task<AsyncResult> Initialize(FeaturesInitOptions options, IFeatureStorage& storage);

 protected:
  // An exception counts as a failure.
  virtual engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) = 0;

 private:
  engine::Task<AsyncResult> Run(FeaturesInitOptions options, IFeatureStorage& storage);

  FeatureDependencyType kind;
  std::string name;
  InitializeState state = InitializeState::NotInitialized;
  engine::Task<AsyncResult> running;
  engine::EventSource<> initialized;
};

// All features, in the one order that rules starting, saving and reading a save.
class IFeatureStorage {
 public:
  virtual ~IFeatureStorage() = default;
  virtual const std::vector<std::unique_ptr<Feature>>& AllFeatures() const = 0;

  // The first that is a T, by class or interface; none when there is no such feature.
  template <class T>
  T* GetFeature() const {
    for (const auto& feature : AllFeatures()) {
      if (T* found = dynamic_cast<T*>(feature.get())) return found;
    }
    return nullptr;
  }
};

}  // namespace Tovaru::GameCore
