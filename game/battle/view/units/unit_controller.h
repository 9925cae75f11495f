#pragma once
#include "game/battle/view/units/unit_view_controller.h"
#include "game/battle/view/upgrades/range_view.h"

namespace Tovaru::Game::Controllers {

// At the top of every unit's template. It is taken from a pool, bound to one unit, and goes back.
class UnitController : public engine::Component, public IUnitController {
 public:
  void InjectActivation(Entity unit, std::shared_ptr<UnitTempState> setUp,
                        std::shared_ptr<const AnimTempState> look) override;
  void ChangeLook(std::shared_ptr<const AnimTempState> look);  // of its picture alone, while it is bound
  void Disable() override;

  IUnitMoveController* MoveController() const override { return moveController.Get(); }
  IUnitViewController* ViewController() const override { return unitViewController.Get(); }
  IReleaseAction* ReleaseAction() const override { return state ? state->releaseAction.get() : nullptr; }
  engine::Object* SceneObject() const override { return &GetObject(); }
  std::string Id() const override { return state ? state->id : ""; }

  void SetTarget(std::optional<Entity> target) override;
  Vec3 DamageInfoPosition() const override { return Position(); }
  Vec3 HitPosition() const override { return Position(); }
  Vec3 Position() const override { return GetObject().Position().Flat(); }
  void SetPosition(Vec3 position) override;
  float ScaleX() const override { return GetObject().Scale().x; }

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  engine::Ref<Animation::UnitViewController> unitViewController;  // beside it; may be none
  engine::Ref<IUnitMoveController> moveController;  // beside it; one that walks unless there is one
  Entity entity;
  std::shared_ptr<UnitTempState> state;  // while it is bound
};

// The view of the player's castle, with the circle of its range.
class CastleController final : public UnitController {
 public:
  void InjectActivation(Entity unit, std::shared_ptr<UnitTempState> setUp,
                        std::shared_ptr<const AnimTempState> look) override;
  void Disable() override;

  static void Fields(auto& self, auto& field) { field("rangeView", self.rangeView, {.optional = true}); }

 private:
  engine::Ref<RangeViewController> rangeView;
};

// Lets the picture beside it fade in each time that it comes onto the field.
class FadeShowUnitViewController final : public engine::Component {
 public:
  void OnActivated() override { StartRoutine(FadeIn()); }
  void OnDeactivated() override { fade.Kill(); }

  static void Fields(auto& self, auto& field) {
    field("time", self.time, {.min = 0});
    field("isScalable", self.isScalable);
  }

 private:
  engine::Routine FadeIn();

  float time = 0.5f;        // seconds
  bool isScalable = false;  // by the battle's time; else also while that is paused
  engine::Tween fade;
};

// Keeps the drawing beside it as transparent as the picture of the unit above it.
class FadeSpriteViewController final : public engine::Component {
 public:
  void OnCreated() override;
  void OnLateFrame() override;
  void OnDeactivated() override { SetAlpha(0); }

 private:
  void SetAlpha(float alpha) const;

  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<IUnitViewController> viewController;
};

}  // namespace Tovaru::Game::Controllers
