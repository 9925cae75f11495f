#include "game/battle/combat/targeting/target_search.h"

#include <ranges>

#include "game/battle/combat/targeting/declare.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {
namespace {

// Who can be a target of the skill, and who comes first.
struct FindTargetComponent final : EcsComponent {
  void Create(Entity skill, const OverridesContainer& overrides) const override {
    FindTargetComponent own = *this;
    overrides.ApplyTo(own, id);
    if (permanentUpdate) skill.Add<FindTargetPermanentUpdateTag>();
    skill.Replace(
        FindTarget{own.enabled, own.onlyFilter, ignoreNotTarget,
                   std::make_shared<TasksContainer<TargetFilterTask>>(targetFilters, overrides),
                   std::make_shared<TasksContainer<TargetOrderingTask>>(targetOrderings, overrides)});
  }
  void Del(Entity skill) const override { skill.Remove<FindTarget>(); }

  static void Fields(auto& self, auto& field) {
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

using engine::ecs::AnyFilter;

// What the skill of an invoker looks for, and among whom.
struct Search {
  bool Passes(Entity target) const;
  std::shared_ptr<TargetGroup> Run() const;

  const AnyFilter* candidates;
  const FindTarget* find;
  Entity invoker;
};

// All filters are asked, also after one said no.
bool Search::Passes(Entity target) const {
  bool passes = true;
  for (const auto& filter : *find->targetFilters) passes &= filter->Check(target, invoker);
  return passes;
}

bool IsNearestFirst(const TargetOrderingTask& ordering) {
  return ordering.IsByDistance() && ordering.orderingType == OrderingType::Ascending;
}

std::shared_ptr<TargetGroup> Search::Run() const {
  auto group = std::make_shared<TargetGroup>();
  for (Entity candidate : *candidates) {
    if (Passes(candidate)) group->Add(candidate);
  }
  for (const auto& ordering : *find->targetOrderings | std::views::reverse) {
    if (IsNearestFirst(*ordering)) {
      group->SortByDistance();
      continue;
    }
    const float sign = ordering->orderingType == OrderingType::Descending ? -1 : 1;
    group->SortBy([&](Entity target) {
      const float value = ordering->GetOrderValue(target, invoker);
      return std::isnan(value) ? 0 : value * sign;
    });
  }
  return group;
}

// Whether both find the same group. A search whose tasks look at the invoker is not even like itself.
bool AreAlike(const Search& a, const Search& b) {
  auto areSameFilters = [&](const auto& left, const auto& right) {
    const auto key = left->SharedBy(a.invoker);
    return key && typeid(*left) == typeid(*right) && key == right->SharedBy(b.invoker);
  };
  auto areSameOrderings = [](const auto& left, const auto& right) {
    return (left->IsShared() || IsNearestFirst(*left)) && typeid(*left) == typeid(*right) &&
           left->orderingType == right->orderingType;
  };
  return a.candidates == b.candidates &&
         std::ranges::equal(*a.find->targetFilters, *b.find->targetFilters, areSameFilters) &&
         std::ranges::equal(*a.find->targetOrderings, *b.find->targetOrderings, areSameOrderings);
}

// Most skills of a side look for the same units, so these are found once a frame.
class SharedSearches {
 public:
  void Begin() { answers.clear(); }

  void UpdateTargets(const AnyFilter& candidates, Entity skill) {
    const FindTarget& find = skill.Get<FindTarget>();
    if (!find.enabled && !find.onlyFilter) return;
    auto& targets = skill.Get<Targets>();
    if (targets.CheckFixedTarget()) return;
    const Search search{&candidates, &find, skill.Get<Invoker>().entity};
    if (find.enabled) return targets.SetTargets(Find(search), TargetGroup::PlaceOf(search.invoker));
    std::vector<Entity> kept = targets.All();
    std::erase_if(kept, [&](Entity target) { return !search.Passes(target); });
    targets.SetTargets(kept);
  }

 private:
  std::shared_ptr<TargetGroup> Find(const Search& search) {
    for (const auto& [asked, group] : answers) {
      if (AreAlike(search, asked)) return group;
    }
    auto group = search.Run();
    if (AreAlike(search, search)) answers.push_back({search, group});
    return group;
  }

  std::vector<std::pair<Search, std::shared_ptr<TargetGroup>>> answers;  // of this frame
};

// For skills that are executed. What they find is there for the actions of the same frame.
class FindTargetSystem final : public System {
 public:
  std::string_view Name() const override { return "FindTargetSystem"; }
  void Run() override {
    searches.Begin();
    for (auto skill : executing) {
      // A unit that waits for a moment of its animation keeps its targets until then.
      const auto* listener = skill.Get<Invoker>().entity.TryGet<EventTaskListener>();
      if (listener && listener->IsWaitEvent() && skill.Get<FindTarget>().enabled) continue;
      TryForSkill(skill, [&] { searches.UpdateTargets(candidates, skill); });
    }
  }

 private:
  Filter<FindTarget, Invoker, Skill, ExecutingTag> executing{
      Exclude<CancelExecutingTag, FindTargetPermanentUpdateTag>()};
  Filter<UnitTag> candidates{Exclude<NotTargetTag>()};
  SharedSearches searches;
};

// For skills that always want to know, executed or not.
class FindTargetPermanentSystem final : public System {
 public:
  std::string_view Name() const override { return "FindTargetPermanentSystem"; }
  void Run() override {
    searches.Begin();
    for (auto skill : skills) {
      const FindTarget& find = skill.Get<FindTarget>();
      if (!find.enabled && !skill.Has<ExecutingTag>()) continue;
      const AnyFilter& among = find.ignoresNotTarget ? allUnits : candidates;
      TryForSkill(skill, [&] { searches.UpdateTargets(among, skill); });
    }
  }

 private:
  Filter<FindTarget, Invoker, Skill, FindTargetPermanentUpdateTag> skills;
  Filter<UnitTag> candidates{Exclude<NotTargetTag>()};
  Filter<UnitTag> allUnits;
  SharedSearches searches;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareTargetSearch() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<FindTargetSystem>("FindTargetSystem");
  systems.Add<FindTargetPermanentSystem>("FindTargetPermanentSystem");
  systems.AddOneFrame<SelectedTargets>("SelectedTargets");
  AddEcsComponent<FindTargetComponent>("FindTarget");
  AddTag<NotTargetTag>("NotTargetTag");
}

}  // namespace Tovaru::Game
