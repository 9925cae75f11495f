#pragma once
#include <typeindex>

#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/target_group.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Components {

// Says whether a skill may aim at somebody. `invoker` is who searches.
class TargetFilterTask : public Task {
 public:
  using Kind = TargetFilterTask;
  virtual bool Check(Entity target, Entity invoker) = 0;

  // Invokers with the same number get the same answers, and share a search. None: each gets its own.
  virtual std::optional<int32_t> SharedBy(Entity /*invoker*/) const { return std::nullopt; }
};

enum class OrderingType : int32_t { Ascending = 0, Descending = 1 };
engine::NameTable<OrderingType> EnumNames(OrderingType);

// Sorts those who are left. The first task of a list decides, the next ones break its ties.
class TargetOrderingTask : public Task {
 public:
  using Kind = TargetOrderingTask;
  virtual float GetOrderValue(Entity target, Entity invoker) = 0;
  virtual bool IsShared() const { return false; }      // the same for all invokers
  virtual bool IsByDistance() const { return false; }  // from the invoker

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("orderingType", self.orderingType);
  }
  OrderingType orderingType = OrderingType::Ascending;
};

// How a skill finds its targets.
struct FindTarget {
  bool enabled = false;
  bool onlyFilter = false;  // when it is not enabled, those who no longer fit still leave its list
  std::shared_ptr<TasksContainer<TargetFilterTask>> targetFilters;
  std::shared_ptr<TasksContainer<TargetOrderingTask>> targetOrderings;
};

struct FindTargetPermanentUpdateTag {};  // searches in every frame, also while the skill is not executed
struct IgnoreNotTargetTag {};            // such a skill finds those with NotTargetTag as well
struct DisableFindTargetTag {};
struct OnlyFilterTargetTag {};
struct NotTargetTag {};  // on a unit: ordinary searches pass over it

// Whom a skill could aim at, the best first, and whom it does.
class Targets {
 public:
  bool Any() const { return Count() > 0; }
  size_t Count() const { return group ? group->Count() : entities.size(); }
  std::vector<Entity> All() const { return Best(SIZE_MAX); }
  std::vector<Entity> Best(size_t count) const;  // some may be gone

  void SetTargets(std::vector<Entity> sorted);
  // All of a group: in its order, or the nearest to a point first.
  void SetTargets(std::shared_ptr<TargetGroup> found, std::optional<Vec2> nearTo);

  Entity GetTarget();         // the fixed one, else the current one
  Entity GetCurrentTarget();  // changes only when the best one stands somewhere else
  void SetFixedTarget(Entity target);
  bool CheckFixedTarget();  // whether the fixed one still holds
  void ResetFixedTarget() { fixedTarget = false; }

  bool fixedTarget = false;             // given from outside, in place of a search
  std::optional<Entity> currentTarget;  // may be nobody
  bool hasList = false;                 // false before the first search

 private:
  Entity FirstExisting();
  bool Contains(Entity entity) const;

  std::vector<Entity> entities;        // unless there is a group
  std::shared_ptr<TargetGroup> group;  // shared with other skills
  std::optional<Vec2> center;
  Entity best;  // as long as it exists
};

Entity GetTarget(Entity skill);  // of its Targets; nobody without any

// Whom the next actions of the skill work on; one frame. Some may be gone: ForEach passes over them.
struct SelectedTargets {
  template <class Action>
  void ForEach(Action action) const {
    for (Entity entity : std::vector<Entity>(entities)) {
      if (entity.IsAlive()) action(entity);
    }
  }
  std::vector<Entity> Existing() const;

  std::vector<Entity> entities;
};

// Targets seen for the first time, until they are handed on. Each is announced once.
struct NewTargets {
  void SetTargets(std::span<const Entity> seen);
  void AttachBuffer(Entity skill);  // hands them on to its NewTargetsBuffer

  std::vector<Entity> entities;  // all ever seen
  std::vector<Entity> newEntities;
};
struct NewTargetsBuffer {
  std::vector<Entity> entities;
};

// Who hurt the unit in the check of its trigger.
struct TakenDamageTargets {
  std::vector<Entity> entities;
};

