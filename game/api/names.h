#pragma once
#include "engine/core/geometry.h"
#include "engine/ecs/system.h"

namespace Tovaru::Game {

using engine::Color;
using engine::The;
using engine::Vec2;
using engine::Vec3;
using engine::ecs::Entity;
using engine::ecs::Exclude;
using engine::ecs::Filter;
using engine::ecs::System;
using engine::ecs::SystemGroup;
using engine::ecs::World;

// Components are plain records on entities, blueprints the data that they are made from, systems the rules
// that run over them. Each speaks of the others all the time, so they see each other's names.
namespace Blueprints {}
namespace Components {
using namespace Blueprints;
}
namespace Blueprints {
using namespace Components;
}
namespace Systems {
using namespace Blueprints;
using namespace Components;
}  // namespace Systems

}  // namespace Tovaru::Game
