#pragma once

namespace Tovaru::Game {

// What blueprints can name.
void DeclareFxActions();
void DeclareFxRecords();

void DeclareFxSystems();

// What templates can name.
void DeclareFxControllers();
void DeclareFxContainers();
void DeclareFxAdjusters();

}  // namespace Tovaru::Game
