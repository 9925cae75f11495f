#pragma once

namespace Tovaru::Game {

void DeclareShopCards();

}  // namespace Tovaru::Game
