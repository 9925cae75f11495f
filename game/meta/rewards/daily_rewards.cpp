#include "game/meta/rewards/daily_rewards.h"

#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "game/core/configs/hub_config.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

void StartDailyRewards() {
  auto* daily = FindThe<GameCore::Features::DailyLogin::DailyLoginFeature>();
  if (!daily || daily->IsDailyLoginActive() || !daily->CanDailyLoginTrigger()) return;
  if (const auto* ended = daily->CurrentElementConfig()) {
    for (const auto& each : ended->rewards) {
      if (daily->TakeReward(each.day, false))
        The<LateRewards>().Add(ParseReward(daily->RewardOf(each.day)->additionalInfo));
    }
  }
  daily->TriggerDailyLogin(The<HubConfig>().daily.seasonRepeatId);
}

}  // namespace Tovaru::Game
