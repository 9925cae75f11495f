#pragma once

namespace Tovaru::Game {

void DeclareUpgrades();

}  // namespace Tovaru::Game
