#pragma once
#include "engine/core/task.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Blueprints {
class UnitBlueprintData;
}

// Upgrades and skins decide how the castle looks; the views make it so.
namespace Tovaru::Game {

// Found in "core" while the battle's scene is there.
class ICastleLooks {
 public:
  virtual ~ICastleLooks() = default;

  // Loads the look, notes it in the unit's record and builds its view anew. A castle or tower with defenders
  // keeps them. False, and nothing changes, when the look or the unit's view or record is missing, or when
  // after a wait the unit is gone or `isWanted` says no.
  virtual engine::Task<bool> ChangeLook(Entity unit, std::string rigId, std::function<bool()> isWanted) = 0;

  // Waits until the view of the defenders who stand on a castle is ready, then puts these in their place.
  virtual engine::Task<> ChangeDefenders(Entity standing, const Blueprints::UnitBlueprintData* defenders,
                                         engine::CancelToken token) = 0;

  virtual void SpawnEffect(const std::string& preset, Vec3 position, World& world) = 0;
};

class ISkinUpdateViewAction {
 public:
  virtual ~ISkinUpdateViewAction() = default;
  virtual const std::string& RigId() const = 0;
  virtual engine::Task<bool> TryUpdateViewAsync(Entity target, ICastleLooks& looks) = 0;  // whether it did
};

namespace Components {

// Asks that the entity's SelectedTargets get another look; one frame.
struct UpdateCustomSkin {
  std::shared_ptr<ISkinUpdateViewAction> skinAction;
};

}  // namespace Components
}  // namespace Tovaru::Game
