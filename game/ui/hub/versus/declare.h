#pragma once

namespace Tovaru::Game {

void DeclareVersusViews();

}  // namespace Tovaru::Game
