#pragma once

namespace Tovaru::Game {

void DeclareCombatEffects();

// Its parts, each beside what it declares.
void DeclareEffectRecords();
void DeclareEffectSystems();
void DeclareTimeScale();
void DeclareIceBlock();
void DeclareEffectTasks();

}  // namespace Tovaru::Game
