#include "game/meta/player/player_manager.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/time/time_module.h"

namespace Tovaru::Game {

AsyncResult PlayerManager::ValidatePlayer() const {
  const auto& time = engine::The<Chronometer::TimeModule>();
  if (time.IsValid() || time.IsOffline()) return {};
  DebugUtils::Log("PlayerManager",
                  engine::Format("if (!TimeModule.IsValid = {0} && !TimeModule.IsOffline) = {1}",
                                 time.IsValid(), time.IsOffline()));
  return {kLocalFailure, {}};
}

}  // namespace Tovaru::Game
