/*
 * Passes vibration requests on to the device's vibrator, provided that the player's switch is on
 * and the device has one; otherwise a request is dropped without an error.
 */
#include "framework/device/vibration_feature.h"

#include "engine/platform/vibrator.h"

using engine::The;
using engine::Vibrator;

namespace Tovaru::GameCore::Features::Vibration {

bool VibrationFeature::IsWanted() const { return Enable && The<Vibrator>().IsThere(); }

void VibrationFeature::Vibrate(int64_t milliseconds) {
  if (IsWanted()) The<Vibrator>().Vibrate(milliseconds);
}
void VibrationFeature::Vibrate(std::vector<int64_t> pattern, int32_t repeat) {
  if (IsWanted()) The<Vibrator>().Vibrate(std::move(pattern), repeat);
}
void VibrationFeature::Cancel() {
  if (IsWanted()) The<Vibrator>().Cancel();
}

}  // namespace Tovaru::GameCore::Features::Vibration
