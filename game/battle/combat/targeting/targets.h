#pragma once
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/target_group.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Components {

struct NotTargetTag {};  // on a unit: ordinary searches pass over it

// Whom a skill could aim at, the best first, and whom it does.
class Targets {
 public:
  bool HasList() const { return group != nullptr; }  // false before the first search
  bool Any() const { return Count() > 0; }
  size_t Count() const { return group ? group->Count() : 0; }
  std::vector<Entity> All() const { return Best(SIZE_MAX); }
  std::vector<Entity> Best(size_t count) const;  // some may be gone

  void SetTargets(const std::vector<Entity>& sorted);
  void SetTargets(std::shared_ptr<TargetGroup> found, Vec2 from);  // as it is seen from there

  Entity GetTarget();         // the fixed one, else the current one
  Entity GetCurrentTarget();  // changes only when the best one stands somewhere else

  // One that is given from outside, in place of a search.
  void SetFixedTarget(Entity target);
  bool CheckFixedTarget();  // whether it still holds
  void ResetFixedTarget() { fixedTarget = false; }

 private:
  std::shared_ptr<TargetGroup> group;  // may be shared with other skills
  Vec2 place;
  Entity best;           // of the group, as long as it exists
  Entity currentTarget;  // may be nobody
  bool fixedTarget = false;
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

enum class LivingStatusType : int32_t { OnlyAlive = 0, OnlyDead = 1 };
inline engine::NameTable<LivingStatusType> EnumNames(LivingStatusType) {
  return {{"OnlyAlive", LivingStatusType::OnlyAlive}, {"OnlyDead", LivingStatusType::OnlyDead}};
}

}  // namespace Tovaru::Game::Components
