#pragma once

namespace Tovaru::Game {

void DeclareQuests();

}  // namespace Tovaru::Game
