/*
 * Applies requested health changes to their targets and records each on the target, the invoker
 * and, if one is found, the invoker's skill.
 */
#include "game/battle/combat/health_change.h"

#include "game/battle/combat/skill.h"
#include "game/battle/combat/stats.h"

namespace Tovaru::Game::Systems {

namespace {

// The skill of the invoker that caused the entry.
Entity FindSkill(Entity invoker, std::string_view skillId) {
  const auto* skills = invoker.TryGet<Skills>();
  if (!skills) return {};
  // An entry that names no skill is put down to the one the invoker is using now.
  if (skillId.empty()) return skills->current.entity;
  for (Entity skill : skills->CurrentSkills()) {
    if (skill.Get<Skill>().Id() == skillId) return skill;
  }
  return {};
}

}  // namespace

void ChangeHealthSystem::Run() {
  for (auto request : requests) {
    const Entity invoker = request.Get<Invoker>().entity;
    for (const ChangeHealthData& entry : request.Get<CreateChangeHealth>().entries) Change(invoker, entry);
  }
}

void ChangeHealthSystem::Change(Entity invoker, const ChangeHealthData& entry) const {
  // An entry is dropped whole if either side is gone, since both get a record.
  if (!entry.target.IsAlive() || !invoker.IsAlive()) return;
  auto& health = entry.target.Get<Health>();
  // Taken before the value is added, because the record needs the health on both sides of the
  // change.
  const float before = health.currentValue;
  health.AddValue(entry.value);

  auto& changed = entry.target.Get<HealthChanged>();
  changed.Add(invoker, entry.value, before, health.currentValue);
  auto& caused = invoker.Get<HealthChangeInvoker>();
  caused.Add(entry.target, entry.value);
  if (Entity skill = FindSkill(invoker, entry.skillId); skill.IsAlive())
    skill.Replace(changed).Replace(caused);
}

}  // namespace Tovaru::Game::Systems
