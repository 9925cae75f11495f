#include "game/meta/view_config/battle_pass_view_config.h"

namespace Tovaru::Game {

void BattlePassViewConfig::Dress(const GameCore::Features::BattlePass::IBattlePasses& passes,
                                 const MainConfig& main) const {
  for (auto* pass : passes.Instances()) {
    const BattlePassTypes* listed = FindBy(main.battlePassTypes, &BattlePassTypes::battlePassId, pass->Id());
    const BattlePassViewContainer* look = Find(listed ? listed->type : TypeOfBattlePass::Base);
    // A copy: the passes outlive a start that fails, and its configuration.
    pass->SetMainViewConfig(look ? std::make_shared<BattlePassViewContainer>(*look) : nullptr);
  }
}

}  // namespace Tovaru::Game
