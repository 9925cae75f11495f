/*
 * Execute lets the derived class choose, swaps each chosen unit for what entityType asks for and
 * leaves the list on the skill as SelectedTargets. The search writes the skill's Targets
 * beforehand, and this only reads them. A missing choice and an empty one differ: without a list
 * Execute returns false and stores nothing, while an empty list is stored and counts as done.
 */
#include "game/battle/combat/register.h"
#include "game/battle/combat/targets.h"

namespace Tovaru::Game::Components {
namespace {

using Selection = std::optional<std::vector<Entity>>;

// Chooses whom the next actions of the same frame work on. Without a choice the skill waits at this action.
class BaseSelectTargetsTask : public ActionTask {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("entityType", self.entityType);
  }
  bool Execute(Entity invoker, Entity skill, World&) final {
    Selection selection = GetTargets(invoker, skill);
    if (!selection) return false;
    // The list keeps its length and order; a target without Skills leaves a default Entity in its
    // place when a skill is asked for.
    for (Entity& entity : *selection) entity = GetEntity(entity);
    skill.Replace(SelectedTargets{std::move(*selection)});
    return true;
  }

 protected:
  virtual Selection GetTargets(Entity invoker, Entity skill) = 0;

  // The best ones of the skill's list; none before its first search.
  static Selection FirstTargets(Entity skill, TargetCountType countType, int32_t count) {
    const auto* targets = skill.TryGet<Targets>();
    if (!targets || !targets->hasList) return std::nullopt;
    std::vector<Entity> first = targets->entities;
    // The list is cut but never lengthened: a count of 3 keeps 3 of 5 and both of 2. A negative
    // count becomes 0, since as a size_t it would be huge.
    if (countType == TargetCountType::Count) first.resize(std::min(first.size(), size_t(std::max(count, 0))));
    return first;
  }

  TargetEntityType entityType = TargetEntityType::Main;

 private:
  Entity GetEntity(Entity target) const {
    const auto* skills = target.TryGet<Skills>();
    if (entityType == TargetEntityType::BaseSkill) return skills ? skills->BaseSkill() : Entity();
    if (entityType == TargetEntityType::UltimateSkill) return skills ? skills->UltimateSkill() : Entity();
    return target;
  }
};

class SelectTargetsTask final : public BaseSelectTargetsTask {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    BaseSelectTargetsTask::Fields(self, field);
    field("who", self.type, {.key = "type"});
    field("countType", self.countType);
    field("count", self.count);
  }

 private:
  Selection GetTargets(Entity invoker, Entity skill) override {
    // This needs no search, so it never makes the skill wait.
    if (type == TargetType::Invoker) return Selection({invoker});
    return FirstTargets(skill, countType, count);
  }
  TargetType type = TargetType::Target;
  TargetCountType countType = TargetCountType::Count;
  int32_t count = 1;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterTargetSelection() {
  using namespace Components;
  AddTask<SelectTargetsTask>("SelectTargets");
}

}  // namespace Tovaru::Game
