#pragma once

namespace Tovaru::Game {

void DeclareUnitViews();

}  // namespace Tovaru::Game
