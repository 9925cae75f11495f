#pragma once

namespace Tovaru::Game {

// Projectiles that fly and hit, but have no picture.
void DeclareUnseenProjectiles();

}  // namespace Tovaru::Game
