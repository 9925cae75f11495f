#pragma once
#include "engine/camera/camera.h"
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/view/base_controller.h"
#include "game/core/configs/camera_config.h"

namespace Tovaru::Managers::Router {
class IRouter;
}

namespace Tovaru::Game {

enum class VirtualType : int32_t { Battle = 0, Hub = 1, Castle = 2, Mine = 3, Offer = 4 };
inline engine::NameTable<VirtualType> EnumNames(VirtualType) {
  return {{"Battle", VirtualType::Battle},
          {"Hub", VirtualType::Hub},
          {"Castle", VirtualType::Castle},
          {"Mine", VirtualType::Mine},
          {"Offer", VirtualType::Offer}};
}

// The way in which one kind of screen looks at the world.
struct VirtualCamera {
  VirtualType type = VirtualType::Battle;
  engine::Ref<engine::VirtualCamera> camera;
  float factor = 1;  // below 1 it is nearer

  static void Fields(auto& self, auto& field) {
    field("kind", self.type, {.required = true});
    field("camera", self.camera);
    field("factor", self.factor, {.min = 0.01});
  }
};

// Chooses the live camera, keeps it on the castle, and takes it back as the player's upgrades grow.
class CamerasController final : public BaseController, public ICamerasController {
 public:
  void OnCreated() override;
  void Init() override;

  engine::Camera* Main() const { return main.Get(); }
  const VirtualCamera* Current() const { return current; }
  engine::Object* Target() const { return target.Get(); }

  // `offset` is where the target appears, in shares of the screen from the left and from the top.
  void SetVirtualCamera(VirtualType type, Vec2 offset);
  void SetOffset(const VirtualCamera& camera, Vec2 offset) const;
  void SetTarget(engine::Ref<engine::Object> next);

  void UpdateScale() const;  // smoothly
  float GetScreenFactor() const;
  float GetScale(const VirtualCamera& camera) const;  // half the height that it shows

  bool IsVisible(Vec3 center, Vec3 halfSize) const override;
  // Where to put something of the interface to have it above a point of the world. Without a rectangle it is
  // for the current screen; (0, 0) where there is no canvas.
  Vec2 WorldToScreenPoint(Vec3 position, const engine::Object* rectangle = nullptr) const;

  static void Fields(auto& self, auto& field) {
    field("main", self.main);
    field("scaleRange", self.scaleRange, {.required = true});
    field("screenFactor", self.screenFactor, {.required = true});
    field("virtualCameras", self.virtualCameras, {.required = true});
  }

 private:
  float Widening(const IPropertiesInfo& ofBattle) const;

  engine::Ref<engine::Camera> main;
  Vec2 scaleRange;    // the least size, and the greatest on a screen of factor 1
  Vec2 screenFactor;  // its bounds
  std::vector<VirtualCamera> virtualCameras;
  const VirtualCamera* current = nullptr;
  engine::Ref<engine::Object> target;
  LazyInject<CameraConfig> config;
  LazyInject<IGameState> state;
  LazyInject<IBattleManager> battle;
  LazyInject<Managers::Router::IRouter> screens;
};

}  // namespace Tovaru::Game
