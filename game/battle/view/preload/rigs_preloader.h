#pragma once
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/view/preload/template_shelf.h"
#include "game/core/configs/battle_config.h"
#include "game/core/configs/units_view_config.h"

namespace Tovaru::Game {

using UnitInfos = std::vector<std::shared_ptr<const Components::UnitInfo>>;

// The looks that have been loaded. Each is loaded once, however many ask.
class RigsPreloader {
 public:
  RigsPreloader(TemplateShelf& shelf, const BattleConfig& battleConfig, const UnitsViewConfig& viewConfig)
      : shelf(shelf), battleConfig(battleConfig), viewConfig(viewConfig) {}

  engine::Task<> Preload(UnitInfos units);  // their looks, and those of the player's buildings and defenders

  // None for no look. Fails when it cannot be loaded; the next one who asks tries again.
  engine::Task<std::shared_ptr<const RigInfo>> GetRigInfoAsync(const RigData* data);

  const RigData* GetRigData(std::string_view id) const { return viewConfig.FindRig(id); }
  const RigData* GetRigData(const Components::UnitInfo& unit) const;  // its own look, else its blueprint's

 private:
  engine::Task<std::shared_ptr<const RigInfo>> Load(const RigData* data);
  std::vector<const RigData*> LooksOf(const UnitInfos& units) const;

  TemplateShelf& shelf;
  const BattleConfig& battleConfig;
  const UnitsViewConfig& viewConfig;
  std::map<std::string, engine::Task<std::shared_ptr<const RigInfo>>> rigInfos;
};

}  // namespace Tovaru::Game
