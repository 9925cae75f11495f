#pragma once
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/warm_up.h"

// How the flow of a battle and its systems speak to each other. Each stands on a battle entity of its own.
namespace Tovaru::Game::Components {

struct SpawnEnemyHubTag {};   // enemies trickle in
struct StopEnemySpawnTag {};  // holds the waves back

// The first wave that is not beaten yet; their number once all are.
struct CurrentInCompleteWave {
  int32_t lastWave = 0;
};

// Is seen by one run of the battle's systems.
struct WaveCompletedEvent {
  int32_t waveIndex = 0;
};

// On an enemy: the step that sent it.
struct UnitWaveInfo {
  int32_t waveIndex = -1;
  int32_t stepIndex = -1;
};

}  // namespace Tovaru::Game::Components
