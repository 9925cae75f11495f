/*
 * Moves skills from waiting to running and back by putting tags on their entities, which the
 * filters of the systems then pick up. A passed trigger adds ReadyToActivateTag, being chosen adds
 * ExecutingTag, and losing the place or the right to run turns that into CancelExecutingTag.
 * Readiness stays on through the run and goes when the triggers are reset, so a skill that was
 * pushed aside can start again without new triggers. Within a frame, cancelling has to come before
 * executing, so that the old skill is undone before the new one acts.
 */
#include "game/battle/combat/skills/skill_systems.h"

#include "game/battle/combat/skills/declare.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Systems {

namespace {

// The first skill of a list that could start now.
Entity FindReady(const Skills::List& list, SkillType type, Entity current) {
  for (Entity skill : list) {
    if (skill == current || !skill.Has<ReadyToActivateTag>()) continue;
    // A ready skill may already run beside the current one; choosing it again would call
    // PreExecute in the middle of its actions.
    if (skill.Has<MutedTag>() || skill.Has<ExecutingTag>()) continue;
    if (type == SkillType::Hidden && !skill.Has<AutoActivateTag>()) continue;
    return skill;
  }
  return {};
}

// What is ready and of no lower type than what runs; the highest type wins, and of its skills the first.
Skills::Current FindBest(const Skills& skills) {
  const Entity current = skills.current.entity;
  // The type of a current skill that is gone no longer counts, or it would go on shutting out
  // lower types.
  Skills::Current best{current.IsAlive() ? skills.current.type : SkillType::Base, {}};
  for (const auto& [type, list] : skills.dict) {
    // Equal types pass, so a second base skill can replace the one that runs.
    if (type < best.type) continue;
    if (Entity ready = FindReady(list, type, current); ready.IsAlive()) best = {type, ready};
  }
  return best;
}

void TakePlaceOfCurrent(Skills& skills, const Skills::Current& best) {
  const Entity current = skills.current.entity;
  // With SkipAnimationTag the old skill keeps ExecutingTag and runs on, though it is no longer
  // current.
  if (current.IsAlive() && !current.Has<SkipAnimationTag>())
    current.Remove<ExecutingTag>().Add<CancelExecutingTag>();
  skills.current = best;
}

void ActivateSkill(Entity unit, Skills& skills, World& world) {
  const Entity current = skills.current.entity;
  // Readiness outlasts the run, so a current skill without it has ended or was reset, and gives up
  // its place.
  if (current.IsAlive() && !current.Has<ReadyToActivateTag>()) skills.ResetCurrentSkill();
  // Has to come before FindBest, which would let an equal or higher type in.
  if (skills.current.type == SkillType::Ultimate && skills.current.entity.Has<ExecutingTag>()) return;

  const Skills::Current best = FindBest(skills);
  if (!best.entity.IsAlive()) return;
  if (best.type == SkillType::Hidden) {
    // FindReady passes over a hidden skill without this tag, so it starts once. It never becomes
    // current, and what runs is left alone.
    best.entity.Remove<AutoActivateTag>();
  } else {
    TakePlaceOfCurrent(skills, best);
  }
  TryForSkill(best.entity, [&] { best.entity.Get<Skill>().PreExecute(unit, best.entity, world); });
  best.entity.Add<ExecutingTag>();
}

}  // namespace

void ActivateSkillsSystem::Run() {
  for (auto unit : units) ActivateSkill(unit, unit.Get<Skills>(), *world);
}

void CancelExecutingSkillSystem::Run() {
  for (auto skill : skills) {
    TryForSkill(skill,
                [&] { skill.Get<Skill>().StartCancelProcess(skill.Get<Invoker>().entity, skill, *world); });
    skill.Remove<CancelExecutingTag>();
  }
}

void ExecutingSkillSystem::Run() {
  for (auto skill : skills) {
    const Entity invoker = skill.Get<Invoker>().entity;
    // A living unit runs only skills without the tag, a dead one only those with it.
    if (IsDead(invoker) != skill.Has<ExecutablePostDeathTag>()) {
      skill.Remove<ExecutingTag>().Add<CancelExecutingTag>();
      continue;
    }
    Skill& data = skill.Get<Skill>();
    if (TryForSkill(skill, [&] { data.StartActionProcess(invoker, skill, *world); })) continue;
    // It gives way to the unit's other skills, and tries again when its triggers pass the next time.
    TryForSkill(skill, [&] { data.StartCancelProcess(invoker, skill, *world); });
    skill.Remove<ExecutingTag>().Add<ResetTriggersTag>();
  }
}

void ActivationTriggersSystem::Run() {
  for (auto skill : waiting) {
    const Entity invoker = skill.Get<Invoker>().entity;
    TryForSkill(skill, [&] {
      if (skill.Get<Skill>().StartActivationTriggersProcess(invoker, skill, *world))
        skill.Add<ReadyToActivateTag>();
    });
  }
  // Comes after the waiting skills, so that one made ready in this very run can still be sent
  // back.
  for (auto skill : toReset) ResetTriggers(skill);
  for (auto skill : ready) {
    if (!skill.Get<Skill>().isCompleted) continue;
    ResetTriggers(skill);
    skill.Remove<ExecutingTag>();
  }
}

void ActivationTriggersSystem::ResetTriggers(Entity skill) {
  const Entity invoker = skill.Get<Invoker>().entity;
  Skill& data = skill.Get<Skill>();
  // If the reset throws, PreExecute is left out, but readiness is taken away all the same.
  TryForSkill(skill, [&] {
    data.ResetActivationTriggers(invoker, skill, *world);
    data.PreExecute(invoker, skill, *world);
  });
  skill.Remove<ReadyToActivateTag>();
}

}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareSkillRecords() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<ActivateSkillsSystem>("ActivateSkillsSystem");
  systems.Add<CancelExecutingSkillSystem>("CancelExecutingSkillSystem");
  systems.Add<ExecutingSkillSystem>("ExecutingSkillSystem");
  systems.Add<ActivationTriggersSystem>("ActivationTriggersSystem");
  systems.AddOneFrame<ResetTriggersTag>("ResetTriggersTag");
  systems.AddOneFrame<SkipConditionsTag>("SkipConditionsTag");
  AddTag<SkipAnimationTag>("SkipAnimationTag");
  AddTag<ExecutablePostDeathTag>("ExecutablePostDeathTag");
}

}  // namespace Tovaru::Game
