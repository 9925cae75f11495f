/*
 * Puts five systems into the shared table under their place names; the schedule, not the order of
 * these calls, decides when each runs.
 */
#include "game/battle/ecs/declare.h"

#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game {

void DeclareBattleEcs() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<TimerSystem>("TimerSystem");
  systems.Add<OfflineSystem>("OfflineSystem");
  systems.Add<BattleTimerSystem>("BattleTimerSystem");
  systems.Add<RelatedEntitiesSystem>("RelatedEntitiesSystem");
  systems.Add<DestroySystem>("DestroySystem");
}

}  // namespace Tovaru::Game
