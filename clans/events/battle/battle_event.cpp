/*
 * Keeps one clan battle in step with the server and pays its two rewards. A new id, next time or
 * running flag forces a synchronization, which loads the battle, then its leaders, and at the end
 * tells the listeners. The loaded battle, the order of the leaders and the saved ids of rewards
 * already taken decide together whether the event is in process and what may still be claimed.
 */
#include "clans/events/battle/battle_event.h"

#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"

namespace Tovaru::Clans {

using engine::Json;

namespace {
constexpr int64_t kSynchronizationPeriod = 120;
}

std::string BattleEvent::Defaults::GetAdditionalString(const std::string& key, std::string otherwise) const {
  const auto at = additionalInfo.find(key);
  return at == additionalInfo.end() ? otherwise : at->second;
}

float BattleEvent::Defaults::GetAdditionalFloat(const std::string& key, float otherwise) const {
  const auto at = additionalInfo.find(key);
  return at == additionalInfo.end() ? otherwise : Json(at->second).AsFloat(otherwise);
}

bool BattleEvent::EventInProcess() const {
  const int64_t now = ActualTime();
  if (battle && battle->IsOnProcess(now)) return true;
  // An ended battle keeps the event in process until its clan reward and, for a player on a prize
  // place, the top reward are taken.
  if (battle && battle->EndDate <= now && (!IsBattleRewardTaken(battle->Id()) || CanTakeTopReward()))
    return true;
  if (nextBattleTime < 0) return false;
  const int64_t wait = nextBattleTime - now;
  // With timeToAlert 3600, a wait of 3500 seconds is near enough and one of 4000 is not. Once the
  // time has come, this holds only while no battle is reported as running.
  return wait < 1 ? !haveBattle : double(defaults.timeToAlert) >= double(wait);
}

void BattleEvent::StopEvent() {
  // Must go before the base call, whose listeners ask EventInProcess again and would still see the
  // old battle.
  battle = nullptr;
  ClanEvent::StopEvent();
}

void BattleEvent::FromJson(const Json& section) {
  if (section.IsObject()) saved = engine::Read<Saved>(section);
}

// ---- Keeping up with the server ----

void BattleEvent::UpdateBattleData(int64_t id, int64_t nextTime, bool isRunning) {
  const bool isSame = id == battleId && nextTime == nextBattleTime && isRunning == haveBattle;
  // Unchanged data is still asked for again while its battle has not been loaded.
  if (isSame && battle && battle->Id() == id) return;
  battleId = id;
  nextBattleTime = nextTime;
  haveBattle = isRunning;
  SynchronizeBattle(true);
}

void BattleEvent::SynchronizeBattle(bool force) {
  if (onSynchronize || (!force && TotalTime() < nextSynchronizationTime)) return;
  Synchronize().Forget();
}

engine::Task<> BattleEvent::Synchronize() {
  // Set before StopEvent, whose listeners may come back to SynchronizeBattle.
  onSynchronize = true;
  if (battle && battle->Id() != battleId) StopEvent();
  AsyncResult result = co_await LoadBattle();
  if (result.Success()) result = co_await LoadLeaders();
  onSynchronize = false;
  synchronizeFailed = !result.Success();
  // The flag outlives a failure, such as leaders that did not load, so the next success still
  // tells of the battle.
  if (result.Success() && std::exchange(needNotify, false)) InvokeEventStateChanged();
  finished.Raise();
}

Outcome BattleEvent::LoadBattle() {
  if (battleId >= 1 || nextBattleTime >= 1) {
    const AsyncResultOf<Json> reply = co_await core.Connection().GetBattleInfo(battleId);
    if (!reply.Success()) co_return reply;
    if (!battle) {
      battle = std::make_shared<Clans::Battle>(reply.Result["battle"]);
      needNotify = true;
    } else if (!battle->Update(reply.Result["battle"])) {
      co_return Refusal("Parse server answer error");
    }
  } else if (std::exchange(battle, nullptr)) {
    needNotify = true;
  }
  // A failed request returns earlier and leaves the former time as it was.
  nextSynchronizationTime = TotalTime() + kSynchronizationPeriod;
  if (battle && ActualTime() >= battle->EndDate) battle->FinalBattleDataWasLoaded = true;
  co_return {};
}

Outcome BattleEvent::LoadLeaders() {
  if (battleId < 0 || (!battle && battleId < 1)) {
    leaderTop.clear();
    co_return {};
  }
  const AsyncResultOf<std::vector<UserPtr>> reply = co_await core.Connection().GetBattleTopUsers(battleId);
  if (!reply.Success()) co_return reply;
  leaderTop = reply.Result;
  SortByBattleScore(leaderTop);
  core.LoadPlayersAsync(leaderTop).Forget();
  co_return {};
}

// ---- Rewards ----

void BattleEvent::TakeBattleReward() {
  const IState& state = core.State();
  if (!battle || IsBattleRewardTaken(battle->Id()) || !state.Clan()) return;
  const auto own = std::ranges::find(battle->ClansData(), state.Clan()->Id, &BattleClanData::id);
  if (own == battle->ClansData().end()) return;
  // The place is the clan's index in ClansData plus 1, so the first clan gets 1.
  state.Game()->GiveClanBattleReward(int32_t(own - battle->ClansData().begin()) + 1);
  saved.lastTakenRewardBattleId = battle->Id();
  SynchronizeBattle(true);
}

int32_t BattleEvent::TakeRewardPosition() const {
  const auto own = std::ranges::find_if(
      leaderTop, [this](const UserPtr& user) { return core.State().IsCurrentUser(user.get()); });
  return own == leaderTop.end() ? -1 : int32_t(own - leaderTop.begin()) + 1;
}

engine::Task<> BattleEvent::TakeTopReward() {
  if (isClaiming || !CanTakeTopReward()) co_return;
  // Both are read before the request, since a synchronization may replace the battle and the
  // leaders while it waits.
  const int32_t position = TakeRewardPosition();
  const int64_t id = battle->Id();
  isClaiming = true;
  const AsyncResultOf<bool> reply = co_await core.Connection().GrabBattleReward(core.State().User()->Id, id);
  isClaiming = false;
  if (reply.Success()) {
    saved.lastTakenTopRewardId = std::max(saved.lastTakenTopRewardId, id);  // a no is final too
    if (reply.Result) core.State().Game()->GiveClanTopReward(position);
  } else {
    LogFailure("TakeTopReward", reply);
  }
  finished.Raise();
}

}  // namespace Tovaru::Clans
