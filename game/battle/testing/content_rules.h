#pragma once
#include "game/battle/ecs/blueprint.h"

namespace Tovaru::Game {

// What is wrong with blueprint data although every single field in it is right, such as a shot without speed
// or a skill that waits for ever. One sentence for each fault.
std::vector<std::string> FindFaults(const Blueprints::BlueprintData& data);

}  // namespace Tovaru::Game
