/*
 * Carries one gift from being taken, through its waiting time, to the point where it may be
 * replaced. It only reports that the time is over; the owner then calls ForceReset.
 */
#include "game/meta/free_rewards/free_reward.h"

#include "engine/core/format.h"
#include "framework/time/time_module.h"
#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

// The type in the id keeps equal config ids of two lists apart. The id is also part of the save
// keys, so changing it loses the saved progress.
FreeBaseReward::FreeBaseReward(FreeRewardType type, const FreeShopItemConfig& config, int64_t timeReset)
    : type(type), config(config), timeReset(timeReset), id(engine::Format("{0}_{1}", type, config.id)) {}

int64_t FreeBaseReward::TimeLeft() const { return EndTime() - The<Chronometer::TimeModule>().TotalTime(); }

bool FreeBaseReward::TryTakeReward() {
  if (isTaken) return false;
  // Set before the reward is given, so a call made meanwhile cannot take it twice.
  isTaken = true;
  LazyInject<RewardsManager>()->TakeReward(config.award);
  StartTimer();
  return true;
}

void FreeBaseReward::StartTimer() {
  if (timer.isStart) return;
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  timer = {{now + timeReset}, {now}, true};
  started.Raise(timeReset);
}

bool FreeBaseReward::TryResetExecute() {
  if (!IsActive() || !isTaken) return false;
  // Does nothing while the timer runs. Taken at 1000 with a reset time of 3600, it ends at 4600,
  // and this is true from 4601.
  StartTimer();
  return TimeLeft() < 0;
}

void FreeBaseReward::ForceReset() {
  timer = {};
  activation = {};
  isTaken = false;
}

void FreeBaseReward::LoadSave(const engine::Json& saved) {
  timer = engine::Read<Timer>(saved[id + "_timer"]);
  isTaken = engine::Read<Taking>(saved[id + "_reward"]).isTaken;
  activation = engine::Read<Activation>(saved[id + "_activate"]);
}

engine::Json FreeBaseReward::CreateSave() const {
  return engine::Json::Object({{id + "_timer", engine::Write(timer)},
                               {id + "_reward", engine::Write(Taking{isTaken})},
                               {id + "_activate", engine::Write(activation)}});
}

}  // namespace Tovaru::Game
