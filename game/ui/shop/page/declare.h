#pragma once

namespace Tovaru::Game {

void DeclareShopPages();

}  // namespace Tovaru::Game
