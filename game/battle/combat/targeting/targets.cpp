#include "game/battle/combat/targeting/targets.h"

#include <numeric>

#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/targeting/declare.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

namespace {

bool StandApart(Entity a, Entity b) {
  constexpr float kSameSpot = 0.1f;  // a squared distance
  const auto* from = a.TryGet<Position>();
  const auto* to = b.TryGet<Position>();
  return from && to && PositionUtils::QuadDistanceBetweenTwoPoints(from->value, to->value) > kSameSpot;
}

}  // namespace

void Targets::SetTargets(std::vector<Entity> sorted) {
  entities = std::move(sorted);
  group = nullptr;
  best = {};
  hasList = true;
}

void Targets::SetTargets(std::shared_ptr<TargetGroup> found, std::optional<Vec2> nearTo) {
  group = std::move(found);
  center = nearTo;
  best = {};
  hasList = true;
}

std::vector<Entity> Targets::Best(size_t count) const {
  if (group && center) return group->Nearest(*center, count);
  count = std::min(count, Count());
  if (!group) return {entities.begin(), entities.begin() + ptrdiff_t(count)};
  std::vector<Entity> first;
  for (size_t i = 0; i < count; ++i) first.push_back(group->At(i));
  return first;
}

Entity Targets::FirstExisting() {
  if (best.IsAlive()) return best;
  if (group && center) return best = group->NearestExisting(*center);
  for (size_t i = 0; i < Count(); ++i) {
    best = group ? group->At(i) : entities[i];
    if (best.IsAlive()) return best;
  }
  return best = {};
}

bool Targets::Contains(Entity entity) const {
  return group ? group->Contains(entity)
               : std::find(entities.begin(), entities.end(), entity) != entities.end();
}

Entity Targets::GetTarget() {
  if (fixedTarget && currentTarget && currentTarget->IsAlive()) return *currentTarget;
  fixedTarget = false;
  return GetCurrentTarget();
}

Entity GetTarget(Entity skill) {
  auto* targets = skill.TryGet<Targets>();
  return targets ? targets->GetTarget() : Entity();
}

Entity Targets::GetCurrentTarget() {
  if (!hasList) return {};
  const Entity first = FirstExisting();
  const bool isListed = currentTarget && currentTarget->IsAlive() && Contains(*currentTarget);
  if (!isListed || (first != *currentTarget && StandApart(first, *currentTarget))) currentTarget = first;
  return *currentTarget;
}

void Targets::SetFixedTarget(Entity target) {
  fixedTarget = true;
  currentTarget = target;
  SetTargets({target});
}

bool Targets::CheckFixedTarget() {
  fixedTarget = fixedTarget && currentTarget && currentTarget->IsAlive() && !currentTarget->Has<DeadTag>() &&
                !currentTarget->Has<Destroy>();
  return fixedTarget;
}

std::vector<Entity> SelectedTargets::Existing() const {
  std::vector<Entity> existing;
  std::copy_if(entities.begin(), entities.end(), std::back_inserter(existing),
               [](Entity entity) { return entity.IsAlive(); });
  return existing;
}

void NewTargets::SetTargets(std::span<const Entity> seen) {
  for (Entity entity : seen) {
    if (std::find(entities.begin(), entities.end(), entity) != entities.end()) continue;
    entities.push_back(entity);
    newEntities.push_back(entity);
  }
}

void NewTargets::AttachBuffer(Entity skill) {
  skill.Replace(NewTargetsBuffer{std::exchange(newEntities, {})});
}

Vec2 PositionUtils::GetNormalizedMidPosition(std::span<const Vec2> points) {
  return (std::accumulate(points.begin(), points.end(), Vec2()) / 2).Normalized();
}

Range PositionUtils::GetUpgradeRange(const Range& range, Entity skill, Entity target) {
  const auto* more = target.TryGet<AddRangePercent>();
  const auto* data = skill.TryGet<Skill>();
  if (!more || !data) return range;
  auto at = more->upgrades.find(data->Id());
  return at == more->upgrades.end() ? range : Range(range.value + range.value * at->second);
}

