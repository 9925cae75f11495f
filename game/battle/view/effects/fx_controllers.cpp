/*
 * Carries one use of an effect object from InjectPlay to ReleaseAsset. InjectPlay restores the
 * template's speeds, lets the adjusters fit the object, starts the emitters and runs the
 * subclass's Play as a routine. When Play ends, ReleaseAsset marks the entity, clears what is seen
 * and hands the object back. Release can also come from outside or follow a deactivation, so
 * isInUse lets it through once for each use. Subclasses decide how long a use lasts and how it is
 * laid out.
 */
#include "game/battle/view/effects/fx_controllers.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/projectiles/ballistics.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/declare.h"

namespace Tovaru::Game {

using engine::ParticleEmitter;
using engine::Ref;

void BaseFxController::OnCreated() {
  if (particleSystems.empty()) {
    for (auto* emitter : GetObject().AllBelow<ParticleEmitter>(true)) particleSystems.emplace_back(emitter);
  }
  if (viewControllers.empty()) {
    for (auto* adjuster : GetObject().AllBelow<ViewController>(true)) viewControllers.emplace_back(adjuster);
  }
  // Empty references go before the speeds are read, because InjectPlay pairs speeds and emitters
  // by index. The list must not change after this.
  if (std::erase(particleSystems, nullptr) > 0)
    DebugUtils::Error("ProjectileFxController", GetObject().Name() + " particleSystem is null");
  std::erase(viewControllers, nullptr);
  for (const auto& emitter : particleSystems) speeds.push_back(emitter->Speed());
}

void BaseFxController::InjectPlay(Entity effect) {
  // Both are set before the routine starts, since a Play that ends without waiting leads straight
  // to ReleaseAsset, which does nothing while isInUse is false.
  fxEntity = effect;
  isInUse = true;
  // ChangeFxSpeed multiplies the emitters' own speeds. Without this reset, a use sped up by 1.5
  // would leave the next one too fast.
  for (size_t i = 0; i < speeds.size(); ++i) particleSystems[i]->SetSpeed(speeds[i]);
  for (const auto& adjuster : viewControllers) adjuster->InjectActivation(effect);
  StartPlay();
  StartRoutine(PlayAndRelease());
}

engine::Routine BaseFxController::PlayAndRelease() {
  co_await Play();
  ReleaseAsset();
}

void BaseFxController::ReleaseAsset() {
  // Clearing the flag first also covers the hand-over at the end: if that deactivates the object,
  // OnDeactivated finds it no longer in use and starts no second release.
  if (!std::exchange(isInUse, false)) return;
  // The entity lasts a little longer, and must not reach the next use of this object.
  if (fxEntity.IsAlive()) fxEntity.Add<Components::Destroy>().Remove<Components::FxView>();
  StopPlay();
  for (const auto& adjuster : viewControllers) adjuster->Disable();
  if (effects) effects->ReleaseInstance(&GetObject());
}

// Hidden along with the unit that it was on. It cannot leave its parent in the middle of that.
void BaseFxController::OnDeactivated() {
  if (!isInUse) return;
  if (fxEntity.IsAlive()) fxEntity.Add<Components::Destroy>();
  ReleaseHidden(this, fxEntity).Forget();
}

engine::Task<> BaseFxController::ReleaseHidden(Ref<BaseFxController> self, Entity effect) {
  co_await engine::NextFrame();
  // Within that frame the object may have been destroyed, or released and given to another effect.
  // Comparing entities keeps this late call from ending someone else's use.
  if (self && self->fxEntity == effect) self->ReleaseAsset();
}

void BaseFxController::StartPlay() {
  for (const auto& emitter : particleSystems) emitter->Play();
}

void BaseFxController::StopPlay() {
  for (const auto& emitter : particleSystems) {
    emitter->Stop();
    emitter->Clear();
  }
}

engine::Routine ProjectileFxController::Play() {
  const auto& all = Particles();
  // One emitter on real time is enough to put the whole wait on real time, so slowed game time
  // does not stretch it.
  const bool isRealTime =
      std::any_of(all.begin(), all.end(), [](const auto& each) { return each->UsesRealTime(); });
  const float seconds = PlayTime();
  co_await (isRealTime ? engine::DelayUnscaled(seconds) : engine::Delay(seconds));
  finished.Raise();
}

float ProjectileFxController::PlayTime() const {
  // A Duration wins even if it is 0, and a timePlay of 0 or less counts as not set. With neither,
  // emitters of 0.5 and 1.2 seconds give 1.2, and no emitters give 0.
  if (const auto* duration = fxEntity.TryGet<Components::Duration>()) return duration->value;
  if (timePlay > 0) return timePlay;
  float longest = 0;
  for (const auto& emitter : Particles()) longest = std::max(longest, emitter->Duration());
  return longest;
}

namespace {

// Plays until it is released, or until its entity has gone along with its invoker.
class ProjectileFxWithConditionReleaseController final : public BaseFxController {
  engine::Routine Play() override {
    // It has no length of its own. FXWithConditionSystem checks the conditions and marks the
    // entity, and this loop notices only that the entity is gone.
    GetObject().SetLocalPosition({});
    while (fxEntity.IsAlive()) co_await engine::NextFrame();
  }
};

// A line from where the effect is to the target of the beam that has made it.
class BeamShotFXController final : public BaseFxController {
 public:
  static void Fields(auto& self, auto& field) {
    field("hit", self.hit);
    field("lineParticles", self.lineParticles);
    field("line", self.line);
  }

 private:
  engine::Routine Play() override {
    using namespace Components;
    const auto* invoker = fxEntity.TryGet<Invoker>();
    const auto* beam = invoker ? invoker->entity.TryGet<BeamComponent>() : nullptr;
    const auto* start = fxEntity.TryGet<Position>();
    const auto* end = beam ? beam->target.TryGet<Position>() : nullptr;
    // If any link from the effect to the beam's target is missing, the use ends here and is
    // released without a line.
    if (!start || !end) co_return;
    GetObject().SetParent(nullptr);  // or it would turn and fall with whom it hits
    for (const auto& emitter : hit) {
      if (emitter) emitter->GetObject().SetPosition(start->value);
    }
    // Both ends are read once, before the wait, so the line stays where it was laid even if the
    // target moves on.
    SetLinePosition(start->value.Flat(), end->value.Flat());
    co_await engine::Delay(0.4f);
  }

  void SetLinePosition(Vec2 start, Vec2 end) const {
    // From (0, 0) to (4, 0) the size is 4.5 by 1 with its middle at (2, 0), so the extra half is
    // shared between the two ends.
    const Vec2 size{engine::Distance(start, end) + 0.5f, 1};
    auto lay = [&](engine::Object& object) {
      object.SetPosition((start + end) / 2);
      object.SetRotation(Components::BallisticUtils::GetVectorsAngle(start, end));
    };
    line->SetSize(size);
    lay(line->GetObject());
    for (const auto& emitter : lineParticles) {
      if (!emitter) continue;
      lay(emitter->GetObject());
      emitter->SetAreaFactor(size / 2);
    }
  }

  std::vector<Ref<ParticleEmitter>> hit, lineParticles;
  Ref<engine::SpriteRenderer> line;
};

}  // namespace

void DeclareFxControllers() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<ProjectileFxController>("ProjectileFxController");
  types.Add<ProjectileFxWithConditionReleaseController>("ProjectileFxWithConditionReleaseController");
  types.Add<BeamShotFXController>("BeamShotFXController");
}

}  // namespace Tovaru::Game
