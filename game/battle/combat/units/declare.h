#pragma once

namespace Tovaru::Game {

void DeclareUnits();

// Its parts, each beside what it declares.
void DeclareIdentity();
void DeclareBlueprintsConfig();
void DeclareEntityBlueprints();
void DeclareUnitReward();
void DeclareLooks();

}  // namespace Tovaru::Game
