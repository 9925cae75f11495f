#pragma once

namespace Tovaru::Game {

void DeclareViewConfig();

}  // namespace Tovaru::Game
