#pragma once
#include "engine/scene/object.h"
#include "game/battle/flow/cameras/cameras_controller.h"

namespace Tovaru::Game {

// A part of the battle's screen that puts things over places of the field.
class FieldLayer : public engine::Component {
 protected:
  // In the world of the screen; its own middle when there is no camera.
  Vec2 PointOver(Vec3 position) const {
    return cameras ? cameras->WorldToScreenPoint(position, &GetObject()) : GetObject().Position().Flat();
  }
  void PlaceOver(engine::Object& object, Vec3 position) const { Place(object, PointOver(position)); }
  static void Place(engine::Object& object, Vec2 point) { object.SetPosition({point.x, point.y, 0}); }

 private:
  LazyInject<CamerasController> cameras;
};

}  // namespace Tovaru::Game
