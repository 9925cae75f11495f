#pragma once

namespace Tovaru::Game {

bool IsGoldMadnessPass(int32_t battlePassId);  // as the main configuration says
bool IsGoldMadnessRunning();                   // the first such pass that has started has time left
bool IsGoldMadnessOverFor(float seconds);      // such a pass ended at least so long ago

}  // namespace Tovaru::Game
