/*
 * Takes game events to the quests that listen to their key, and passes on what the quests tell
 * through events of its own. The constructor offers the manager and two battle modules, subscribes
 * to periods and quests, and then runs a first pass. Later passes follow each second in the hub. A
 * pass is an event with the null key, sent to inactive quests too.
 */
#include "game/quests/quests_manager.h"

#include "foundation/base/logger.h"
#include "game/api/time_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/quests/model/quest.h"
#include "game/quests/periods/period_names.h"
#include "game/quests/periods/quest_period.h"
#include "game/quests/quests_state.h"

namespace Tovaru::Game::Quests {

QuestsManager::QuestsManager(QuestsState& state, const ITimeManager& time) : state(state) {
  disp += DI::Offer<IQuestEvents>(this);
  disp += DI::Offer<IKillEnemyEvents>(&kills);
  disp += DI::Offer<ITakeBattleCurrencyEvents>(&battleCurrency);
  for (QuestPeriodType period : kPeriods) {
    disp += state.Period(period).OnReset().Subscribe([this, period] { resets.Raise(period); });
    for (Quest* quest : state.QuestsByPeriod(period)) Watch(*quest);
  }
  // This comes after the subscriptions, so that what the first events complete is heard and
  // reported.
  StartAppEventModule::OnEvent();
  ExecuteAllQuests();
  disp += time.OnHubSecond().Subscribe([this] { ExecuteAllQuests(); });
}

void QuestsManager::Watch(Quest& quest) {
  disp += quest.GetLastPhase().SubscribeToChanges([this, &quest](const QuestPhase& last) {
    if (!last.isDone) return;
    // A phase that was complete when loaded is still raised to the listeners, but not reported a
    // second time.
    if (!quest.WasCompletedAtLoad(last.phase)) ReportComplete(quest);
    completions.Raise(quest.PeriodType(), quest);
  });
  disp +=
      quest.OnFailPhase().Subscribe([this](Quest& failed) { failures.Raise(failed.PeriodType(), failed); });
  disp += quest.OnTakeReward().Subscribe([this](Quest& paid) { takes.Raise(paid.PeriodType(), paid); });
  disp += quest.OnUpdateProgress().Subscribe([this](Quest& advanced) { updates.Raise(advanced); });
}

void QuestsManager::ReportComplete(const Quest& quest) {
  const std::string description =
      quest.Tasks().Triggers().front()->GetDescription(AnalyticsManager::kReportLanguage);
  if (!description.empty()) state.Host().ReportQuestComplete(description);
}

// Listeners may raise further events from inside. The lists never change, so that is safe.
void QuestsManager::ExecuteQuests(bool isActiveQuest, const EventKey& key, const EventArgs& args) {
  // One serial, from 1 upwards, goes with the event to all quests it reaches.
  const QuestEvent event{key.IsEmpty() ? EventKeys::nullKey : key, args, ++lastSerial};
  for (Quest* quest : state.QuestsByKey(event.key)) {
    // With isActiveQuest set, an inactive quest is passed over before it is even tried for a
    // start.
    if ((!isActiveQuest || quest->IsActiveQuest()) && quest->TryStartQuest()) quest->OnExecute(event);
  }
}

bool QuestsManager::IsAvailableResetAds(QuestPeriodType period) const {
  return state.IsAvailableResetAds(period);
}

bool QuestsManager::ResetQuestsByAds(QuestPeriodType period) {
  if (!IsAvailableResetAds(period)) {
    DebugUtils::Warning("QuestsManager", "An ad cannot reset these quests now: " + NameOf(period));
    return false;
  }
  // A period without quests spends no pause, yet the listeners are told and the result is true.
  if (!state.QuestsByPeriod(period).empty()) {
    state.UpdateTimeResetByAds(period);
    state.Period(period).ResetByAds();
    ExecuteAllQuests();
  }
  adsResets.Raise(period);
  return true;
}

void QuestsManager::ForceResetAllQuests() {
  state.ForgetTimesResetByAds();
  for (QuestPeriodType period : kPeriods) state.Period(period).ForceReset();
}

}  // namespace Tovaru::Game::Quests
