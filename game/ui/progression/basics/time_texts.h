#pragma once
#include "engine/core/text.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Game {

inline constexpr int64_t kSecondsOfDay = 24 * 60 * 60;

// How a countdown begins: "2 D ", or nothing on its last day.
inline std::string WholeDaysText(int64_t seconds) {
  if (seconds < kSecondsOfDay) return {};
  return engine::Format("{0} {1} ", seconds / kSecondsOfDay,
                        engine::ToUpper(GameCore::Localize("TQGC_DAY_SHORT")));
}

}  // namespace Tovaru::Game
