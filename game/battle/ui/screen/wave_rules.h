#pragma once
#include "game/battle/ui/field/reward_views.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

// What the panel of the waves shows, as plain answers.

constexpr int32_t kWaveMarkers = 7;

// The number of the first marker: the strip turns a page once the wave is beyond it, and ends at the last
// wave.
int32_t FirstWaveMarker(int32_t first, int32_t waveIndex, int32_t waveCount);

// How far a wave is while a step runs, of whose time the share `left` is left.
float WaveProgress(const WaveData& wave, int32_t step, float left);
bool HasBoss(const WaveData& wave);

struct WaveRewardRules {
  bool isFirstPass = false, isAtFront = false, isKeysStorageFull = false;
};
WaveRewardKind MarkOfWave(const WaveData& wave, WaveRewardRules rules);

}  // namespace Tovaru::Game
