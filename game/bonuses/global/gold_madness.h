#pragma once

namespace Tovaru::Game {

bool IsGoldMadnessPass(int32_t battlePassId);  // as the main configuration says
bool IsGoldMadnessRunning();                   // the first such pass that has started has time left

}  // namespace Tovaru::Game
