/*
 * Writes a wave bar's record text and places its slider.
 */
#include "game/ui/kit/pages/wave_record.h"

namespace Tovaru::Game {

void BattleHubWaveItem::SetRecordText(const std::string& text) const {
  for (const auto& label : recordValue) {
    if (label) label->SetText(text);
  }
}

void BattleHubWaveContainer::InjectActivation(int32_t recordIndex, int32_t waveCount) {
  progress = waveCount > 0 ? float(recordIndex) / float(waveCount) : 0;
  // With `sliderValues` 0.8 the limits are 0.1 and 0.9: progress 0.5 gives 0.45, while 0.05 gives
  // 0.045 and is raised to 0.1.
  const float low = (1 - sliderValues) / 2, high = sliderValues + low;
  slider->SetShare(std::clamp(progress * high, low, high));
}

}  // namespace Tovaru::Game
