#pragma once

namespace Tovaru::Game {

void DeclareShopBlocks();

}  // namespace Tovaru::Game
