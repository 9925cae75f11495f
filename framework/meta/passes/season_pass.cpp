/*
 * Adds to the plain pass a second, later end, a rest between battles and a purchase that can
 * complete every stage. A trigger sets both ends; between them points are refused, but rewards can
 * still be taken and the pass bought. The shared state stays in the base and the season's own
 * beside it, and a save joins the two.
 */
#include "framework/meta/passes/season_pass.h"

namespace Tovaru::GameCore::Features::BattlePass {

bool SeasonBattlePassInstance::IsBattlePassStarted() const {
  // With an end at 1100 and a final end at 1150, the untaken rewards matter from 1100 to 1149;
  // before that the season is open without them.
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
  // Must come before the reset, which clears the level and the purchase that decide what is still
  // owed.
  PayLateRewards();
  Reset();
  state.end = Now() + secondsToEnd;
  season.finalEnd = state.end + config.endTime;
  changed.Raise();
  BattlePassAnalyticsExtensions::BattlePassTriggered(services.analytics, Id(), secondsToEnd + config.endTime);
}

void SeasonBattlePassInstance::DebugAddTime(int64_t seconds) {
  BattlePassInstance::DebugAddTime(seconds);
  // Both ends move together, so the closing period keeps its length.
  season.finalEnd += seconds;
}

void SeasonBattlePassInstance::ReplaceFullPointsCountAndCalculateLevel(int32_t fullPointsCount) {
  if (!TakesPoints()) return;
  state.level = 1;
  state.points = fullPointsCount;
  // Counts again from level 1: 15 points pay the 10 of the first stage and leave 5 at level 2.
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
  // Checked before the purchase is noted: in the closing period no points can come, so buying
  // completes the stages instead.
  if (IsEndTimeActivated()) CompleteAllStages();
  BattlePassInstance::NotePurchase();
  season.isPurchasedInPrimeTime = GetSecondsToEnd() > 0;
}

engine::Task<AsyncResult> SeasonBattlePassInstance::TryPurchaseFullSkip() {
  return TryPurchaseSkip(HardCurrencyCompletePrice(), [this] { CompleteAllStages(); });
}

// ---- Its battles ----

void SeasonBattlePassInstance::TryStartAttack() const {
  if (services.game) services.game->StartBattlePassBattle(Id());
}

void SeasonBattlePassInstance::AddWinBattle() {
  // Set before the count is replaced, since that raises the change and listeners should already
  // see the new rest.
  season.nextAttack = Now() + config.attackTimer;
  ReplaceWinCountManually(season.winCount + 1);
}

void SeasonBattlePassInstance::ReplaceWinCountManually(int32_t count) {
  season.winCount = count;
  changed.Raise();
}

// ---- The save ----

void SeasonBattlePassInstance::Reset() {
  // Keeps the final end and clears the rest, so a new run has no wins and no rest to wait for.
  season = {.finalEnd = season.finalEnd};
  BattlePassInstance::Reset();
}

void SeasonBattlePassInstance::FromJson(const engine::Json& json) {
  if (json.IsNothing()) return;
  const Saved saved = engine::Read<Saved>(json);
  // Each assignment copies its own half of the joined save.
  state = saved;
  season = saved;
}

}  // namespace Tovaru::GameCore::Features::BattlePass
