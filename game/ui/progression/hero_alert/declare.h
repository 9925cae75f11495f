#pragma once

namespace Tovaru::Game {

void DeclareHeroAlert();

}  // namespace Tovaru::Game
