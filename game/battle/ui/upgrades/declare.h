#pragma once

namespace Tovaru::Game {

void DeclareBattleUpgrades();

}  // namespace Tovaru::Game
