#pragma once
#include "game/battle/ecs/tasks.h"

// How skills find their Targets: those who pass all filters, in the order of the orderings and, where these
// are equal, of the candidates.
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
inline engine::NameTable<OrderingType> EnumNames(OrderingType) {
  return {{"Ascending", OrderingType::Ascending}, {"Descending", OrderingType::Descending}};
}

// Sorts those who are left. The first task of a list decides, the next ones break its ties.
class TargetOrderingTask : public Task {
 public:
  using Kind = TargetOrderingTask;
  virtual float GetOrderValue(Entity target, Entity invoker) = 0;
  virtual bool IsShared() const { return false; }      // the same for all invokers
  virtual bool IsByDistance() const { return false; }  // from the invoker

  static void Fields(auto& self, auto& field) { field("orderingType", self.orderingType); }
  OrderingType orderingType = OrderingType::Ascending;
};

// On a skill.
struct FindTarget {
  bool enabled = false;
  bool onlyFilter = false;        // when it is not enabled, those who no longer fit still leave its list
  bool ignoresNotTarget = false;  // finds those with NotTargetTag as well
  std::shared_ptr<TasksContainer<TargetFilterTask>> targetFilters;
  std::shared_ptr<TasksContainer<TargetOrderingTask>> targetOrderings;
};
struct FindTargetPermanentUpdateTag {};  // searches in every frame, also while the skill is not executed

}  // namespace Tovaru::Game::Components
