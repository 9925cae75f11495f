#pragma once

namespace Tovaru::Game {

void DeclarePropertyTabs();

}  // namespace Tovaru::Game
