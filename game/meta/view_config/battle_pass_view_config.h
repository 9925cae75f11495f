#pragma once
#include "foundation/base/configs_provider.h"
#include "framework/core/battle_pass_look.h"
#include "framework/core/battle_passes.h"
#include "game/core/configs/main_config.h"

// How each kind of battle pass looks: content/config/meta/battle_passes.json.
namespace Tovaru::Game {

struct BattlePassViewContainer final : GameCore::Features::BattlePass::IBattlePassMainViewConfig {
  TypeOfBattlePass type = TypeOfBattlePass::Base;
  Picture pointsIcon, gameIcon, paidGameIcon, background;

  const Picture& PointsIcon() const override { return pointsIcon; }
  const Picture& GameIcon() const override { return gameIcon; }
  const Picture& PaidGameIcon() const override { return paidGameIcon; }
  const Picture& Background() const override { return background; }

  static void Fields(auto& self, auto& field) {
    field("kind", self.type, {.required = true});
    field("pointsIcon", self.pointsIcon);
    field("gameIcon", self.gameIcon);
    field("paidGameIcon", self.paidGameIcon);
    field("background", self.background);
  }
};

struct BattlePassViewConfig : Providers::Configs::BaseConfig {
  std::vector<BattlePassViewContainer> battlePassContainerList;

  const BattlePassViewContainer* Find(TypeOfBattlePass type) const {  // or none
    return FindBy(battlePassContainerList, &BattlePassViewContainer::type, type);
  }
  // Gives each pass the look of its kind. One that the tuning does not list is a plain one.
  void Dress(const GameCore::Features::BattlePass::IBattlePasses& passes, const MainConfig& main) const;

  static void Fields(auto& self, auto& field) {
    field("battlePassContainerList", self.battlePassContainerList);
  }
};

}  // namespace Tovaru::Game
