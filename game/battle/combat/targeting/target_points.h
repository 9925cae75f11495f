#pragma once
#include "game/api/unit_view.h"
#include "game/battle/combat/targeting/targets.h"

// Where to aim at somebody.
namespace Tovaru::Game::Components {

enum class TargetPointType : int32_t { Root = 0, Hit = 1, Shot = 2, Head = 3 };
inline engine::NameTable<TargetPointType> EnumNames(TargetPointType) {
  return {{"Root", TargetPointType::Root},
          {"Hit", TargetPointType::Hit},
          {"Shot", TargetPointType::Shot},
          {"Head", TargetPointType::Head}};
}

namespace TargetPointExtensions {

// A point of its skeleton. What has none, a skill for example, is aimed at where its invoker is.
Vec2 GetTargetPosition(Entity target, TargetPointType type);

// Where it stands. Throws for what stands nowhere.
Vec3 GetDefaultPosition(Entity target);

// The unit's view; for what has none, that of who has made it. Throws when there is no unit behind it.
engine::Ref<IUnitController> GetUnitView(Entity target);

}  // namespace TargetPointExtensions
}  // namespace Tovaru::Game::Components
