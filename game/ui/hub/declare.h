#pragma once

namespace Tovaru::Game {

void DeclareHub();

}  // namespace Tovaru::Game
