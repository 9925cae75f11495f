/*
 * Counts events towards a target, with an optional limit of battles and an optional battle mode.
 * Parameters come first, since target, battleCount and mode decide everything after. Count then
 * passes an event to the derived Hears and Advance, which move control, and Verdict weighs control
 * against the target and controlBattle against the limit. The steps here keep control at lowest or
 * above.
 */
#include "game/quests/tasks/counting_task.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game::Quests {

namespace {

constexpr const char* kBattlesKey = "battle_control";

// A limit needs the ends of battles. They go last, so the task's own key stays in front.
std::vector<EventKey> WithBattleEnds(std::vector<EventKey> events, const TaskKind& kind) {
  if (kind.values & kLimit) events.push_back(EventKeys::endBattle);
  return events;
}

}  // namespace

CountingTask::CountingTask(const TriggerData& data, IQuestHost& host, TaskKind kind,
                           std::vector<EventKey> events)
    : ProgressQuestsTrigger(data, host, WithBattleEnds(std::move(events), kind)), kind(kind) {}

std::optional<double> CountingTask::Number(const engine::Json& value) const {
  const auto number = TryConvertItem<int64_t>(value);
  // An empty optional compares as less than 0, so what does not convert and what is negative both
  // give none.
  return number >= 0 ? std::optional(double(*number)) : std::nullopt;
}

bool CountingTask::SetTarget(const engine::Json& value) {
  const auto number = Number(value);
  target = number.value_or(0);
  return number.has_value();
}

bool CountingTask::ReadParameters() {
  // The order is target, battles, mode, without those that the kind lacks. The mode is thus
  // values[1] without a limit and values[2] with one.
  const auto values = Parameters(1 + Has(kLimit) + Has(kMode));
  if (values.empty() || !SetTarget(values[0])) return false;
  const auto battles = Has(kLimit) ? Number(values[1]) : 0;
  const auto type = Has(kMode) ? TryConvertItem<int32_t>(values.back()) : 0;
  battleCount = battles.value_or(0);
  mode = BattleType(type.value_or(0));
  return battles && type;
}

void CountingTask::Add(double amount) {
  // NaN would pass through the clamp and spoil the count for good. A sum that overflows ends at
  // the largest double.
  if (std::isfinite(amount))
    control = std::clamp(control + amount, lowest, std::numeric_limits<double>::max());
}

bool CountingTask::RaiseTo(double value) { return std::exchange(control, std::max(control, value)) < value; }

bool CountingTask::Count(const QuestEvent& event) {
  if (!Hears(event)) return false;
  // Advance goes before the limit, so an event that reaches the target and uses up the battles is
  // a success.
  const bool hasProgress = Advance(event);
  if (!Has(kLimit)) return hasProgress;

  if (event.key == EventKeys::endBattle &&
      (!Has(kMode) || IsMode(event, EventArgsKeys::EndBattle::battleMode))) {
    ++controlBattle;
  }
  if (!CanFailAt(event) || Verdict() != TriggerTaskResult::Reset) return hasProgress;
  DebugUtils::Log(Id(), std::to_string(controlBattle));
  OnFailed();
  return false;
}

TriggerTaskResult CountingTask::Verdict() const {
  if (control >= target) return TriggerTaskResult::Success;
  // With a limit of 3, the third end fails a task with a mode (3 > 2), and the fourth one without
  // (4 > 3).
  const double allowedEnds = Has(kMode) ? battleCount - 1 : battleCount;
  return Has(kLimit) && double(controlBattle) > allowedEnds ? TriggerTaskResult::Reset
                                                            : TriggerTaskResult::Skip;
}

// A count of 12 at a target of 10 begins the next phase with 2, so target must still be that of
// the phase being left.
void CountingTask::LeavePhase() { control = std::max(lowest, control - target); }

void CountingTask::StartOver() {
  control = lowest;
  controlBattle = 0;
}

std::string CountingTask::GetDescription(std::string_view language) const {
  return Text(kind.text, {Pretty(target), Pretty(battleCount)}, language);
}

std::string CountingTask::ModeDescription(BattleType described, std::string_view language) const {
  // Each of these tasks is worded for one mode. Set to another, it counts all the same and shows a marker.
  if (mode != described) return "not_found_localization";
  const int64_t shownTarget = engine::Saturate<int64_t>(GetTally().target);
  return Text(kind.text, {shownTarget, engine::Saturate<int64_t>(battleCount)}, language);
}

void CountingTask::Write(engine::Json& node) const {
  node.Set(kind.countKey, engine::Saturate<int64_t>(control));
  if (Has(kLimit)) node.Set(kBattlesKey, controlBattle);
}

bool CountingTask::Read(const engine::Json& node) {
  if (!node.Has(kind.countKey)) return false;
  control = std::max(lowest, TryConvertItem<double>(node[kind.countKey]).value_or(lowest));
  controlBattle = std::max(0, node[kBattlesKey].AsInt());
  return true;
}

}  // namespace Tovaru::Game::Quests
