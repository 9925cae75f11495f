/*
 * Tells a fragment which battle pass to show and where to scroll; the pass is a bare pointer, not
 * owned, and must outlive its use.
 */
#pragma once
#include "framework/core/battle_passes.h"
#include "framework/ui/panels/fragment_kinds.h"

namespace Tovaru::GameCore::Features::Screens {

struct BattlePassFragmentOptions final : FragmentOptions {
  explicit BattlePassFragmentOptions(BattlePass::IBattlePassInstance* pass, int32_t stage = -1)
      : Instance(pass), ScrollToStage(stage) {}

  BattlePass::IBattlePassInstance* Instance;
  int32_t ScrollToStage;  // from 0; -1: nowhere
};

}  // namespace Tovaru::GameCore::Features::Screens
