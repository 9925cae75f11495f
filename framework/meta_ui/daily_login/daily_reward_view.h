#pragma once
#include "framework/meta/daily_login/daily_login_config.h"
#include "framework/meta_ui/tracks/reward_view.h"

namespace Tovaru::GameCore::Features::DailyLogin {

// One kind of the game's rewards on a day's card. The topmost object of its template has a component that is
// this.
class RewardViewController : public virtual Tracks::IRewardView {
 public:
  virtual void Inject(const DailyLoginReward& reward, const RewardItemView& look) = 0;
};

}  // namespace Tovaru::GameCore::Features::DailyLogin
