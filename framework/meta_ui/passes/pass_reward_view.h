#pragma once
#include "framework/meta/passes/pass_config.h"
#include "framework/meta_ui/tracks/reward_view.h"

namespace Tovaru::GameCore::Features::BattlePass {

// One kind of the game's rewards on a stage. The topmost object of its template has a component that is this.
class RewardViewController : public virtual Tracks::IRewardView {
 public:
  virtual void Inject(int32_t battlePassId, const BattlePassRewardInfo& reward,
                      const RewardItemView& look) = 0;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
