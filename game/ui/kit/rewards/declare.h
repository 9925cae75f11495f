#pragma once

namespace Tovaru::Game {

void DeclareRewardViews();

}  // namespace Tovaru::Game
