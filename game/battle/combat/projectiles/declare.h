#pragma once

namespace Tovaru::Game {

void DeclareProjectiles();

// Its parts, each beside what it declares.
void DeclareProjectileRecords();
void DeclareProjectileFlow();
void DeclareProjectileCreation();
void DeclareCirclingProjectiles();
void DeclareBeams();

}  // namespace Tovaru::Game
