/*
 * Turns battle and currency events into progress for the tasks of quests. An Advance looks at one
 * event, adds to the count or raises it, and returns whether the event mattered to the task. Some
 * tasks also take in records from before they began, so their count can move on an event of
 * another kind. Tasks with a state of their own save it next to that of CountingTask and read it
 * only if the base could be read.
 */
#include "game/quests/tasks/battle_tasks.h"

namespace Tovaru::Game::Quests {

namespace {

constexpr const char *kLocationKey = "loc_idx", *kTakeRecordKey = "is_take_record";

std::vector<EventKey> EventsOf(uint32_t sources) {
  // The sources are bits, so a task may listen to the mine, the battles or both.
  std::vector<EventKey> events;
  if (sources & kMine) events.push_back(EventKeys::takeCurrencyMine);
  if (sources & kBattles) events.push_back(EventKeys::takeBattleCurrency);
  return events;
}

}  // namespace

bool StorylineKillTask::TryStartTrigger() {
  // A negative index means that no location is chosen yet. One that was loaded or chosen before
  // stays, even when the player has moved on.
  if (locationIndex < 0) locationIndex = host.NextLocation();
  return true;
}

bool StorylineKillTask::Hears(const QuestEvent& event) const {
  // The end of a battle is let through even if the host no longer sees a battle running.
  return host.BattleLocation() >= locationIndex && (host.IsBattle() || event.key == EventKeys::endBattle);
}

bool StorylineKillTask::Advance(const QuestEvent& event) {
  using namespace EventArgsKeys::KillEnemy;
  if (event.key != EventKeys::killEnemy || (counted == Enemies::Bosses && !event.Has(isBoss, true)))
    return false;
  const int32_t kills = event.Last(count, 0);
  Add(kills);
  // For bosses the event itself matters, even with a count of 0. Other kills need a count above 0.
  return kills > 0 || counted == Enemies::Bosses;
}

void StorylineKillTask::StartOver() {
  CountingTask::StartOver();
  // The next start then takes the location the player has reached by that time.
  locationIndex = -1;
}

std::string StorylineKillTask::GetDescription(std::string_view language) const {
  // At the last location there is no range to name, so the text for a single location is used.
  // Otherwise index 3 with a last index of 9 is shown as 4 and 10.
  const bool isLast = locationIndex == host.LastLocation();
  // The player knows the locations by their numbers, which begin at 1.
  const std::string where =
      Text(isLast ? "QUEST_IN_LOCATION" : "QUEST_IN_LOCATIONS",
           {std::to_string(locationIndex + 1), std::to_string(host.LastLocation() + 1)}, language);
  return Text(kind.text, {where, Pretty(target), Pretty(battleCount)}, language);
}

void StorylineKillTask::Write(engine::Json& node) const {
  CountingTask::Write(node);
  node.Set(kLocationKey, locationIndex);
}

bool StorylineKillTask::Read(const engine::Json& node) {
  if (!CountingTask::Read(node)) return false;
  locationIndex = node[kLocationKey].AsInt();
  return true;
}

bool ModeKillTask::Advance(const QuestEvent& event) {
  using namespace EventArgsKeys::KillEnemy;
  if (event.key != EventKeys::killEnemy || !host.IsBattle() || !IsMode(event, battleMode)) return false;
  if (counted == Enemies::Bosses && !event.Last(isBoss, false)) return false;
  const int32_t kills = event.Last(count, 0);
  Add(kills);
  return kills > 0;
}

// A phase may begin with its battles used up. Unless bosses are asked for, the one that runs can still save
// it.
bool ModeKillTask::CanFailAt(const QuestEvent& event) const {
  return counted == Enemies::Bosses || event.key != EventKeys::killEnemy || !host.IsBattle();
}

bool BestWaveTask::Advance(const QuestEvent& event) {
  using namespace EventArgsKeys::CompleteWave;
  // The record is taken in before the battle is checked, so it counts outside of battles too,
  // though the result is then false.
  const bool raised = RaiseTo(Record());
  if (!host.IsBattle()) return false;
  if (event.key != EventKeys::completeWave) return raised;
  // Waves are numbered from 0, so wave 4 means that 5 are reached. A missing number gives -1 + 1 =
  // 0, as does another mode.
  const double reached = IsMode(event, battleMode) ? event.Last(waveNumber, -1) + 1.0 : 0;
  RaiseTo(reached);
  // A wave below the best does not matter: with control at 7, reaching 5 gives false unless the
  // record was raised just now.
  return raised || control == reached;
}

bool TotalWavesTask::Advance(const QuestEvent& event) {
  // The old record is added once, on the first event of any kind. The flag is saved, or it would
  // be added again after a restart.
  if (!std::exchange(isTakeRecord, true)) Add(Record());
  const bool counts = event.key == EventKeys::completeWave && host.IsBattle() &&
                      IsMode(event, EventArgsKeys::CompleteWave::battleMode);
  if (counts) Add(1);
  return counts;
}

void TotalWavesTask::Write(engine::Json& node) const {
  CountingTask::Write(node);
  node.Set(kTakeRecordKey, isTakeRecord);
}

bool TotalWavesTask::Read(const engine::Json& node) {
  if (!CountingTask::Read(node)) return false;
  isTakeRecord = node[kTakeRecordKey].AsBool();
  return true;
}

bool PassLocationTask::Advance(const QuestEvent& event) {
  using namespace EventArgsKeys::EndBattle;
  // Locations passed before the task began count as well, whatever the event is.
  const bool raised = RaiseTo(host.LastPassedLocation(mode));
  if (event.key != EventKeys::endBattle) return raised;
  if (IsMode(event, battleMode) && event.Has(isWon, true)) RaiseTo(event.Last(locationIndex, -1));
  // After a battle only a count that equals the target gives true, whether or not this battle
  // raised it.
  return control == target;
}

bool StartBattleCountTask::Advance(const QuestEvent& event) {
  if (event.key != EventKeys::startBattle) return false;
  Add(1);
  return true;
}

CurrencyTask::CurrencyTask(const TriggerData& data, IQuestHost& host, TaskKind kind, CurrencyType currency,
                           uint32_t sources)
    : CountingTask(data, host, kind, EventsOf(sources)), currency(currency), sources(sources) {}

bool CurrencyTask::Advance(const QuestEvent& event) {
  bool matched = false;
  // One event may bring several amounts. Those of other currencies are passed over, and the rest
  // are added up.
  auto take = [&](const CurrencyTaken& taken) {
    if (taken.currency != currency) return;
    Add(taken.amount);
    matched = true;
  };
  if (sources & kMine && event.key == EventKeys::takeCurrencyMine) {
    event.ForEach<CurrencyTaken>(EventArgsKeys::TakeCurrencyMine::currencyValue, take);
  } else if (sources & kBattles && event.key == EventKeys::takeBattleCurrency) {
    event.ForEach<CurrencyTaken>(EventArgsKeys::TakeBattleCurrency::currencyValue, take);
  }
  // The game does not say in between how much metal there is, unless the battles are counted.
  return matched && (currency != CurrencyType::Battle || Has(kLimit));
}

std::optional<double> CurrencyTask::Number(const engine::Json& value) const {
  const auto number = TryConvertItem<double>(value);
  // An empty optional compares as less than 0, so a value that is not a number is refused along
  // with the negative ones.
  return number >= 0 ? number : std::nullopt;
}

void CurrencyTask::Write(engine::Json& node) const {
  CountingTask::Write(node);
  // Set after the base has written, so that control stands under this key.
  node.Set(kind.countKey, control);
}

std::unique_ptr<IQuestExternalAction> CurrencyTask::MakeSourceAction() const {
  // Battles come first when both sources are set. The mine is opened only for a task without them.
  if (sources & kBattles) return CountingTask::MakeSourceAction();
  return std::make_unique<OpenMineScreenExternalAction>();
}

}  // namespace Tovaru::Game::Quests
