/*
 * Measures days of play from stored times, in spans of 12 or 24 hours rather than calendar days.
 * Count first moves the stored time back by the skipped seconds, so that a skip counts as time
 * gone by, and then sees whether the phase is done or broken. StartGameDayQuestTrigger counts
 * returns; the others derive their tally from startTime. Times that are not set yet are filled in
 * by Count.
 */
#include "game/quests/tasks/day_tasks.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game::Quests {

using engine::Json;

namespace {

// Seconds in 12, 24 and 36 hours.
constexpr int64_t kHalfDay = 43200, kWholeDay = 86400, kLongestBreak = 129600;
constexpr const char *kDayText = "9_Quests/QUEST_LOGIN_INTO_GAME_DAY",
                     *kEveryDayText = "9_Quests/QUEST_LOGIN_INTO_GAME_EVERY_DAY";
constexpr const char *kStartKey = "start_time", *kLastLoginKey = "last_login", *kDaysKey = "dy_cntrl",
                     *kCompleteKey = "is_cmplt", *kClaimedKey = "takeReward", *kLevelKey = "level";

}  // namespace

bool DaysTask::ReadParameters() {
  const auto values = Parameters(1);
  const auto days = values.empty() ? std::nullopt : TryConvertItem<int32_t>(values[0]);
  // Never negative: the clamp in StartGameDayQuestTrigger::Read has it as the upper bound above 0.
  maxDays = std::max(0, days.value_or(0));
  return days >= 0;
}

double DaysTask::FullDaysSince(int64_t start, int64_t dayLength) const {
  // With a start 100000 seconds ago, days of 43200 give 2 and days of 86400 give 1. A start that
  // is not set gives 0, not the whole age of the clock.
  return start == 0 ? 0 : std::floor((double(Now()) - double(start)) / double(dayLength));
}

StartGameDayQuestTrigger::StartGameDayQuestTrigger(const TriggerData& data, IQuestHost& host)
    : DaysTask(data, host, kDayText) {}

bool StartGameDayQuestTrigger::Count(const QuestEvent& event) {
  lastLogin -= event.SkippedSeconds();
  if (lastLogin < 1) lastLogin = Now();
  // Visits in between leave lastLogin alone, so they do not put off the next return that counts.
  // Exactly 43200 seconds are not enough, 43201 are.
  if (!event.IsLook() && IsLongerAgo(lastLogin, kHalfDay)) {
    ++dayControl;
    lastLogin = Now();
  }
  return dayControl >= maxDays && !std::exchange(isCompletionTold, true);
}

void StartGameDayQuestTrigger::StartOver() {
  dayControl = 0;
  lastLogin = 0;
  isCompletionTold = false;
}

void StartGameDayQuestTrigger::Write(Json& node) const {
  node.Set(kLastLoginKey, lastLogin).Set(kDaysKey, dayControl);
}

bool StartGameDayQuestTrigger::Read(const Json& node) {
  if (!node.Has(kLevelKey)) return false;
  lastLogin = node[kLastLoginKey].AsLong();
  // Older saves have only the time at which the task began.
  const int64_t oldStart = lastLogin == 0 ? std::max<int64_t>(0, node[kStartKey].AsLong()) : 0;
  // Half days since the start stand in for returns, but no more than the phase asks for: 5 spans
  // at a target of 3 give 3. So maxDays must be known before this runs.
  const double oldDays = std::clamp<double>(FullDaysSince(oldStart, kHalfDay), 0, maxDays);
  dayControl = TryConvertItem<double>(node[kDaysKey]).value_or(oldDays);
  return true;
}

StartGameEveryDayQuestTrigger::StartGameEveryDayQuestTrigger(const TriggerData& data, IQuestHost& host)
    : DaysTask(data, host, kEveryDayText) {}

DaysTask::Tally StartGameEveryDayQuestTrigger::GetTally() const {
  return {FullDaysSince(startTime, kHalfDay), double(maxDays)};
}

// Time gone by is no success on its own; Count has to see it first and set isComplete.
TriggerTaskResult StartGameEveryDayQuestTrigger::Verdict() const {
  if (isComplete) return TriggerTaskResult::Success;
  return IsLongerAgo(lastLogin, kLongestBreak) ? TriggerTaskResult::Reset : TriggerTaskResult::Skip;
}

