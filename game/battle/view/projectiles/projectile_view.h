#pragma once
#include "engine/scene/object.h"
#include "game/battle/view/projectiles/projectile_flight.h"
#include "game/core/configs/fx_config.h"

namespace Tovaru::Game {

class BattleVfxController;

namespace Components {
struct ProjectileViewAsset {  // what a projectile looks like; without it, it flies unseen
  FXChoice look;
};
}  // namespace Components

// Carries its object along a flight.
class ProjectileMoveController final : public engine::Component, public ProjectileFlight {
 public:
  void Init(Vec3 start);  // a new flight: nothing is left of the last one
  void UpdatePosition() override;
  void SetPosition(Vec3 point) override;
  void SetPositionWithAge(Vec3 point, float progress) override;
};

// Beside that: holds the projectile's look, and turns it the way that it flies.
class ProjectileViewController final : public engine::Component, public IProjectileViewController {
 public:
  // Over when it has its look.
  engine::Task<> Init(Entity projectile, engine::Ref<BattleVfxController> controller);
  void ShowFromFirstStep() { StartRoutine(ShowLook()); }  // before that it cannot know which way to point
  void StartPlayFxAfterDelay() { StartRoutine(StartPlayFx()); }
  void Release();  // it and its look go back to their pools
  engine::Object* Look() const { return look.Get(); }

  void UpdateRootPosition() override;
  void UpdateRootRotation() override;
  void UpdateScale() override;
  void SetRotation(float degrees) override;
  void SetActiveRender(bool isShown) override;

  void OnCreated() override;
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) {
    field("rendererRoot", self.rendererRoot, {.optional = true});
    field("hitHeight", self.hitHeight);
  }

 private:
  engine::Routine ShowLook();
  engine::Routine StartPlayFx();
  std::optional<Vec3> Heading() const;  // none while it stands still

  engine::Ref<engine::Object> rendererRoot;
  float hitHeight = 0;  // shots are aimed at feet; their looks arrive this much higher

  engine::Ref<ProjectileMoveController> move;
  engine::Ref<BattleVfxController> effects;  // while it is in use
  Entity entity;
  FXChoice choice;
  engine::Ref<engine::Object> look;
  engine::CancelSource loading;
  bool isLoading = false;
};

void DeclareProjectileLooks();  // for blueprints
void DeclareProjectileViews();

}  // namespace Tovaru::Game
