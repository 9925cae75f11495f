/*
 * Narrows a period's quests down to those offered, each step working on all quests or on what the
 * step before let through. The picking steps keep the ids of their choice in takeQuests, and while
 * that is not empty they look the ids up again and remember no new choice. Load fills it from a
 * save, and ForceReset empties it to permit a new draw.
 */
#include "game/quests/periods/quest_filters.h"

#include <set>

#include "engine/core/random.h"
#include "game/quests/model/quest.h"

namespace Tovaru::Game::Quests {

namespace {

constexpr const char *kIsTake = "isTake", *kPicks = "array";

QuestList Available(QuestList quests) {
  std::erase_if(quests, [](const Quest* quest) { return !quest->IsMainAvailable(); });
  return quests;
}

size_t AnyIndexOf(const QuestList& quests) {
  // Needs a list that is not empty, which both callers check first.
  return size_t(The<engine::Random>().Range(0, int32_t(quests.size())));
}

QuestList PickDifferent(QuestList candidates, int32_t count) {
  QuestList picks;
  while (std::ssize(picks) < count && !candidates.empty()) {
    const auto picked = candidates.begin() + ptrdiff_t(AnyIndexOf(candidates));
    picks.push_back(*picked);
    // Taking it out of this copy keeps a quest from being picked twice, so a short list yields
    // fewer than count.
    candidates.erase(picked);
  }
  return picks;
}

QuestList FillUp(QuestList picks, const QuestList& candidates, int32_t count) {
  constexpr int32_t kMostPicks = 10000;  // repeats show nothing, so a wild count need not be followed
  while (std::ssize(picks) < std::min(count, kMostPicks) && !candidates.empty()) {
    picks.push_back(candidates[AnyIndexOf(candidates)]);
  }
  return picks;
}

QuestList FirstOfEachType(const QuestList& candidates) {
  QuestList kept;
  std::set<QuestTriggerType> types;
  for (Quest* quest : Available(candidates)) {
    const auto& tasks = quest->Tasks().Triggers();
    auto isTaken = [&](const auto& task) { return types.contains(task->TriggerType()); };
    // One type already seen is enough to leave the quest out, so the order of the candidates
    // decides who gets in. The types are added only after this check, so a quest may have two
    // tasks of the same type.
    if (std::any_of(tasks.begin(), tasks.end(), isTaken)) continue;
    for (const auto& task : tasks) types.insert(task->TriggerType());
    kept.push_back(quest);
  }
  return kept;
}

}  // namespace

QuestList CheckPossibleQuestFilter::GetFilterQuest(const QuestList& all, const QuestList* passed) {
  QuestList possible;
  TaskDemands demands;
  for (Quest* quest : Available(passed ? *passed : all)) {
    const auto& tasks = quest->Tasks().Triggers();
    auto isPossible = [&](const auto& task) {
      // Once the last phase is done, the quest stays in and its tasks are not asked.
      return quest->GetLastPhase().Get().isDone || task->IsPossible(demands);
    };
    if (std::any_of(tasks.begin(), tasks.end(), isPossible)) possible.push_back(quest);
  }
  return possible;
}

QuestList PickingQuestFilter::Picked(const QuestList& all) const {
  QuestList picks;
  for (const std::string& id : takeQuests) {
    const auto at =
        std::find_if(all.begin(), all.end(), [&](const Quest* quest) { return quest->Id() == id; });
    // The picks keep the order of takeQuests and may come out empty, which IsLost relies on.
    if (at != all.end()) picks.push_back(*at);
  }
  return picks;
}

QuestList PickingQuestFilter::Remember(QuestList picks) {
  takeQuests.clear();
  for (const Quest* quest : picks) takeQuests.push_back(quest->Id());
  return picks;
}

void PickingQuestFilter::Save(engine::Json& node, const std::string& id, const Quest& quest,
                              bool withShared) const {
  engine::Json& own = node.At(id + suffix);
  // Each quest notes whether it was picked, but Load reads only the list, which is written with
  // the shared part.
  own.Set(kIsTake, std::find(takeQuests.begin(), takeQuests.end(), quest.Id()) != takeQuests.end());
  if (withShared) own.Set(kPicks, engine::Write(takeQuests));
}

void PickingQuestFilter::Load(const engine::Json& node, const std::string& id) {
  if (HasPicked()) return;  // every group has a copy
  for (const engine::Json& pick : node[id + suffix][kPicks].AsList()) takeQuests.push_back(pick.AsText());
}

QuestList LimitTaskTypeDailyQuestTrigger::GetFilterQuest(const QuestList& all, const QuestList* passed) {
  if (HasPicked()) return Picked(all);
  // Without a step before, the configured order decides which quest keeps a type; below, the
  // shuffle leaves that to chance.
  if (!passed) return Remember(FirstOfEachType(all));
  QuestList shuffled = *passed;
  The<engine::Random>().Shuffle(shuffled);
  QuestList kept = Remember(FirstOfEachType(shuffled));
  // Nothing is kept only if none of the passed quests is available. Then takeQuests stays empty,
  // and the next call chooses again.
  return kept.empty() ? shuffled : kept;
}

QuestList RandomDailyLimitQuestTrigger::GetFilterQuest(const QuestList& all, const QuestList* passed) {
  if (HasPicked()) return Picked(all);
  // Passed quests are drawn without repeats; if there are none, the draw is among all available
  // ones and may repeat.
  return Remember(passed ? PickDifferent(*passed, questLimit) : FillUp({}, Available(all), questLimit));
}

QuestList RandomLimitQuestTrigger::GetFilterQuest(const QuestList& all, const QuestList*) {
  const QuestList candidates = Available(all);
  if (!HasPicked()) Remember(PickDifferent(candidates, questLimit));
  // With a limit of 5 and 3 candidates, 3 ids are remembered and 2 repeats are added to the
  // returned list alone.
  return FillUp(Picked(all), candidates, questLimit);
}

}  // namespace Tovaru::Game::Quests