bool StartGameEveryDayQuestTrigger::Count(const QuestEvent& event) {
  if (startTime == 0) startTime = Now();
  startTime -= event.SkippedSeconds();
  if (event.IsLook()) return false;
  // The absence is judged before lastLogin is renewed, or it would never show. A look has left by
  // now, so it neither fails the task nor ends an absence.
  if (Verdict() == TriggerTaskResult::Reset) {
    DebugUtils::Log(Id(), "failed");
    OnFailed();
    return false;
  }
  lastLogin = Now();
  return DaysTask::Verdict() == TriggerTaskResult::Success && !std::exchange(isComplete, true);
}

void StartGameEveryDayQuestTrigger::StartOver() {
  // LeavePhase comes here too, so spans beyond the target are not carried over.
  startTime = lastLogin = Now();
  isComplete = false;
}

void StartGameEveryDayQuestTrigger::Write(Json& node) const {
  node.Set(kStartKey, startTime).Set(kLastLoginKey, lastLogin).Set(kCompleteKey, isComplete);
}

bool StartGameEveryDayQuestTrigger::Read(const Json& node) {
  if (!node.Has(kLevelKey)) return false;
  startTime = node[kStartKey].AsLong();
  // Older saves did not follow absences, so theirs is forgiven.
  lastLogin = node.Has(kCompleteKey) ? node[kLastLoginKey].AsLong() : 0;
  isComplete = node[kCompleteKey].AsBool();
  return true;
}

LoginIntoGameDayQuestTrigger::LoginIntoGameDayQuestTrigger(const TriggerData& data, IQuestHost& host)
    : DaysTask(data, host, kDayText) {}

// Its phases are the days of one target, so they need no entries of their own.
bool LoginIntoGameDayQuestTrigger::ReadParameters() {
  // The early true leaves maxDays as it was.
  return (level != 0 && Parameters(1).empty()) || DaysTask::ReadParameters();
}

DaysTask::Tally LoginIntoGameDayQuestTrigger::GetTally() const {
  return {FullDaysSince(startTime, kWholeDay), double(maxDays)};
}

bool LoginIntoGameDayQuestTrigger::Count(const QuestEvent& event) {
  if (startTime == 0) startTime = Now();
  startTime -= event.SkippedSeconds();
  // Verdict is virtual, so the task below brings in its own rule. Level 0 needs one full day and
  // level 2 needs three, all from the same startTime. Unlike in the tasks above, this is true
  // again at later events while the phase stays done.
  return Verdict() == TriggerTaskResult::Success;
}

void LoginIntoGameDayQuestTrigger::Write(Json& node) const {
  node.Set(kStartKey, startTime).Set(kClaimedKey, level);
}

bool LoginIntoGameDayQuestTrigger::Read(const Json& node) {
  if (!node.Has(kLevelKey)) return false;
  startTime = node[kStartKey].AsLong();
  level = node[kClaimedKey].AsInt(-1);
  return true;
}

LoginIntoGameEveryDayQuestTrigger::LoginIntoGameEveryDayQuestTrigger(const TriggerData& data,
                                                                     IQuestHost& host)
    : LoginIntoGameDayQuestTrigger(data, host, kEveryDayText) {}

TriggerTaskResult LoginIntoGameEveryDayQuestTrigger::Verdict() const {
  // The absence goes first: even with enough days behind it, a phase is reset after more than 24
  // hours.
  return IsLongerAgo(lastLogin, kWholeDay) ? TriggerTaskResult::Reset
                                           : LoginIntoGameDayQuestTrigger::Verdict();
}

bool LoginIntoGameEveryDayQuestTrigger::Count(const QuestEvent& event) {
  if (lastLogin < 1 || event.key == EventKeys::startApp) lastLogin = Now();
  if (LoginIntoGameDayQuestTrigger::Count(event)) return true;
  // A false from the inherited Count can mean still waiting or failed, so the verdict is asked
  // once more to tell them apart.
  if (Verdict() == TriggerTaskResult::Reset) OnFailed();
  return false;
}

void LoginIntoGameEveryDayQuestTrigger::Write(Json& node) const {
  LoginIntoGameDayQuestTrigger::Write(node);
  node.Set(kLastLoginKey, lastLogin);
}

bool LoginIntoGameEveryDayQuestTrigger::Read(const Json& node) {
  if (!LoginIntoGameDayQuestTrigger::Read(node)) return false;
  lastLogin = node[kLastLoginKey].AsLong();
  return true;
}

}  // namespace Tovaru::Game::Quests
