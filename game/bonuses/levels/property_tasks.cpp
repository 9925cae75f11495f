/*
 * Writes a reward's percent into a map of percents if it beats the one held there, and tells the
 * caller whether that changed anything or has to be tried again.
 */
#include "game/bonuses/levels/property_tasks.h"

#include "foundation/base/logger.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game::Blueprints {

PropertyPercentReward::Result PropertyPercentReward::RaiseIn(PropertyPercents& percents,
                                                             std::string_view logTag) {
  const auto held = percents.find(key);
  // With 10 held, 5 and 10 change nothing and 15 goes on.
  if (isUseless || (held != percents.end() && held->second >= UpgradePercent())) return Result::Unchanged;
  if (!meta) return Result::NotReady;

  const UnitPropertyView* view = meta->PropertiesConfig().FindProperty(key);
  if (!view) DebugUtils::Error(logTag, "key upgrade - not found");
  // Remembered, so that a property that is not found is looked up and reported once.
  isUseless = !view || view->upgrades.empty() || !meta->PropertiesInfo()->HasProperty(key);
  if (isUseless) return Result::Unchanged;
  percents[key] = UpgradePercent();
  return Result::Raised;
}

}  // namespace Tovaru::Game::Blueprints
