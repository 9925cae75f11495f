/*
 * Finds a status by comparing the name with a small table, whatever its letter case; any name
 * outside the table, an empty one included, gives Undefined.
 */
#include "foundation/adapters/app_tracking.h"

#include "engine/core/text.h"

namespace Tovaru::GameCore::Adapters::AppTracking {

AppTrackingStatus AppTrackingStatusFromString(std::string_view name) {
  using enum AppTrackingStatus;
  constexpr std::pair<const char*, AppTrackingStatus> kNames[] = {
      {"Restricted", Restricted}, {"Denied", Denied}, {"Authorized", Authorized}};
  for (auto& [known, status] : kNames) {
    if (engine::EqualsIgnoringCase(name, known)) return status;
  }
  return Undefined;
}

}  // namespace Tovaru::GameCore::Adapters::AppTracking