enum class TargetEntityType : int32_t { Main = 0, BaseSkill = 1, UltimateSkill = 2 };
enum class TargetCountType : int32_t { Count = 0, All = 1 };
enum class TargetType : int32_t { Invoker = 0, Target = 1 };
enum class TargetDirectionType : int32_t { Forward = 0, Back = 1 };
enum class TargetPointType : int32_t { Root = 0, Hit = 1, Shot = 2, Head = 3 };
enum class HasEffectFilterType : int32_t { Buff = 0, Debuff = 1 };
enum class InvokerFilterType : int32_t { OnlyInvoker = 0, ExcludeInvoker = 1 };
enum class LivingStatusType : int32_t { OnlyAlive = 0, OnlyDead = 1 };
enum class ConflictSideType : int32_t { Allied = 0, Enemy = 1 };
engine::NameTable<TargetEntityType> EnumNames(TargetEntityType);
engine::NameTable<TargetCountType> EnumNames(TargetCountType);
engine::NameTable<TargetType> EnumNames(TargetType);
engine::NameTable<TargetDirectionType> EnumNames(TargetDirectionType);
engine::NameTable<TargetPointType> EnumNames(TargetPointType);
engine::NameTable<HasEffectFilterType> EnumNames(HasEffectFilterType);
engine::NameTable<InvokerFilterType> EnumNames(InvokerFilterType);
engine::NameTable<LivingStatusType> EnumNames(LivingStatusType);
engine::NameTable<ConflictSideType> EnumNames(ConflictSideType);

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

using engine::ecs::AnyFilter;

// Puts those whom a skill could aim at in its Targets: all candidates that pass the skill's filters, in the
// order of its orderings and, where these are equal, of the candidates. Most skills of a side look for the
// same units, so these are found once a frame.
class TargetSearch {
 public:
  void Begin();  // forgets what was found in the last frame
  void Find(const AnyFilter& candidates, Entity skill);
  void FilterOnly(Entity skill);  // drops those who no longer pass

 private:
  struct Question {
    const AnyFilter* candidates = nullptr;
    std::vector<std::pair<std::type_index, int32_t>> tasks;  // those that choose the group and its order
    bool operator==(const Question&) const = default;
  };
  struct Answer {
    Question question;
    std::shared_ptr<TargetGroup> group;
  };

  bool CanShare(const AnyFilter& candidates, const FindTarget& find, Entity invoker);
  std::shared_ptr<TargetGroup> FindGroup(const AnyFilter& candidates, const FindTarget& find, Entity invoker);
  std::shared_ptr<TargetGroup> TakeEmptyGroup();
  const std::vector<float>& GetKeys(const FindTarget& find, const TargetGroup& group, Entity invoker,
                                    bool onlyShared);

  Question question;  // of the skill that searches
  std::vector<Answer> answers;
  size_t answerCount = 0;                            // in this frame
  std::vector<std::shared_ptr<TargetGroup>> groups;  // all, for their memory
  size_t nextGroup = 0;
  std::vector<float> keys;
};

// For skills that are executed. What they find is there for the actions of the same frame.
class FindTargetSystem final : public System {
 public:
  std::string_view Name() const override { return "FindTargetSystem"; }
  void Run() override;

 private:
  Filter<FindTarget> all{Exclude<FindTargetPermanentUpdateTag>()};
  Filter<FindTarget, Invoker, Skill, ExecutingTag> searching{
      Exclude<DisableFindTargetTag, CancelExecutingTag, FindTargetPermanentUpdateTag>()};
  Filter<FindTarget, Invoker, Skill, ExecutingTag, OnlyFilterTargetTag> onlyFiltering{
      Exclude<CancelExecutingTag, FindTargetPermanentUpdateTag>()};
  Filter<UnitTag> candidates{Exclude<NotTargetTag>()};
  TargetSearch search;
};

// For skills that always want to know, executed or not.
class FindTargetPermanentSystem final : public System {
 public:
  std::string_view Name() const override { return "FindTargetPermanentSystem"; }
  void Run() override;

 private:
  Filter<FindTarget, FindTargetPermanentUpdateTag> all;
  Filter<FindTarget, Invoker, Skill, FindTargetPermanentUpdateTag> searching{
      Exclude<DisableFindTargetTag, IgnoreNotTargetTag>()};
  Filter<FindTarget, Invoker, Skill, FindTargetPermanentUpdateTag, IgnoreNotTargetTag> searchingAmongAll{
      Exclude<DisableFindTargetTag>()};
  Filter<FindTarget, Invoker, Skill, ExecutingTag, OnlyFilterTargetTag, FindTargetPermanentUpdateTag>
      onlyFiltering{Exclude<CancelExecutingTag>()};
  Filter<UnitTag> candidates{Exclude<NotTargetTag>()};
  Filter<UnitTag> allUnits;
  TargetSearch search;
};

}  // namespace Tovaru::Game::Systems
