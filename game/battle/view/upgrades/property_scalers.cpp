#include "engine/render/particles.h"
#include "game/battle/view/upgrades/declare.h"
#include "game/battle/view/upgrades/followed_property.h"

namespace Tovaru::Game {
namespace {

// Sizes a part of a look by the level that a property has when it is shown.
class ProjectileScaleByPropertyController final : public engine::Component {
 public:
  void OnActivated() override {
    FollowedProperty property;
    property.Follow(key);
    if (const auto value = property.LevelValue()) rootScale->SetScale(*value * ratioScale);
  }

  static void Fields(auto& self, auto& field) {
    field("rootScale", self.rootScale);
    field("key", self.key, {.required = true});
    field("ratioScale", self.ratioScale);
  }

 private:
  engine::Ref<engine::Object> rootScale;
  UnitPropertyKey key;
  float ratioScale = 1;
};

// Fits an effect to a property when it is shown, and again at every upgrade while it is.
class PropertyScaler : public engine::Component {
 public:
  void OnActivated() final {
    property.Follow(key, [this] { UpdateInfo(); });
    UpdateInfo();
  }
  void OnDeactivated() final { property.End(); }

 protected:
  virtual void UpdateInfo() const = 0;

  UnitPropertyKey key;
  float ratio = 1;
  FollowedProperty property;
};

// Makes a projectile as large as a property says.
class ProjectileScalerController final : public PropertyScaler {
 public:
  static void Fields(auto& self, auto& field) {
    field("rootVFX", self.rootVFX);
    field("propKey", self.key, {.required = true});
    field("ratioScale", self.ratio);
  }

 private:
  void UpdateInfo() const override {
    if (const auto value = property.CalcValue()) rootVFX->SetScale(*value * ratio);
  }
  engine::Ref<engine::Object> rootVFX;
};

class EmittersScaler : public PropertyScaler {
 public:
  static void Fields(auto& self, auto& field) {
    field("particleSystems", self.emitters, {.required = true});
    field("propertyKey", self.key, {.required = true});
    field("ratio", self.ratio);
  }

 protected:
  // `first` is the value at level 0. Without a value the two are the same.
  virtual void Retune(engine::ParticleEmitter& emitter, float first, float value) const = 0;

 private:
  void UpdateInfo() const final {
    const float value = property.CalcValue().value_or(0);
    const auto first = property.FirstValue();
    const bool isKnown = first && value != 0;
    for (const auto& emitter : emitters) {
      if (emitter && emitter->Effect()) Retune(*emitter, isKnown ? *first : 1, isKnown ? value : 1);
    }
  }
  std::vector<engine::Ref<engine::ParticleEmitter>> emitters;
};

// A trail that is not there at level 0, and thickens as the property grows.
class VfxScaleEmissionSizeContainer final : public EmittersScaler {
  void Retune(engine::ParticleEmitter& emitter, float first, float value) const override {
    const float authored = emitter.Effect()->perDistance;
    emitter.SetPerDistance(ratio * (1 - engine::Clamp01(first / value)) * (authored > 0 ? authored : 1));
  }
};

// Particles that live the shorter the more the property has grown.
class VfxScaleLifeTimeContainer final : public EmittersScaler {
  void Retune(engine::ParticleEmitter& emitter, float first, float value) const override {
    // The bounds may cross.
    const float grown = value * ratio < first ? first : std::min(value * ratio, value);
    const float share = grown != 0 ? std::abs(first / grown) : 1;
    const engine::FloatRange authored = emitter.Effect()->lifetime;
    emitter.SetLifetime({authored.from * share, authored.to * share});
  }
};

}  // namespace

void DeclarePropertyScalers() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<ProjectileScaleByPropertyController>("ProjectileScaleByPropertyController");
  types.Add<ProjectileScalerController>("ProjectileScalerController");
  types.Add<VfxScaleEmissionSizeContainer>("VfxScaleEmissionSizeContainer");
  types.Add<VfxScaleLifeTimeContainer>("VfxScaleLifeTimeContainer");
}

}  // namespace Tovaru::Game
