#pragma once
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/ecs/tasks.h"
#include "game/core/configs/battle_reward_config.h"

namespace Tovaru::Game::Components {

inline TriggerTaskResult SuccessIf(bool passes) {
  return passes ? TriggerTaskResult::Success : TriggerTaskResult::Skip;
}

const DogMopsData* FindDogMops();  // none when the battle rewards are configured without dogs

// Passes while enemies are sent into a battle, or while none are. Made in code, not by files.
class BattleStatusVerifyTriggerTask final : public TriggerTask {
 public:
  explicit BattleStatusVerifyTriggerTask(bool isBattle) : isBattle(isBattle) {}
  TriggerTaskResult Check(Entity invoker, Entity skill, World& world) override;

 private:
  bool isBattle;
  LazyInject<IBattleManager> battle;
};

}  // namespace Tovaru::Game::Components
