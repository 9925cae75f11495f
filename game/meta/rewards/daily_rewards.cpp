#include "game/meta/rewards/daily_rewards.h"

#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "game/core/configs/hub_config.h"

namespace Tovaru::Game {

void StartDailyRewards() {
  auto* daily = FindThe<GameCore::Features::DailyLogin::DailyLoginFeature>();
  if (!daily || daily->IsDailyLoginActive() || !daily->CanDailyLoginTrigger()) return;
  using GameCore::Features::DailyLogin::DailyLoginElementConfig;
  const auto& calendars = daily->Config().calendars;
  const int32_t wanted = The<HubConfig>().daily.seasonRepeatId;
  // A served file with a mistake gives way to the game's own, which may not know that one.
  const bool isListed = FindBy(calendars, &DailyLoginElementConfig::id, wanted);
  daily->TriggerDailyLogin(isListed || calendars.empty() ? wanted : calendars.front().id);
}

}  // namespace Tovaru::Game