engine::NameTable<OrderingType> EnumNames(OrderingType) {
  return {{"Ascending", OrderingType::Ascending}, {"Descending", OrderingType::Descending}};
}
engine::NameTable<TargetEntityType> EnumNames(TargetEntityType) {
  return {{"Main", TargetEntityType::Main},
          {"BaseSkill", TargetEntityType::BaseSkill},
          {"UltimateSkill", TargetEntityType::UltimateSkill}};
}
engine::NameTable<TargetCountType> EnumNames(TargetCountType) {
  return {{"Count", TargetCountType::Count}, {"All", TargetCountType::All}};
}
engine::NameTable<TargetType> EnumNames(TargetType) {
  return {{"Invoker", TargetType::Invoker}, {"Target", TargetType::Target}};
}
engine::NameTable<TargetDirectionType> EnumNames(TargetDirectionType) {
  return {{"Forward", TargetDirectionType::Forward}, {"Back", TargetDirectionType::Back}};
}
engine::NameTable<TargetPointType> EnumNames(TargetPointType) {
  return {{"Root", TargetPointType::Root},
          {"Hit", TargetPointType::Hit},
          {"Shot", TargetPointType::Shot},
          {"Head", TargetPointType::Head}};
}
engine::NameTable<HasEffectFilterType> EnumNames(HasEffectFilterType) {
  return {{"Buff", HasEffectFilterType::Buff}, {"Debuff", HasEffectFilterType::Debuff}};
}
engine::NameTable<InvokerFilterType> EnumNames(InvokerFilterType) {
  return {{"OnlyInvoker", InvokerFilterType::OnlyInvoker},
          {"ExcludeInvoker", InvokerFilterType::ExcludeInvoker}};
}
engine::NameTable<LivingStatusType> EnumNames(LivingStatusType) {
  return {{"OnlyAlive", LivingStatusType::OnlyAlive}, {"OnlyDead", LivingStatusType::OnlyDead}};
}
engine::NameTable<ConflictSideType> EnumNames(ConflictSideType) {
  return {{"Allied", ConflictSideType::Allied}, {"Enemy", ConflictSideType::Enemy}};
}

namespace {

// How far the skill reaches.
struct RangeComponent final : EffectEcsComponent<Range, ExactData> {
  Range GetComponent(Entity, const OverridesContainer& overrides) const override {
    RangeComponent own = *this;
    overrides.ApplyTo(own, id);
    return Range(own.range);
  }
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("range", self.range, {.min = 0});
  }
  float range = 0;
};

