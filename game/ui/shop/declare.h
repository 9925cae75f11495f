#pragma once

namespace Tovaru::Game {

void DeclareShop();

}  // namespace Tovaru::Game
