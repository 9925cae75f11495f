#pragma once

namespace Tovaru::Game {

void DeclareLabTab();

}  // namespace Tovaru::Game