// Who can be a target of the skill, and who comes first.
struct FindTargetComponent final : EcsComponent {
  void Create(Entity skill, const OverridesContainer& overrides) const override {
    FindTargetComponent own = *this;
    overrides.ApplyTo(own, id);
    if (permanentUpdate) skill.Add<FindTargetPermanentUpdateTag>();
    if (permanentUpdate && ignoreNotTarget) skill.Add<IgnoreNotTargetTag>();
    skill.Replace(
        FindTarget{own.enabled, own.onlyFilter,
                   std::make_shared<TasksContainer<TargetFilterTask>>(targetFilters, overrides),
                   std::make_shared<TasksContainer<TargetOrderingTask>>(targetOrderings, overrides)});
  }
  void Del(Entity skill) const override { skill.Remove<FindTarget>(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("enabled", self.enabled);
    field("onlyFilter", self.onlyFilter);
    field("permanentUpdate", self.permanentUpdate, {.key = ""});
    field("ignoreNotTarget", self.ignoreNotTarget, {.key = ""});
    field("targetFilters", self.targetFilters, {.key = ""});
    field("targetOrderings", self.targetOrderings, {.key = ""});
  }
  bool enabled = true;
  bool onlyFilter = false;  // while it is not enabled
  bool permanentUpdate = false;
  bool ignoreNotTarget = false;
  TaskList<TargetFilterTask> targetFilters;
  TaskList<TargetOrderingTask> targetOrderings;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

namespace {

// The tags say for the other filters whether a skill searches.
void UpdateState(Entity skill, const FindTarget& find) {
  if (find.enabled == !skill.Has<DisableFindTargetTag>()) return;
  if (find.enabled) {
    skill.Remove<DisableFindTargetTag>().Remove<OnlyFilterTargetTag>();
  } else {
    skill.Add<DisableFindTargetTag>();
    if (find.onlyFilter) skill.Add<OnlyFilterTargetTag>();
  }
}

// All filters are asked, also after one said no.
bool Passes(const TasksContainer<TargetFilterTask>& filters, Entity target, Entity invoker) {
  bool passes = true;
  for (const auto& filter : filters) passes &= filter->Check(target, invoker);
  return passes;
}

bool HasSharedOrder(const FindTarget& find) {
  const auto& orderings = *find.targetOrderings;
  return std::all_of(orderings.begin(), orderings.end(), [](const auto& each) { return each->IsShared(); });
}

// The place of "the nearest first" among orderings that are otherwise the same for everybody. Then a group
// can be sorted once for all skills, and each of them only asks who is near.
std::optional<size_t> PlaceOfNearest(const FindTarget& find) {
  std::optional<size_t> place;
  for (size_t i = 0; i < find.targetOrderings->Count(); ++i) {
    const TargetOrderingTask& ordering = find.targetOrderings->Item(i);
    if (ordering.IsShared()) continue;
    if (place || !ordering.IsByDistance() || ordering.orderingType != OrderingType::Ascending)
      return std::nullopt;
    place = i;
  }
  return place;
}

bool SharesSorting(const FindTarget& find) { return HasSharedOrder(find) || PlaceOfNearest(find); }

// Smaller is better.
float KeyOf(TargetOrderingTask& ordering, Entity target, Entity invoker) {
  const float value = ordering.GetOrderValue(target, invoker);
  if (std::isnan(value)) return 0;
  switch (ordering.orderingType) {
    case OrderingType::Ascending:
      return value;
    case OrderingType::Descending:
      return -value;
    default:
      return 0;
  }
}

}  // namespace

void TargetSearch::Begin() {
  for (size_t i = 0; i < answerCount; ++i) answers[i].group = nullptr;
  answerCount = 0;
}

void TargetSearch::Find(const AnyFilter& candidates, Entity skill) {
  auto& targets = skill.Get<Targets>();
  if (targets.CheckFixedTarget()) return;
  const FindTarget& find = skill.Get<FindTarget>();
  const Entity invoker = skill.Get<Invoker>().entity;
  const auto group = FindGroup(candidates, find, invoker);

  if (HasSharedOrder(find)) return targets.SetTargets(group, std::nullopt);

  const auto& orderings = *find.targetOrderings;
  const auto* position = invoker.TryGet<Position>();
  if (PlaceOfNearest(find) && group->HasPlaces() && position &&
      std::isfinite(position->value.Flat().LengthSquared()))
    return targets.SetTargets(group, position->value.Flat());

  auto own = TakeEmptyGroup();
  for (size_t i = 0; i < group->Count(); ++i) own->Add(group->At(i));
  own->Sort(GetKeys(find, *own, invoker, false), orderings.Count());
  targets.SetTargets(std::move(own), std::nullopt);
}

// Whether others may get the same group. Fills in the question.
bool TargetSearch::CanShare(const AnyFilter& candidates, const FindTarget& find, Entity invoker) {
  question.candidates = &candidates;
  question.tasks.clear();
  for (const auto& filter : *find.targetFilters) {
    const auto key = filter->SharedBy(invoker);
    if (!key) return false;
    question.tasks.push_back({typeid(*filter), *key});
  }
  if (!SharesSorting(find)) return true;
  for (const auto& ordering : *find.targetOrderings) {
    question.tasks.push_back({typeid(*ordering), int32_t(ordering->orderingType)});
  }
  return true;
}

std::shared_ptr<TargetGroup> TargetSearch::FindGroup(const AnyFilter& candidates, const FindTarget& find,
                                                     Entity invoker) {
  const bool isShared = CanShare(candidates, find, invoker);
  if (isShared) {
    for (size_t i = 0; i < answerCount; ++i) {
      if (answers[i].question == question) return answers[i].group;
    }
  }
  auto group = TakeEmptyGroup();
  for (Entity candidate : candidates) {
    if (Passes(*find.targetFilters, candidate, invoker)) group->Add(candidate);
  }
  if (SharesSorting(find)) {
    const size_t count = find.targetOrderings->Count();
    const auto nearest = PlaceOfNearest(find);
    group->Sort(GetKeys(find, *group, invoker, true), nearest ? count - 1 : count, nearest.value_or(0));
  }
  if (!isShared) return group;
  if (answerCount == answers.size()) answers.emplace_back();
  Answer& answer = answers[answerCount++];
  answer.question = question;
  return answer.group = group;
}

std::shared_ptr<TargetGroup> TargetSearch::TakeEmptyGroup() {
  constexpr int kTries = 8;  // looking longer would cost more than the memory
  for (int i = 0; i < kTries && !groups.empty(); ++i) {
    nextGroup = (nextGroup + 1) % groups.size();
    const auto& group = groups[nextGroup];
    if (group.use_count() > 1) continue;
    group->Clear();
    return group;
  }
  return groups.emplace_back(std::make_shared<TargetGroup>());
}

const std::vector<float>& TargetSearch::GetKeys(const FindTarget& find, const TargetGroup& group,
                                                Entity invoker, bool onlyShared) {
  keys.clear();
  for (size_t i = 0; i < group.Count(); ++i) {
    for (const auto& ordering : *find.targetOrderings) {
      if (!onlyShared || ordering->IsShared()) keys.push_back(KeyOf(*ordering, group.At(i), invoker));
    }
  }
  return keys;
}

void TargetSearch::FilterOnly(Entity skill) {
  auto& targets = skill.Get<Targets>();
  if (targets.CheckFixedTarget()) return;
  const FindTarget& find = skill.Get<FindTarget>();
  const Entity invoker = skill.Get<Invoker>().entity;
  std::vector<Entity> kept = targets.All();
  std::erase_if(kept, [&](Entity target) { return !Passes(*find.targetFilters, target, invoker); });
  targets.SetTargets(std::move(kept));
}

void FindTargetSystem::Run() {
  search.Begin();
  for (auto skill : all) UpdateState(skill, skill.Get<FindTarget>());
  for (auto skill : searching) {
    // A unit that waits for a moment of its animation keeps its targets until then.
    const auto* listener = skill.Get<Invoker>().entity.TryGet<EventTaskListener>();
    if (!listener || !listener->IsWaitEvent()) TryForSkill(skill, [&] { search.Find(candidates, skill); });
  }
  for (auto skill : onlyFiltering) TryForSkill(skill, [&] { search.FilterOnly(skill); });
}

void FindTargetPermanentSystem::Run() {
  search.Begin();
  for (auto skill : all) UpdateState(skill, skill.Get<FindTarget>());
  for (auto skill : searching) TryForSkill(skill, [&] { search.Find(candidates, skill); });
  for (auto skill : searchingAmongAll) TryForSkill(skill, [&] { search.Find(allUnits, skill); });
  for (auto skill : onlyFiltering) TryForSkill(skill, [&] { search.FilterOnly(skill); });
}

}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareTargets() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<FindTargetSystem>("FindTargetSystem");
  systems.Add<FindTargetPermanentSystem>("FindTargetPermanentSystem");
  systems.AddOneFrame<SelectedTargets>("SelectedTargets");
  AddEcsComponent<RangeComponent>("Range");
  AddEcsComponent<FindTargetComponent>("FindTarget");
  AddTag<NotTargetTag>("NotTargetTag");
}

}  // namespace Tovaru::Game
