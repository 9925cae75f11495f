/*
 * Decides when a quest may start over, by the clock of its period or by its rewards being taken.
 * The time triggers start, shift, save and restore a PeriodClock that they hold by reference, so
 * they keep no times of their own.
 */
#include "game/quests/periods/reset_triggers.h"

namespace Tovaru::Game::Quests {

using engine::Json;

namespace {
constexpr const char *kStartTime = "start_time", *kEndTime = "end_time", *kIsStart = "is_start";
}

bool TimeQuestTrigger::TryStartTrigger() {
  // A clock that already runs is left alone, or a later start would push back the end.
  if (!clock.IsRunning()) clock.Start();
  return true;
}

bool TimeQuestTrigger::OnEventTrigger(const QuestEvent& event) {
  clock.Skip(event);
  return false;
}

Json TimeQuestTrigger::CreateSave(bool) const {
  return Json::Object(
      {{kEndTime, clock.EndTime()}, {kStartTime, clock.StartTime()}, {kIsStart, clock.IsRunning()}});
}

void TimeQuestTrigger::LoadSave(const Json& node) {
  if (node[kIsStart].AsBool()) clock.Restore(node[kStartTime].AsLong(), node[kEndTime].AsLong());
}

DailyTimeQuestTrigger::DailyTimeQuestTrigger(std::string id, PeriodClock& clock)
    : TimeQuestTrigger(std::move(id), clock) {
  if (!clock.IsRunning()) clock.Start();
}

Json DailyTimeQuestTrigger::CreateSave(bool withShared) const {
  // The times are written where shared data is asked for. Elsewhere the object stays empty.
  if (!withShared) return Json::Object();
  return Json::Object({{kEndTime, clock.EndTime()}, {kStartTime, clock.StartTime()}});
}

void DailyTimeQuestTrigger::LoadSave(const Json& node) {
  clock.Restore(node[kStartTime].AsLong(), node[kEndTime].AsLong());
}

bool TakeRewardQuestTrigger::TryStartTrigger() {
  isReset = false;
  return reward.IsAllTaken();
}

}  // namespace Tovaru::Game::Quests
