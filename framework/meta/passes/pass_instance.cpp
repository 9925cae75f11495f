/*
 * Runs one pass: starts its time, turns points into levels, pays the rewards of completed levels,
 * and lets the player buy the pass or skip a stage. Progress sits in state. Points and skips raise
 * its level, and Take pays for levels below it and notes them as taken. A new start has to pay
 * what is owed before Reset clears that record. Purchases wait for the game, so after the wait the
 * pass checks that it still exists.
 */
#include "framework/meta/passes/pass_instance.h"

#include "foundation/base/awaited.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::BattlePass {

using DelegateUtils::SafeInvoke;
using engine::Json;
using engine::Task;

// ---- Its time ----

int64_t BattlePassInstance::Now() { return engine::The<Tovaru::Chronometer::TimeModule>().TotalTime(); }

void BattlePassInstance::TriggerBattlePass() {
  if (IsBattlePassStarted()) return;
  // Must come before Reset, which clears the level and the lists of taken rewards that decide what
  // is still owed.
  PayLateRewards();
  Reset();
  // Reset keeps the old end, so the new one is set after it.
  state.end = Now() + config.timeToEnd;
  changed.Raise();
  AddPoints(0);  // stages may need none
  BattlePassAnalyticsExtensions::BattlePassTriggered(services.analytics, Id(), config.timeToEnd);
}

void BattlePassInstance::SetBattlePassViewed() {
  state.isViewed = true;
  changed.Raise();
}

// ---- Stages ----

void BattlePassInstance::AddPoints(int32_t points) {
  if (!TakesPoints()) return;
  // The new state is worked out on a copy. Then the level climbs one by one, so that a jump from 1
  // to 3 reports levels 1 and 2 separately.
  const State next = WithPoints(points);
  while (state.level < next.level) ReportCompleted(state.level++, BattlePassLevelUpMethod::Experience);
  state.points = next.points;
  changed.Raise();
}

BattlePassInstance::State BattlePassInstance::WithPoints(int32_t points) const {
  State next = state;
  if (!TakesPoints()) return next;
  // Added in 64 bits, as two large int32_t values could overflow. The clamp below brings the rest
  // back into range.
  int64_t total = int64_t(state.points) + points;
  // With 30 points, 140 more, and stages that need 50 and 100, the total of 170 becomes 120 and
  // then 20, two levels up. An empty need ends the loop and keeps the total.
  for (auto needed = CurrentCompletionPoints(); needed && total >= *needed;
       needed = GetLevelCompletionPoints(next.level)) {
    // Past the last stage there is nothing to climb to: once the need is met, the surplus is
    // dropped and the level stays.
    if (next.level > StageCount()) {
      total = 0;
      break;
    }
    total -= *needed;
    ++next.level;
  }
  next.points = int32_t(std::clamp<int64_t>(total, INT32_MIN, INT32_MAX));
  return next;
}

void BattlePassInstance::AddLevel() {
  if (!TakesPoints()) return;
  // Ignores the points the stage needs, drops those collected, and sends no level-up event.
  ++state.level;
  state.points = 0;
  changed.Raise();
}

void BattlePassInstance::ReportCompleted(int32_t level, BattlePassLevelUpMethod method) const {
  BattlePassAnalyticsExtensions::ReportBattlePassUpLevel(services.analytics, level, Id(), config.type,
                                                         method);
}

// ---- Rewards ----

bool BattlePassInstance::CheckRewardTaken(const BattlePassLevelInfo& info) const {
  // Free and paid rewards of a level are noted in separate lists, so taking one leaves the other
  // open.
  return std::ranges::count(info.IsPaid ? state.takenPaid : state.takenFree, info.Level) > 0;
}

// The game is asked last: it parses the reward, and the home page asks for every stage in every frame.
bool BattlePassInstance::CheckCanTakeReward(const BattlePassLevelInfo& info) const {
  // A stage pays only once it is left behind: the reward of level 3 opens at level 4. The check of
  // services.game must stay before the call through it.
  return info.Level < Level() && (!info.IsPaid || Purchased()) && !CheckRewardTaken(info) && services.game &&
         services.game->CanTakeBattlePassReward(Id(), info) != BattlePassRewardType::NoneOrTaken;
}

