#include "game/meta/rewards/daily_rewards.h"

#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

void StartDailyRewards() {
  auto* daily = FindThe<GameCore::Features::DailyLogin::DailyLoginFeature>();
  if (daily && !daily->IsDailyLoginActive() && daily->CanDailyLoginTrigger())
    daily->TriggerDailyLogin(The<HubConfig>().daily.seasonRepeatId);
}

}  // namespace Tovaru::Game
