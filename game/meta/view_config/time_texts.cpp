#include "game/meta/view_config/time_texts.h"

#include "engine/core/format.h"
#include "foundation/base/dates.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Game {

std::string DurationText(int64_t seconds) {
  using Utils::DateUtils::SecondsInDay;
  constexpr std::pair<int64_t, const char*> kUnits[]{{SecondsInDay, "TQGC_DAY_SHORT"},
                                                     {3600, "HUB_WORKSHOP_LAB_HOURS"},
                                                     {60, "HUB_WORKSHOP_LAB_MINUTES"},
                                                     {1, "HUB_WORKSHOP_LAB_SECONDS"}};
  for (const auto& [length, key] : kUnits) {
    if (seconds < length) continue;
    const std::string rest = length == SecondsInDay ? DurationText(seconds % length) : "";
    return engine::Format("{0} {1}{2}{3}", seconds / length, GameCore::Localize(key), rest.empty() ? "" : " ",
                          rest);
  }
  return {};
}

}  // namespace Tovaru::Game
