#pragma once
#include "engine/core/task.h"
#include "engine/scene/object.h"
#include "game/battle/view/effects/fx_components.h"

namespace Tovaru::Game::Components {

// Gives an effect's entity the object that is on its way, and plays it: at a place, or from there on moving
// with a parent. When the object, the entity or the parent does not last until then, the others end too.
engine::Task<> ShowEffect(Entity effect, engine::Task<engine::Ref<engine::Object>> spawning, Vec3 position,
                          std::optional<engine::Ref<engine::Object>> parent = {});

// Shows a template at a place, unless that is out of view. False, and the entity is marked, when it does not.
bool ShowEffectAt(Entity effect, const std::string& asset, Vec3 position);

// Shows an effect of a VFXPreset at a place. In a file it is the preset's id.
struct SpawnEffectTask {
  Entity Execute(Vec3 position, World& world) const;  // nobody when nothing is shown
  bool Execute(Entity effect, Vec3 position) const;   // for an entity that says more about it

  VfxKey vfx;
};

struct UnitSpawnEffect {  // what is seen where the unit appears
  SpawnEffectTask task;

  static void Fields(auto& self, auto& field) { field("fxContainer", self.task.vfx); }
};

// How a unit shows what is bought for it in the hub.
struct UpgradeEffect {
  SpawnEffectTask propertyEffectTask, categoryEffectTask;

  static void Fields(auto& self, auto& field) {
    field("propertyEffect", self.propertyEffectTask.vfx);
    field("categoryEffect", self.categoryEffectTask.vfx);
  }
};
struct ChangeSkinFX : UpgradeEffect {};  // how it shows an upgrade that brings another look

// Lets a skill show its hits on its unit, without doing anything else.
void ShowHitEffects(Entity unit, Entity skill, World& world);

}  // namespace Tovaru::Game::Components
