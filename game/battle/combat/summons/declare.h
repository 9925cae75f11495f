#pragma once

namespace Tovaru::Game {

void DeclareSummons();

// Its parts, each beside what it declares.
void DeclareRadiusSummons();
void DeclareSummonTasks();

}  // namespace Tovaru::Game
