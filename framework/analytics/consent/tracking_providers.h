#pragma once
#include "foundation/adapters/app_tracking.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::AppTracking {

using Adapters::AppTracking::AppTrackingStatus;

// What the platform knows and asks about tracking.
class AppTrackingProvider {
 public:
  template <class T>
  using Answer = engine::Task<AsyncResultOf<T>>;
  static constexpr const char* DefaultAdvertisingId = "00000000-0000-0000-0000-000000000000";

  virtual ~AppTrackingProvider() = default;
  virtual Answer<AppTrackingStatus> GetAppTrackingStatusAsync() = 0;
  virtual Answer<bool> GetAdvertisingIdAvailability();  // an id that is neither empty nor all zeroes
  virtual Answer<std::string> GetAdvertisingIdAsync() = 0;
  virtual Answer<AppTrackingStatus> RequestAppTrackingAuthorizationAsync() = 0;
  virtual void RequestAppTrackingSystemSettings() = 0;
};

enum class ProviderKind : int32_t {
  Always,   // a platform that does not ask
  Editor,   // undecided until it is asked, and then it allows
  Consent,  // engine::Consent answers
};
std::unique_ptr<AppTrackingProvider> CreateAppTrackingProvider(ProviderKind kind);

// Somebody who follows the player only while he may.
class IAppTracker {
 public:
  virtual ~IAppTracker() = default;
  virtual void SetTrackingStatus(bool enabled) = 0;
};
std::vector<std::unique_ptr<IAppTracker>> CreateAppTrackers();

}  // namespace Tovaru::GameCore::Features::AppTracking
