#pragma once

namespace Tovaru::Game {

void DeclareFrameworkRewardViews();

}  // namespace Tovaru::Game
