#pragma once
#include "game/battle/view/preload/rigs_preloader.h"
#include "game/battle/view/units/unit_set_up.h"

namespace Tovaru::Game {

// The views of units: one pool for each kind of unit in each of its looks.
class UnitTemplatesPreloader {
 public:
  using UnitInfoPtr = std::shared_ptr<const Components::UnitInfo>;

  UnitTemplatesPreloader(engine::Object& container, TemplateShelf& shelf, RigsPreloader& rigs,
                         const BattleConfig& config)
      : container(&container), shelf(shelf), rigs(rigs), config(config) {}

  // Looks and templates of these units and of all whom they can summon. May run while units are spawned, and
  // beside another preload. Fails when one of them has no look, or something cannot be loaded.
  engine::Task<> Preload(UnitInfos units);

  // None, and a line in the log, when there is no template for it.
  engine::Task<engine::Ref<UnitViewPool>> GetPool(UnitInfoPtr unit);

  // Whom these can summon, whom those can, and so on, with their defenders. Each kind comes once.
  static UnitInfos GetSummonedUnits(const UnitInfos& units);

  size_t CountViews() const;  // in all pools, in use or not

 private:
  engine::Task<engine::Ref<engine::Object>> GetTemplate(UnitInfoPtr unit);
  std::unique_ptr<UnitViewPool> CreatePool(engine::Ref<engine::Object> pattern) const;

  engine::Ref<engine::Object> container;
  TemplateShelf& shelf;
  RigsPreloader& rigs;
  const BattleConfig& config;
  std::map<std::pair<std::string, const RigData*>, std::unique_ptr<UnitViewPool>> pools;
};

}  // namespace Tovaru::Game
