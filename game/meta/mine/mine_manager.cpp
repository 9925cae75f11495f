/*
 * Gathers the seconds of each tick and turns them into gold once a payout interval is full, up to
 * the capacity that the storyline sets. The seconds lie in the MineState, where OfflineTick adds
 * the time away, so the next tick pays for that as well. TakeReward empties the mine into the
 * player's money.
 */
#include "game/meta/mine/mine_manager.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "game/api/global_bonuses.h"
#include "game/api/quest_events.h"
#include "game/api/time_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

namespace {
constexpr float kTutorialShare = 0.05f;
}

MineManager::MineManager(MineState& state, const MiningConfig& config, const StorylineState& storyline,
                         const ITimeManager& time)
    : state(state),
      config(config.levelData),
      storyline(storyline),
      ticks(time.OnTick().Subscribe([this](float seconds) { OnTick(seconds); })) {}

float MineManager::SoftCurrentMaxCapacity() const { return storyline.GetCurrentMineMax(); }

// Size and factor count twice: the mine is tuned for that.
float MineManager::SoftCurrentTickSize() const {
  const float bonus = bonuses ? bonuses->GetFinalAllCurrencyGBonusFactor(storyline.GetNextLocation()) : 0;
  const float factor = storyline.GetLocationRewardFactor();
  // With a size of 3, a factor of 2 and a bonus of 0.5 this gives 9 * 2 * 2.5 = 45.
  return config.softTickSize * config.softTickSize * factor * (factor + bonus);
}

// One payout covers all the time since the one before.
void MineManager::OnTick(float seconds) {
  state.accumulatedTick += seconds;
  if (config.softTickSizeTime <= 0) {
    if (!std::exchange(hasComplained, true))
      DebugUtils::Error("MineManager", "mineState.Data.goldTickSizeTime == 0");
    return;
  }
  if (state.accumulatedTick < config.softTickSizeTime) return;
  // The counter is emptied and no remainder is carried over. With an interval of 10, 25.5 seconds
  // round to 26 and pay 2.6 times the tick size.
  const auto whole = float(engine::RoundHalfEven(std::exchange(state.accumulatedTick, 0)));
  AddGold(SoftCurrentTickSize() * (whole / config.softTickSizeTime));
}

void MineManager::AddGold(float value) {
  // NaN would empty the mine, as std::max(0.0f, NaN) yields 0.
  if (std::isnan(value)) return DebugUtils::Warning("MineManager", "Corrupted value on adding gold");
  const float sum = std::max(0.0f, state.softCurrent + value);
  const float capacity = SoftCurrentMaxCapacity();
  state.softCurrent = std::min(sum, capacity);
  // A payout that fills the mine exactly does not count as too much.
  if (sum > capacity) completed.Raise(capacity);
  updated.Raise(float(engine::RoundHalfEven(state.softCurrent, 2)));
}

float MineManager::TakeReward(bool ads) {
  const float amount = std::exchange(state.softCurrent, 0) * (ads ? 2.0f : 1.0f);
  // Only whole gold is paid, but the event and the result carry the unrounded amount: 10.4 with an
  // ad makes 20.8, and 21 is paid.
  if (const float gold = engine::RoundHalfEven(amount); gold > 0)
    money->AddCurrency(CurrencyType::Soft, gold);
  updated.Raise(0);
  TakeCurrencyMineEventModule::OnEvent(CurrencyType::Soft, amount);
  return amount;
}

void MineManager::SetTutorialCapacity() {
  // Gold above the share stays: at a capacity of 1000 the mine holds at least 50 afterwards.
  state.softCurrent = std::max(state.softCurrent, kTutorialShare * SoftCurrentMaxCapacity());
  updated.Raise(state.softCurrent);
}

}  // namespace Tovaru::Game
