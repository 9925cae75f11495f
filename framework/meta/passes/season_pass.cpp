#include "framework/meta/passes/season_pass.h"

namespace Tovaru::GameCore::Features::BattlePass {

bool SeasonBattlePassInstance::IsBattlePassStarted() const {
  return GetSecondsToFinalEnd() > 0 && !isFinished && (!IsEndTimeActivated() || HasUntakenReward());
}

bool SeasonBattlePassInstance::HasUntakenReward() const {
  return std::ranges::any_of(config.stages, [this](const StageConfig& stage) {
    return (stage.free && !CheckRewardTaken({false, stage.id})) ||
           (stage.paid && !CheckRewardTaken({true, stage.id}));
  });
}

void SeasonBattlePassInstance::TriggerBattlePassWithCustomTimeToEnd(int64_t secondsToEnd) {
  if (IsBattlePassStarted()) return;
  PayLateRewards();
  Reset();
  state.end = Now() + secondsToEnd;
  finalEnd = state.end + config.endTime;
  changed.Raise();
  BattlePassAnalyticsExtensions::BattlePassTriggered(services.analytics, Id(), secondsToEnd + config.endTime);
}

void SeasonBattlePassInstance::DebugAddTime(int64_t seconds) {
  BattlePassInstance::DebugAddTime(seconds);
  finalEnd += seconds;
}

void SeasonBattlePassInstance::ReplaceFullPointsCountAndCalculateLevel(int32_t fullPointsCount) {
  if (!TakesPoints()) return;
  state.level = 1;
  state.points = fullPointsCount;
  for (const StageConfig& stage : config.stages) {
    if (state.points < stage.completionPoints) break;
    state.points -= stage.completionPoints;
    ++state.level;
  }
  changed.Raise();
}

// ---- Purchases ----

void SeasonBattlePassInstance::CompleteAllStages() {
  state.level = StageCount() + 1;
  state.points = CurrentCompletionPoints().value_or(0);
}

void SeasonBattlePassInstance::NotePurchase() {
  if (IsEndTimeActivated()) CompleteAllStages();
  BattlePassInstance::NotePurchase();
  isPurchasedInPrimeTime = GetSecondsToEnd() > 0;
}

engine::Task<AsyncResult> SeasonBattlePassInstance::TryPurchaseFullSkip() {
  return TryPurchaseSkip(HardCurrencyCompletePrice(), [this] { CompleteAllStages(); });
}

// ---- Its battles ----

void SeasonBattlePassInstance::TryStartAttack() const {
  if (services.game) services.game->StartBattlePassBattle(Id());
}

void SeasonBattlePassInstance::AddWinBattle() {
  nextAttack = Now() + config.attackTimer;
  ReplaceWinCountManually(winCount + 1);
}

void SeasonBattlePassInstance::ReplaceWinCountManually(int32_t count) {
  winCount = count;
  changed.Raise();
}

// ---- The save ----

void SeasonBattlePassInstance::Reset() {
  nextAttack = winCount = 0;
  isPurchasedInPrimeTime = false;
  BattlePassInstance::Reset();
}

void SeasonBattlePassInstance::FromJson(const engine::Json& json) {
  if (json.IsNothing()) return;
  BattlePassInstance::FromJson(json);
  finalEnd = json["end_time"].AsLong();
  nextAttack = json["attack_timer"].AsLong();
  isPurchasedInPrimeTime = json["pass_purchased_in_prime_time"].AsBool();
  winCount = json["win_count"].AsInt();
}

engine::Json SeasonBattlePassInstance::ToJson() const {
  const State saved = ToSave();
  return engine::Json::Object({{"taken_free_rewards", engine::Write(saved.takenFree)},
                               {"taken_paid_rewards", engine::Write(saved.takenPaid)},
                               {"time_to_end", saved.end},
                               {"end_time", finalEnd},
                               {"attack_timer", nextAttack},
                               {"current_level", saved.level},
                               {"current_points", saved.points},
                               {"start_viewed", saved.isViewed},
                               {"pass_purchased", saved.isPurchased},
                               {"pass_purchased_in_prime_time", isPurchasedInPrimeTime},
                               {"win_count", winCount}});
}

}  // namespace Tovaru::GameCore::Features::BattlePass
