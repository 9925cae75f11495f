#pragma once
#include "game/battle/ecs/tasks.h"
#include "game/core/configs/battle_reward_config.h"

namespace Tovaru::Game::Components {

inline TriggerTaskResult SuccessIf(bool passes) {
  return passes ? TriggerTaskResult::Success : TriggerTaskResult::Skip;
}

const DogMopsData* FindDogMops();  // none when the battle rewards are configured without dogs

}  // namespace Tovaru::Game::Components
