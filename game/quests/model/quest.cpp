/*
 * Joins the tasks of a quest with its conditions, its resets and its reward. An event starts the
 * tasks if the quest is on offer, may end the period, and is then counted. RunTasks moves on the
 * tasks whose phase is done and paid, and publishes the completed phase in lastPhase.
 * TryTakeRewards pays that phase and runs the tasks again, which opens the next one.
 */
#include "game/quests/model/quest.h"

#include "game/quests/periods/quest_period.h"

namespace Tovaru::Game::Quests {

namespace {
constexpr const char* kAlertShowedKey = "progress_alert_showed";
constexpr const char* kRewardSuffix = "_rewCont";
}  // namespace

// The id is declared before parts and so is built first, while made still holds its tasks.
Quest::Quest(const std::string& groupId, QuestPeriod& period, Parts made)
    : id(groupId + "_" + made.tasks.Id()), period(period), parts(std::move(made)) {
  for (const auto& task : parts.tasks.Triggers()) {
    disp += task->OnFail().Subscribe([this] { ResetTasks(); });
    // The first task that offers an action provides the one for the quest.
    if (!sourceAction) sourceAction = task->MakeSourceAction();
  }
  if (sourceAction) sourceAction->Inject(*this);
}

QuestPeriodType Quest::PeriodType() const { return period.Type(); }

int64_t Quest::GetEndTime() const { return period.Clock().EndTime(); }

std::vector<EventKey> Quest::GetProgressKeys() const {
  std::vector<EventKey> keys;
  auto collect = [&](const auto& container) {
    for (const auto& trigger : container.Triggers()) {
      for (const EventKey& key : trigger->GetProgressEvents()) {
        if (std::find(keys.begin(), keys.end(), key) == keys.end()) keys.push_back(key);
      }
    }
  };
  collect(parts.mainAvailable);
  collect(parts.tasks);
  collect(parts.resets);
  return keys;
}

std::optional<int32_t> Quest::GetMaxPhaseTasks() const {
  std::optional<int32_t> last;
  // An empty optional is less than any number, so tasks without a maximum do not count beside
  // others: none, 2 and 1 give 2.
  for (const auto& task : parts.tasks.Triggers()) last = std::max(last, task->GetMaxPhase());
  return last;
}

std::optional<int32_t> Quest::CompletedPhase() const {
  if (!parts.tasks.CheckSuccess()) return std::nullopt;
  int32_t phase = INT32_MAX;
  // The quest is only as far as its slowest task: levels 2 and 1 give phase 1.
  for (const auto& task : parts.tasks.Triggers()) phase = std::min(phase, task->Level());
  return phase;
}

// The order matters: the tasks are not started until the quest is both available and offered by
// its period.
bool Quest::TryStartTasks() { return IsMainAvailable() && period.IsOffered(*this) && parts.tasks.TryStart(); }

void Quest::Work(const QuestEvent& event) {
  if (TryStartTasks()) RunTasks(event);
}

// An event that finds the period over counts for the next one.
void Quest::OnExecute(const QuestEvent& event) {
  if (TryStartTasks() && parts.resets.TryStart()) {
    parts.resets.OnEvent(event);
    // The reset goes to the period and not to this quest alone, as its quests start over together.
    if (parts.resets.CheckSuccess()) period.ForceReset();
  }
  // Asks again whether the tasks can start, since a reset may have stopped them or changed what is
  // offered.
  Work(event);
}

void Quest::RunTasks(const QuestEvent& event) {
  // Raised before the tasks move on, so listeners still see the phase that the event counted for.
  if (parts.tasks.OnEvent(event)) updates.Raise(*this);
  CheckUpdateConfig();
  // When phase 0 is paid and phase 1 is still open, there is no completed phase and lastPhase
  // stays at 0.
  if (const auto phase = CompletedPhase()) lastPhase = QuestPhase{true, *phase};
}

// Leaves behind what is both done and paid. That also serves a last phase that the configuration has given a
// successor, and one that is reached again after a failure.
void Quest::CheckUpdateConfig() {
  // A task may land on a phase that is also done and paid, so the passes repeat until none moves.
  for (bool moved = true; moved;) {
    moved = false;
    for (const auto& task : parts.tasks.Triggers()) {
      // Unlike ||, the |= evaluates its right side each time, so one task that moves does not keep
      // the others from trying.
      moved |=
          !parts.reward->IsAllTaken() && parts.reward->IsTaken(task->Level()) && task->TryNextPhaseTask();
    }
  }
}

bool Quest::IsAvailableTakeRewards() const {
  return lastPhase.Get().isDone && !parts.reward->IsTaken(lastPhase.Get().phase);
}

std::optional<std::vector<RewardPtr>> Quest::TryTakeRewards() {
  if (!IsAvailableTakeRewards()) return std::nullopt;
  // Paying must come before RunTasks, which moves a task on only from a phase that is taken.
  auto paid = parts.reward->Take(lastPhase.Get().phase, GetMaxPhaseTasks().value_or(0));
  RunTasks({});  // what the task has left over may complete its next phase
  takes.Raise(*this);
  return paid;
}

// The new attempt begins at once: a task that has not started would hear no events.
void Quest::ResetTasks() {
  parts.tasks.ForceReset();
  parts.tasks.TryStart();
  // Raised last, so listeners find the tasks already reset.
  failures.Raise(*this);
}

void Quest::ResetProgress() {
  // Otherwise a phase completed anew after the reset would pass for one that was completed at
  // load.
  phaseAtLoad.reset();
  parts.mainAvailable.ForceReset();
  parts.tasks.ForceReset();
  parts.reward->Reset();
  lastPhase = QuestPhase{};
  isProgressAlertShowed = false;
}

void Quest::ForceReset() {
  ResetProgress();
  // The reset triggers are cleared only here; ResetProgress leaves them as they are.
  parts.resets.ForceReset();
}

engine::Json Quest::CreateSave(bool withShared) const {
  return engine::Json::Object(
      {{parts.mainAvailable.Id(), parts.mainAvailable.CreateSave(withShared)},
       {parts.taskAvailableId, period.SaveDraw(*this, parts.taskAvailableId, withShared)},
       {parts.tasks.Id(), parts.tasks.CreateSave(withShared)},
       {parts.resets.Id(), parts.resets.CreateSave(withShared)},
       {id + kRewardSuffix, parts.reward->CreateSave()},
       {kAlertShowedKey, isProgressAlertShowed}});
}

void Quest::LoadSave(const engine::Json& node) {
  parts.mainAvailable.LoadSave(node[parts.mainAvailable.Id()]);
  period.LoadDraw(node[parts.taskAvailableId], parts.taskAvailableId);
  parts.tasks.LoadSave(node[parts.tasks.Id()]);
  parts.resets.LoadSave(node[parts.resets.Id()]);
  parts.reward->LoadSave(node[id + kRewardSuffix], GetMaxPhaseTasks());
  isProgressAlertShowed = node[kAlertShowedKey].AsBool();

  // Only notes where the save stood. lastPhase is not set here but at the next RunTasks, and
  // WasCompletedAtLoad then tells an old completion from a new one.
  phaseAtLoad = CompletedPhase();
  for (const auto& task : parts.tasks.Triggers()) {
    // One task that was saved beyond its last phase is enough to finish the reward of the whole
    // quest.
    if (task->IsBeyondLastPhase()) parts.reward->Finish();
  }
}

}  // namespace Tovaru::Game::Quests
