#pragma once
#include "game/battle/combat/targets.h"

// Where to aim at somebody.
namespace Tovaru::Game::Components::TargetPointExtensions {

// A point of its skeleton. What has none, a skill for example, is aimed at where its invoker is.
Vec2 GetTargetPosition(Entity target, TargetPointType type);

// Where it stands. Throws for what stands nowhere.
Vec3 GetDefaultPosition(Entity target);

}  // namespace Tovaru::Game::Components::TargetPointExtensions
