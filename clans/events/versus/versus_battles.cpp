/*
 * Takes an attack from the server's leave to its result. StartBattle has a battle id registered
 * and hands the fight to the game module, SendBattleFinished opens a deal for the result and
 * reports it, and ConfirmBattleEnd runs the starter's callback and loads the map again. The
 * unanswered id, the locks and the last result are kept in the event's state, while the flags and
 * the callback live only in this object.
 */
#include "clans/events/versus/versus_battles.h"

#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "clans/events/versus/versus_event.h"
#include "engine/core/wait.h"
#include "foundation/base/guid.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

using engine::Json;

// The list holds the time at which a lock ends. A win at 1000 with a delay of 60 stores 1060, so
// 40 seconds are left at 1020 and 0 from 1060 on.
int64_t VersusBattles::LockLeft(int32_t pointId) const {
  const auto& locks = state.Info->BattleDelayTimerList;
  const auto lock = locks.find(pointId);
  return lock == locks.end() ? 0 : std::max<int64_t>(0, lock->second - TotalTime());
}

Outcome VersusBattles::StartBattle(int32_t pointId, Block<> onEnd, bool canDecreaseEnergy) {
  if (!event.IsAtWork()) co_return event.Disabled();
  if (loadBattle) co_return Refusal();  // it would cost energy, and find the field taken
  loadBattle = true;
  // One whose answer was lost is asked for again: the server knows it, and takes no second energy.
  const std::string unanswered = state.Info->UnansweredBattle;
  const std::string battleId = unanswered.empty() ? GuidUtils::Generate() : unanswered;
  state.Info->UnansweredBattle = battleId;
  AsyncResult reply(GameCore::kUnsavedDeal, {});
  // The id has to be on disk before the server hears of it, or a restart would lose the id of a
  // battle that may already have cost energy. If saving fails, nothing is sent.
  const bool isSaved = co_await GameCore::SaveToDisk();
  if (isSaved)
    reply = co_await event.Core().Connection().VersusEventBattleStart(event.PlayerId(), battleId,
                                                                      canDecreaseEnergy);
  loadBattle = false;
  // The id is kept only while the outcome is unknown. After a clear answer the next start must
  // make a new one.
  if (!MayHaveWorked(reply)) state.Info->UnansweredBattle = "";
  SaveNow();  // who is killed in the battle has had it
  if (!reply.Success()) {
    LogFailure("VersusEvent StartBattle", reply);
    co_return reply;
  }
  battleStarted = true;
  endBattle = std::move(onEnd);
  if (event.GameModule()) event.GameModule()->TryStartBattle(pointId, battleId, event.GeneratedState());
  co_return {};
}

engine::Task<> VersusBattles::SendBattleFinished(int32_t pointId, std::string battleId, bool win,
                                                 int32_t score) {
  constexpr float kSecondsUntilRepeat = 10;
  if (!event.IsAtWork()) co_return void(event.Disabled());
  if (!event.EventInProcess())  // its stars come too late
    co_return ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("TQGC_CLAN_VERSUS_ENDED"));
  if (win) state.Info->BattleDelayTimerList[pointId] = TotalTime() + event.Config().BattleDelayTimer;
  const AsyncResultOf<Deal> deal = co_await event.Core().Deals().Open(
      DealKind::Battle,
      Json::Object({{"battle", battleId}, {"point", pointId}, {"is_won", win}, {"score", score}}));
  if (!deal.Success()) co_return;
  AsyncResult told = co_await ReportBattle(deal.Result);
  // The first report is not counted: with a RepeatCounter of 3 there are up to four, 10 seconds
  // apart. They carry the same deal id, and stop once the outcome is clear or the event is over.
  for (int32_t repeats = 0;
       MayHaveWorked(told) && repeats < event.Config().RepeatCounter && event.EventInProcess(); ++repeats) {
    co_await engine::DelayUnscaled(kSecondsUntilRepeat);
    told = co_await ReportBattle(deal.Result);
  }
}

// Also the handler for deals of the kind Battle, so it takes all it needs from the terms of the
// deal and nothing from a running battle.
Outcome VersusBattles::ReportBattle(Deal deal) {
  const int32_t point = deal.terms["point"].AsInt();
  const bool isWon = deal.terms["is_won"].AsBool();
  ClanCore& core = event.Core();
  const AsyncResultOf<Json> reply = co_await core.Connection().VersusEventBattleFinish(
      event.PlayerId(), deal.terms["battle"].Text(), isWon, point, deal.terms["score"].AsInt(), deal.id);
  if (!reply.Success()) LogFailure("VersusEvent ReportBattle", reply);
  if (MayHaveWorked(reply)) co_return core.Deals().Leave(deal, reply);
  co_return core.Deals().Settle(deal, reply, [&] {
    state.Info->LastAttackedPointStatus = {point, isWon};
    state.Info->NeedToShowStars = isWon;
    event.TakeEnergy(reply.Result);
    core.CheckCounters();
  });
}

Outcome VersusBattles::ConfirmBattleEnd() {
  battleStarted = false;
  // The callback is taken out before it is called, so it runs once, and a battle that it starts
  // can store its own.
  DelegateUtils::SafeInvoke(std::exchange(endBattle, {}));
  const AsyncResult result = co_await event.GetMainInfo();
  if (result.Success() && event.GameModule()) event.GameModule()->BattleEndConfirmSuccess(*event.Data());
  co_return result;
}

}  // namespace Tovaru::Clans
