#pragma once
#include "game/battle/combat/skills/cooldown.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game::Components {

using SpawnCurve = float (*)(float);

// The step that is sending its enemies. The CooldownTrigger beside it counts the step's time.
struct FlowSpawnCycle {
  struct Slot {
    CooldownTrigger delay;  // goes on from step to step
    int32_t spawned = 0;
  };
  std::array<Slot, StepData::kSlots> slots;
  SpawnCurve curve = nullptr;
  int32_t wave = 0, step = 0;
};

}  // namespace Tovaru::Game::Components
