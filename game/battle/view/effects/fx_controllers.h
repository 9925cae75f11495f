#pragma once
#include "engine/render/particles.h"
#include "foundation/base/di.h"
#include "game/battle/view/effects/fx_components.h"

namespace Tovaru::Game {

class BattleVfxController;

// A part of an effect's template that fits it to where and on whom it plays.
class ViewController : public engine::Component {
 public:
  virtual void InjectActivation(Entity effect) = 0;
  virtual void Disable() {}
  void OnDeactivated() final { Disable(); }
};

// What all effects have in common. Without lists of its own it takes all emitters and adjusters below it.
class BaseFxController : public engine::Component, public IProjectileFxController {
 public:
  const std::vector<engine::Ref<engine::ParticleEmitter>>& Particles() const final { return particleSystems; }
  void InjectPlay(Entity effect) final;
  void ReleaseAsset() final;
  void StartPlay();
  void StopPlay();  // nothing of it is left to be seen

  void OnCreated() override;
  void OnDeactivated() final;

  static void Fields(auto& self, auto& field) {
    field("particleSystems", self.particleSystems);
    field("viewControllers", self.viewControllers);
  }

 protected:
  virtual engine::Routine Play() = 0;  // one use; the effect is released after it
  Entity fxEntity;

 private:
  engine::Routine PlayAndRelease();
  static engine::Task<> ReleaseHidden(engine::Ref<BaseFxController> self, Entity effect);

  std::vector<engine::Ref<engine::ParticleEmitter>> particleSystems;
  std::vector<engine::Ref<ViewController>> viewControllers;
  std::vector<float> speeds;  // of the emitters, as the template has them
  bool isInUse = false;
  LazyInject<BattleVfxController> effects;
};

// Plays for the Duration of its entity, else for its own time, else for as long as its longest emitter.
class ProjectileFxController final : public BaseFxController {
 public:
  // As the look of a projectile it waits until that stands at its start.
  bool IsEnableAfterSetPosition() const { return isEnableAfterSetPosition; }
  const engine::Event<>& OnFinishPlay() const { return finished; }

  static void Fields(auto& self, auto& field) {
    BaseFxController::Fields(self, field);
    field("timePlay", self.timePlay);
    field("isEnableAfterSetPosition", self.isEnableAfterSetPosition);
  }

 private:
  engine::Routine Play() override;
  float PlayTime() const;

  float timePlay = -1;  // seconds
  bool isEnableAfterSetPosition = false;
  engine::EventSource<> finished;
};

}  // namespace Tovaru::Game
