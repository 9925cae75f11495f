/*
 * Finds a running battle pass by its kind.
 */
#include "game/ui/kit/basics/passes.h"

#include "foundation/base/di.h"
#include "framework/core/tqgc.h"
#include "game/core/configs/main_config.h"

namespace Tovaru::Game {

IBattlePassInstance* FindStartedPass(TypeOfBattlePass kind) {
  const auto* passes = FindThe<IBattlePasses>();
  if (!passes) return nullptr;
  for (IBattlePassInstance* pass : passes->Instances()) {
    // The kind is not asked of the pass but looked up by its id in the main config, so a pass that
    // is not listed there is never found.
    const auto isOfKind = [&](const BattlePassTypes& each) {
      return each.battlePassId == pass->Id() && each.type == kind;
    };
    if (pass->IsBattlePassStarted() && std::ranges::any_of(The<MainConfig>().battlePassTypes, isOfKind))
      return pass;
  }
  return nullptr;
}

}  // namespace Tovaru::Game
