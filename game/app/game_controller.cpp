#include "game/app/game_controller.h"

#include "game/battle/ecs/timer.h"

namespace Tovaru::Game {

GameController::GameController(GameCore::Features::Save::ISaveProvider& saves, const IBattlePasses* passes)
    : state(saves, passes), manager(state, saves) {
  manager.InitBaseManagers();
  state.Init();
  systems.emplace();
  // Timers in the world catch up on the time away. Like all that belongs to battles, this goes with the first
  // of them.
  Components::CreateEntity(systems->GetWorld(), Components::EntityType::Battle)
      .Replace(Components::OfflineTick{float(state.Time().OfflineTime())});
}

void GameController::Tick(float scaledSeconds) {
  manager.Time().Tick(scaledSeconds);
  systems->Tick();
}

}  // namespace Tovaru::Game
