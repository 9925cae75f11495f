#pragma once

namespace Tovaru::Game {

void DeclareCardsPage();

}  // namespace Tovaru::Game
