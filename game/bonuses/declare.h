#pragma once

namespace Tovaru::Game {

void DeclareBonuses();  // global bonuses and laboratories: their files, tasks and systems

// Its pieces, where their types are private.
namespace Blueprints {
void DeclareBonusViews();
void DeclareLabViews();
}  // namespace Blueprints
namespace Systems {
void DeclareBonusSystems();
void DeclareLabSystems();
}  // namespace Systems

}  // namespace Tovaru::Game
