#pragma once
#include "engine/core/event.h"
#include "engine/scene/object.h"
#include "foundation/adapters/analytics_service.h"
#include "foundation/adapters/app_tracking.h"
#include "foundation/base/callbacks.h"

// What the start of the application asks of single features. The step of one that is missing is passed over.

namespace Tovaru::GameCore {

class ISaving {
 public:
  virtual ~ISaving() = default;
  virtual void Tick(float scaledSeconds) = 0;  // every frame
  virtual void PostInit() = 0;                 // from now on it saves by itself
  virtual void SaveOnExit() = 0;               // the player leaves, for a while or for good
  virtual void SaveNow() = 0;                  // everywhere, as far as its timers allow
  virtual bool SaveBeforeLeaving() = 0;        // at once; false when leaving now would lose progress
  virtual bool IsFirstLaunch() const = 0;
  virtual bool FirstTouched() const = 0;  // whether the player's very first touch has been reported
  virtual void SetFirstTouched(bool on) = 0;
};

class IOfflineLimit {
 public:
  virtual ~IOfflineLimit() = default;
  // Done when the player may go on: at once, or when the true time is known after too long without it.
  virtual engine::Task<> CheckOffline() = 0;
};

class IGameConnection {
 public:
  virtual ~IGameConnection() = default;
  // Once, just before the game begins. Either may be none.
  virtual void ConnectWithGame(Adapters::IGameAdapter* game, Adapters::IAnalyticsAdapter* analytics) = 0;
  // For features that need the game: listen during your own start; whoever comes later is never called.
  virtual const engine::Event<>& OnGameConnectedToCore() const = 0;
  virtual Adapters::IGameAdapter* GameAdapter() const = 0;  // none before
  virtual Adapters::IAnalyticsAdapter* AnalyticsAdapter() const = 0;
};
inline Adapters::IGameAdapter* ConnectedGame() {  // or none
  const auto* connection = engine::FindThe<IGameConnection>();
  return connection ? connection->GameAdapter() : nullptr;
}

// Downloads what is not part of the game.
class IBundler {
 public:
  virtual ~IBundler() = default;
  virtual engine::Task<bool> CacheBundles() = 0;  // false after an error; asked again it goes on from there
};

class IStartAnalytics {
 public:
  virtual ~IStartAnalytics() = default;
  virtual void SetUserProfileId(const std::string& playerId) = 0;
  virtual void ReportHardware() = 0;
  virtual void ReportPostInstall() = 0;
  virtual void ReportFirstTouch(const std::string& playerId) = 0;
  virtual void ReportSelectedSave(bool cloudSaveIsSelect) = 0;
};

class IConsentCheck {
 public:
  virtual ~IConsentCheck() = default;
  // Done when the player has answered what must be asked.
  virtual engine::Task<> CheckForGDPR(std::string playerId) = 0;
};

class ITrackingConsent : public Adapters::AppTracking::IAppTrackingStatusProvider {
 public:
  virtual std::string PatchName() const = 0;  // the key under which split tests change its parameters
  virtual bool ApplyConfigurationPatch(const engine::Json& patch) = 0;
  virtual engine::Task<> TryToStartInitRequest() = 0;
};

class ISplitTesting {
 public:
  virtual ~ISplitTesting() = default;
  virtual bool HasExperiments() const = 0;
  virtual std::optional<std::string> GetValue(const std::string& key) const = 0;
};

// Tools for the makers of the game, in the running game.
class IDebugMode {
 public:
  virtual ~IDebugMode() = default;
  virtual void ActivateDebugMode() = 0;
  virtual void DeactivateDebugMode() = 0;
};

class IAdsPreload {
 public:
  virtual ~IAdsPreload() = default;
  virtual bool IsRewardedAdsAvailable() const = 0;
  virtual engine::Task<bool> TryToLoadRewardedAdsAsync() = 0;
};

// The screens of the framework, as far as others open them.
class IScreens {
 public:
  virtual ~IScreens() = default;
  virtual void OpenClans() = 0;
  [[nodiscard]] virtual engine::Subscription HideClans() = 0;  // until that token ends
  virtual void CloseClans() = 0;
  virtual engine::Task<bool> OpenRegistration() = 0;  // says whether the player has registered
  virtual engine::Task<> OpenLanguages() = 0;         // until they are closed
};

}  // namespace Tovaru::GameCore
