/*
 * Decides whether an entity may be a target, by its living state and its side, and ranks targets
 * by their distance. Each task judges one target per call and remembers nothing between calls. The
 * registration at the end gives each class the type name by which it is created.
 */
#include "game/battle/combat/positions.h"
#include "game/battle/combat/register.h"
#include "game/battle/combat/targets.h"
#include "game/battle/combat/view.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {
namespace {

// Living units have a view by which they can be hit.
class LivingStatusFilterTask final : public TargetFilterTask {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("targetLivingStatus", self.targetLivingStatus);
  }
  bool Check(Entity target, Entity) override {
    // Asked first, so that an entity about to be destroyed is refused even where dead targets are
    // wanted.
    if (target.Has<Destroy>()) return false;
    if (IsDead(target)) return targetLivingStatus == LivingStatusType::OnlyDead;
    return targetLivingStatus == LivingStatusType::OnlyAlive && target.Has<UnitController>();
  }

 private:
  LivingStatusType targetLivingStatus = LivingStatusType::OnlyAlive;
};

class SquadFilterTask final : public TargetFilterTask {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("conflictSide", self.conflictSide, {.key = "conflictSideKey"});
  }
  bool Check(Entity target, Entity invoker) override {
    // Allied needs the same tag on both. A player's unit and an AI's are enemies, and so are two
    // entities that have neither tag.
    const bool isAllied = BothHave<PlayerTag>(target, invoker) || BothHave<AITag>(target, invoker);
    return conflictSide == (isAllied ? ConflictSideType::Allied : ConflictSideType::Enemy);
  }

 private:
  template <class TTag>
  static bool BothHave(Entity a, Entity b) {
    return a.Has<TTag>() && b.Has<TTag>();
  }
  ConflictSideType conflictSide = ConflictSideType::Allied;
};

class OrderByDistanceTask final : public TargetOrderingTask {
 public:
  float GetOrderValue(Entity target, Entity invoker) override {
    // Squares keep the order of the distances, 9 before 16 as 3 before 4, but the value itself is
    // no distance.
    return PositionUtils::SquaredDistance(invoker.Get<Position>().value, target.Get<Position>().value);
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterTargetFilters() {
  using namespace Components;
  AddTask<LivingStatusFilterTask>("LivingStatus");
  AddTask<SquadFilterTask>("Squad");
  AddTask<OrderByDistanceTask>("OrderByDistance");
}

}  // namespace Tovaru::Game
