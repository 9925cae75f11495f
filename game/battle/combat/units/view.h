#pragma once
#include "game/api/keys.h"
#include "game/api/unit_view.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

class EventTask;
class UnitInfo;

// Links a unit to what stands for it in the scene. Without it a unit has no view yet, and nobody aims at it.
struct UnitController {
  static UnitController Of(IUnitController& view) {
    return {view.MoveController(), &view, view.ViewController()};
  }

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

// On a unit while the actions run that waited for an event of its animation.
struct AniEventInfo {
  Vec3 point;      // where it happened; a shot starts there
  int32_t id = 0;  // which of several that are numbered
  AnimationType track = AnimationType::None;
};
struct EventTaskListener {
  bool IsWaitEvent() const { return !eventsTasks.empty(); }  // then it looks for no other target
  std::vector<std::shared_ptr<EventTask>> eventsTasks;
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
struct VibrationOnReceiveDamageTag {};  // the device vibrates when it is hit
struct AddBloodEffectTag {};            // it bleeds when it is hit

}  // namespace Tovaru::Game::Components
