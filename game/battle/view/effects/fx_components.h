#pragma once
#include "engine/core/ref.h"
#include "game/api/keys.h"
#include "game/battle/ecs/tasks.h"

namespace engine {
class ParticleEmitter;
}

namespace Tovaru::Game {

// At the top of every effect's template. One use of it belongs to one entity, and the two end together.
class IProjectileFxController {
 public:
  virtual ~IProjectileFxController() = default;
  virtual const std::vector<engine::Ref<engine::ParticleEmitter>>& Particles() const = 0;
  virtual void InjectPlay(Entity effect) = 0;
  virtual void ReleaseAsset() = 0;  // marks the entity, stops and goes back to its pool; once for each use
};

namespace Components {

// ---- On an effect's entity ----

struct FxView {  // from when its object has come until that goes back
  engine::Ref<IProjectileFxController> controller;
};
struct FxSimpleViewController {};  // it stands at a place, and its object goes when the entity is marked

enum class SkillFxType : int32_t { Charge = 0, Shot = 1, Hit = 2, VFX = 3 };
struct SkillFx {
  SkillFxType type = SkillFxType::VFX;
  std::string asset;
};

struct ChangeFxSpeed {  // of its particles; several in turn multiply
  float multiplier = 1;
};

// It plays until its target or invoker dies, or all its conditions hold.
struct FxConditionDestroyContainer {
  bool IsCompleted(World& world) const;

  std::shared_ptr<Blueprints::ConditionTasksContainer> conditions;
  Entity target, invoker, skill;
};

// ---- On others ----

struct CreatedFx {  // on a skill: the effects that it has made
  std::vector<Entity> assets;
};

// What is seen when the unit dies.
struct DeathFXAsset {
  std::string preset;

  static void Fields(auto& self, auto& field) { field("deathFX", self.preset); }
};
// What is heard when the unit dies.
struct DeathSfxAsset {
  SfxKey preset;

  static void Fields(auto& self, auto& field) { field("deathPreset", self.preset); }
};

}  // namespace Components
}  // namespace Tovaru::Game
