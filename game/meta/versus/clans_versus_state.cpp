/*
 * Binds saved points to the configured ones by position, numbering them from 1; they keep
 * pointers, so the configuration must outlive them.
 */
#include "game/meta/versus/clans_versus_state.h"

namespace Tovaru::Game {

void VersusPointInfo::Place(int32_t number, const VersusPointData& configured) {
  id = number;
  point = &configured;
  SetData(configured.location);
  SetRewardState(true);
}

void ClansVersusState::AfterRead() {
  points.Fit(config.points.size());
  for (size_t i = 0; i < config.points.size(); ++i) Points()[i].Place(int32_t(i) + 1, config.points[i]);
}

}  // namespace Tovaru::Game