std::optional<BattlePassRewardInfo> BattlePassInstance::Take(const BattlePassLevelInfo& info) {
  // The range check protects the index below, and CheckCanTakeReward has made sure that the game
  // is there.
  if (info.Level < 1 || info.Level > StageCount() || !CheckCanTakeReward(info)) return std::nullopt;
  const StageConfig& stage = GetStagesList()[size_t(info.Level - 1)];
  const auto& rewards = stage.Track(info.IsPaid);
  if (!rewards) return std::nullopt;
  // The game's answer picks which of the stage's rewards is given.
  const auto& reward = rewards->Choose(services.game->CanTakeBattlePassReward(Id(), info));
  if (!reward) return std::nullopt;

  (info.IsPaid ? state.takenPaid : state.takenFree).push_back(info.Level);
  // The level is already noted as taken, so a listener that asks for it again now gets nothing.
  changed.Raise();
  const BattlePassRewardInfo given{stage.id, reward->type, reward->additionalInfo, info.IsPaid};
  services.game->TakeBattlePassReward(Id(), given);
  changed.Raise();
  return given;
}

std::vector<BattlePassRewardInfo> BattlePassInstance::TakeAllRewards() {
  std::vector<BattlePassRewardInfo> all;
  // Goes upwards, free before paid. At level 4 of a pass with three stages it tries levels 1 to 3,
  // and Take skips what cannot be had.
  for (int32_t level = 1; level < Level() && level <= StageCount(); ++level) {
    for (const bool isPaid : {false, true}) {
      if (auto given = Take({isPaid, level})) all.push_back(std::move(*given));
    }
  }
  return all;
}

void BattlePassInstance::PayLateRewards() {
  // All rewards are taken before the first listener hears of one.
  for (const BattlePassRewardInfo& given : TakeAllRewards()) paidLate.Raise(given);
}

// ---- Purchases ----

Task<AsyncResult> BattlePassInstance::TryPurchaseBattlePass() {
  if (Purchased() || !services.game) co_return Refusal();
  const engine::Ref<BattlePassInstance> self = this;
  const AsyncResult paid = co_await Awaited(
      [this](Block<> done, FailBlock failed) { services.game->PurchaseBattlePass(Id(), done, failed); });
  // The pass may be gone by the time the store answers. The result is still returned.
  if (self && paid.Success()) SetPurchaseBattlePass();
  co_return paid;
}

void BattlePassInstance::SetPurchaseBattlePass() {
  // A second call for the same purchase changes nothing and sends no second event.
  if (Purchased()) return;
  if (!IsOver()) SafeInvoke(services.celebratePurchase, *this);  // the store may answer in a later run
  NotePurchase();
  changed.Raise();
  BattlePassAnalyticsExtensions::PurchaseBattlePass(services.analytics, Id(), GetSecondsToEnd(),
                                                    IsLastChance());
}

Task<AsyncResult> BattlePassInstance::TryPurchaseSkipStage() {
  // No price means that no skip is on offer, and the task is refused at once.
  const std::optional<int64_t> price = GetSkipPrice();
  if (!price) return Task<AsyncResult>::Done(Refusal());
  return TryPurchaseSkip(*price, [this] {
    ++state.level;
    state.points = 0;
  });
}

Task<AsyncResult> BattlePassInstance::TryPurchaseSkip(int64_t price, Block<> advance) {
  if (IsComplete() || !services.game) co_return Refusal();
  const engine::Ref<BattlePassInstance> self = this;
  // Remembered for two uses: to notice progress during the wait, and to report the level that was
  // skipped.
  const int32_t level = Level();
  const AsyncResult canPay = co_await Awaited([&](Block<> done, FailBlock failed) {
    services.game->PrepareForSpendHardCurrency(price, done, failed);
  });
  if (!canPay.Success()) co_return canPay;
  // self is tested first, since Level() needs a living pass. If the level went from 3 to 4
  // meanwhile, nothing is spent.
  if (!self || Level() != level) co_return Refusal();  // points came while he bought the money
  // Nothing below waits, so the step forward and the payment are not split by another answer.
  advance();
  services.game->SpendHardCurrency(price, Adapters::PlaceOfSpendResources::BattlePass);
  ReportCompleted(level, BattlePassLevelUpMethod::Skip);
  changed.Raise();
  SafeInvoke(services.saveImportant);
  co_return {};
}

// ---- The save ----

void BattlePassInstance::Reset() {
  // Everything but the end goes back to its default, including levels, points and taken rewards.
  state = {.end = state.end};
  isFinished = false;
  changed.Raise();
}

void BattlePassInstance::FromJson(const Json& json) {
  // A pass without a saved state keeps the one it has.
  if (!json.IsNothing()) state = engine::Read<State>(json);
}

BattlePassInstance::State BattlePassInstance::ToSave() const {
  // Points still to come are counted into the saved copy only. The running state gets them later
  // through AddPoints.
  const int32_t coming = services.comingPoints && IsBattlePassStarted() ? services.comingPoints(Id()) : 0;
  return coming > 0 ? WithPoints(coming) : state;
}

}  // namespace Tovaru::GameCore::Features::BattlePass
