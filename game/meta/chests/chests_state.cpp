/*
 * Stamps each added chest with the total game time at which it may be opened, and lets it be
 * removed from then on.
 */
#include "game/meta/chests/chests_state.h"

#include "foundation/base/logger.h"
#include "framework/time/time_module.h"

namespace Tovaru::Game {

bool ChestInfo::IsReady() const { return engine::The<Chronometer::TimeModule>().TotalTime() >= timeOpen; }

bool ChestsState::AddChest(const std::string& id) {
  const ChestData* chest = config.GetChest(id);
  if (!chest) {
    DebugUtils::Warning("ChestsState", "There is no chest '" + id + "'");
    return false;
  }
  chests.push_back({id, engine::The<Chronometer::TimeModule>().TotalTime() + chest->timeOpen});
  return true;
}

bool ChestsState::RemoveChest(const std::string& id) {
  // Equal ids may stand in the list several times, so the search passes over those still waiting;
  // erasing keeps the others in order.
  const auto at =
      std::find_if(chests.begin(), chests.end(), [&](auto& each) { return each.id == id && each.IsReady(); });
  if (at == chests.end()) return false;
  chests.erase(at);
  return true;
}

}  // namespace Tovaru::Game
