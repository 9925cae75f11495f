#pragma once
#include "game/api/keys.h"
#include "game/api/unit_view.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

class UnitInfo;

// Links a unit to what stands for it in the scene. Without it a unit has no view yet, and nobody aims at it.
struct UnitController {
  engine::Ref<IUnitMoveController> move;
  engine::Ref<IUnitController> view;
  engine::Ref<IUnitViewController> animation;
};
struct RenderedTag {};  // its view was asked for; only then it walks

struct UnitData {
  std::shared_ptr<const UnitInfo> unitInfo;  // the record that it was made from
};

struct SkeletonPointsData {
  engine::Ref<ISkeletonPoints> points;
};

struct AniEventInfo {
  Vec3 point;  // where the animation's event happened; a shot starts there
};
struct EventTaskListener {
  bool IsWaitEvent() const { return waiting > 0; }  // then it looks for no other target
  int32_t waiting = 0;
};

struct ClickTag {};     // the player has tapped it
struct SetColorTag {};  // its picture's colour is renewed; one frame

enum class HealthBarColorKind : int32_t { None = 0, Yellow = 1 };
engine::NameTable<HealthBarColorKind> EnumNames(HealthBarColorKind);
struct HealthBarColor {
  HealthBarColorKind color = HealthBarColorKind::None;
};

struct CreateSfx {  // plays a sound; one frame
  SfxKey preset;
};
struct VibrationOnReceiveDamageTag {};
struct AddBloodEffectTag {};

}  // namespace Tovaru::Game::Components
