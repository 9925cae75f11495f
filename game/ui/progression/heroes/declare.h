#pragma once

namespace Tovaru::Game {

void DeclareHeroesPage();

}  // namespace Tovaru::Game
