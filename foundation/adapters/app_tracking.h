/*
 * Derives from a tracking status what the program may do next: Undefined calls for asking the
 * player, any other status lets ads load, and only Authorized opens the advertising id.
 */
#pragma once
#include "engine/core/task.h"

namespace Tovaru::GameCore::Adapters::AppTracking {

// Whether advertisers may follow this player.
enum class AppTrackingStatus : int32_t { Undefined, Restricted, Denied, Authorized };

inline bool CanRequestAdvertisingId(AppTrackingStatus status) {
  return status == AppTrackingStatus::Authorized;
}
inline bool ShouldRequestAuthorization(AppTrackingStatus status) {
  return status == AppTrackingStatus::Undefined;
}
// Denied and Restricted pass too: ads wait for an answer, not for consent.
inline bool CanLoadAds(AppTrackingStatus status) { return status != AppTrackingStatus::Undefined; }

AppTrackingStatus AppTrackingStatusFromString(std::string_view name);  // letter case does not matter

class IAppTrackingStatusProvider {
 public:
  virtual ~IAppTrackingStatusProvider() = default;
  virtual bool AuthorizationRequestedEarlier() const = 0;
  virtual engine::Task<AppTrackingStatus> GetStatusAsync() = 0;
};

}  // namespace Tovaru::GameCore::Adapters::AppTracking
