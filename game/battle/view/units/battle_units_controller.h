#pragma once
#include "game/battle/combat/units/castle_looks.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/view/base_controller.h"
#include "game/battle/view/units/unit_set_up.h"

namespace Tovaru::Game {

class BattlePreloadManager;

// Gives the units of the battle their views, out of the pools, and takes them back. Found in "core".
class BattleUnitsController final : public BaseController, public ICastleLooks {
 public:
  using UnitInfoPtr = std::shared_ptr<const Components::UnitInfo>;

  static Entity Spawn(World& world, UnitInfoPtr unitInfo, Vec3 position, Components::EntityType type);

  // Who cannot be given a view at the second try either is taken off the field: nobody could fight him.
  engine::Task<> CreateView(Entity entity);
  // For a built unit with a SkeletonAsset. None when it is gone meanwhile, or there is no view for it.
  engine::Task<engine::Ref<IUnitController>> SpawnRigViewUnit(Entity entity);

  // None without a look.
  static std::shared_ptr<const AnimTempState> CreateAnimTempState(std::shared_ptr<const RigInfo> look,
                                                                  bool isPlayer);

  engine::Task<bool> ChangeLook(Entity unit, std::string rigId, std::function<bool()> isWanted) override;
  engine::Task<> ChangeDefenders(Entity standing, const Blueprints::UnitBlueprintData* defenders,
                                 engine::CancelToken token) override;
  void SpawnEffect(const std::string& preset, Vec3 position, World& world) override;

  void Init() override;

  static void Fields(auto& self, auto& field) {
    field("unitsContainer", self.unitsContainer, {.optional = true});
  }

 private:
  static std::shared_ptr<UnitTempState> MakeSetUp(IUnitController& view, const std::string& id,
                                                  engine::Ref<UnitViewPool> pool);

  engine::Ref<engine::Object> unitsContainer;  // its own object when none is named
  LazyInject<BattlePreloadManager> preload;
};

}  // namespace Tovaru::Game
