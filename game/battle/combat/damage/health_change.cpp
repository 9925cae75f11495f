/*
 * Applies the requested changes of health and spreads the news of them. ChangeHealthSystem changes
 * the target and leaves two records, HealthChanged on the target and HealthChangeInvoker on the
 * causer, with copies of both on the causing skill. HealthChangeForwardingSystem carries them from
 * projectiles to the skills and units behind them and puts units in place of projectiles in the
 * victims' records. DeathByInvokerForwardingSystem then reads the final health and notes killers
 * and victims.
 */
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/api/sound.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/damage/declare.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/combat/units/warm_up.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Systems {
namespace {

// The skill of the invoker that caused the entry.
Entity FindSkill(Entity invoker, std::string_view skillId) {
  const auto* skills = invoker.TryGet<Skills>();
  if (!skills) return {};
  // Without an id the skill currently in use is taken. With an id, only a skill that is executing
  // matches, and the result is an empty entity if there is none.
  if (skillId.empty()) return skills->current.entity;
  for (const auto& [type, list] : skills->dict) {
    for (Entity skill : list) {
      if (skill.Has<ExecutingTag>() && skill.Get<Skill>().Id() == skillId) return skill;
    }
  }
  return {};
}

// Carries out the requests of this frame, and leaves records of who changed whose health.
class ChangeHealthSystem final : public System {
 public:
  std::string_view Name() const override { return "ChangeHealthSystem"; }
  void Run() override {
    for (auto request : requests) {
      const Entity invoker = request.Get<Invoker>().entity;
      for (const ChangeHealthData& entry : request.Get<CreateChangeHealth>().entries) {
        // Ice holds back losses only; heals go on to the target. A target may also have gone since
        // the request was made.
        const bool isFrozen = entry.value < 0 && entry.target.Has<IceBlock>();
        if (entry.target.IsAlive() && !isFrozen) Change(invoker, entry);
      }
    }
  }

 private:
  void Change(Entity invoker, const ChangeHealthData& entry) const {
    if (entry.value < 0 && entry.target.Has<VibrationOnReceiveDamageTag>() && sfx && !IsWarmingUp(*world))
      sfx->Vibration();
    auto& health = entry.target.Get<Health>();
    // Has to be read before the change, as both the number shown and the record need the old
    // health.
    const float before = health.currentValue;
    health.AddValue(entry.value);
    // A change of zero shows nothing but is still recorded.
    if (entry.value != 0) ShowNumber(entry, before);
    Record(invoker, entry, before, health.currentValue);
  }

  void ShowNumber(const ChangeHealthData& entry, float before) const {
    if (!numbers || !entry.infoKey || IsDead(entry.target)) return;
    // A critical hit on a target already emptied by an earlier entry stays silent.
    if (*entry.infoKey == DamageInfoKeys::crit && before <= 0) return;
    if (entry.infoKey->IsEmpty()) {
      // The sign is turned, so a change of -12 is shown as 12, and showInfoValue is not asked. The
      // number is the one requested, even if less health was left.
      numbers->ShowInfo(DamageInfoKeys::damage, entry.target, -entry.value);
    } else {
      numbers->ShowInfo(*entry.infoKey, entry.target,
                        entry.showInfoValue ? std::optional(entry.value) : std::nullopt);
    }
  }

  static void Record(Entity invoker, const ChangeHealthData& entry, float before, float after) {
    auto& changed = entry.target.Get<HealthChanged>();
    changed.Add(invoker, entry.value, before, after);
    // The target's record names the invoker even if that is gone; only the records on the
    // invoker's side need it alive.
    if (!invoker.IsAlive()) return;
    auto& caused = invoker.Get<HealthChangeInvoker>();
    caused.Add(entry.target, entry.value);
    // The copies are taken after both records were extended, so the skill knows of this entry,
    // too.
    if (Entity skill = FindSkill(invoker, entry.skillId); skill.IsAlive())
      skill.Replace(changed).Replace(caused);
  }

  Filter<Invoker, CreateChangeHealth> requests{Exclude<Components::Destroy, DeadTag>()};
  LazyInject<IDamageInfoContainer> numbers;
  LazyInject<ISfxManager> sfx;
};

// What projectiles and the like have done is told to the skills that made them and to their units, and their
// victims learn the units' names.
class HealthChangeForwardingSystem final : public System {
 public:
  std::string_view Name() const override { return "HealthChangeForwardingSystem"; }
  void Run() override {
    for (auto maker : makers) TellParents(maker.Get<ParentSkill>().skill, maker.Get<HealthChangeInvoker>());
    for (auto entity : changed) {
      // A skill also carries HealthChanged, as a copy of its victim's record. Such a copy goes to
      // the skill that fired the projectile, and a skill not used by a projectile has nobody to
      // pass it to. A victim gets its own record back with the names replaced.
      const Entity receiver = entity.Has<Skill>() ? FindParentSkill(entity) : Entity(entity);
      if (!receiver.IsAlive()) continue;
      HealthChanged named = NameUnits(entity.Get<HealthChanged>());
      // If all the causers are gone, nothing is replaced and the receiver keeps the record it has.
      if (named.IsAny()) receiver.Replace(std::move(named));
    }
  }

 private:
  // For an arrow, the parent is the bow and its invoker the shooter. If that unit is gone, the
  // skill is not told either.
  static void TellParents(Entity parent, const HealthChangeInvoker& caused) {
    const auto* owner = parent.TryGet<Invoker>();
    if (!owner || !owner->entity.IsAlive()) return;
    auto& ofSkill = parent.Get<HealthChangeInvoker>();
    auto& ofUnit = owner->entity.Get<HealthChangeInvoker>();
    ofSkill.AddAll(caused);
    // Adding to both would count the hit twice where the two records share their entries.
    if (!ofUnit.Shares(ofSkill)) ofUnit.AddAll(caused);
  }

  // The skill that fired the projectile to which this one belongs.
  static Entity FindParentSkill(Entity skill) {
    const auto* invoker = skill.TryGet<Invoker>();
    const auto* parent = invoker ? invoker->entity.TryGet<ParentSkill>() : nullptr;
    return parent ? parent->skill : Entity();
  }

  static HealthChanged NameUnits(const HealthChanged& record) {
    HealthChanged named;
    // An entry by an arrow becomes one by its shooter, while a unit that hit directly keeps its
    // name. Entries whose unit is gone are dropped. The health before and after is carried over
    // unchanged.
    for (const auto& [invoker, delta] : record) {
      const auto* owner = invoker.Has<ParentSkill>() ? invoker.TryGet<Invoker>() : nullptr;
      const Entity unit = owner ? owner->entity : invoker;
      if (unit.IsAlive()) named.Add(unit, delta, record.prev, record.current);
    }
    return named;
  }

  Filter<ParentSkill, HealthChangeInvoker> makers{Exclude<Components::Destroy>()};
  Filter<HealthChanged> changed{Exclude<Components::Destroy>()};
};

// Records who killed whom. A hit counts that took more than is left, so that several may share a kill, and a
// hard hit on one who lives on counts as well.
class DeathByInvokerForwardingSystem final : public System {
 public:
  std::string_view Name() const override { return "DeathByInvokerForwardingSystem"; }
  void Run() override {
    for (auto target : changed) {
      const auto* health = target.TryGet<Health>();
      const auto* position = target.TryGet<Position>();
      // Passes over skills that hold a copy of HealthChanged but have no health or position.
      if (!health || !position) continue;
      for (const auto& [invoker, delta] : target.Get<HealthChanged>()) {
        // With 100 health and hits of 30 and 90, nothing is left, and 0 - 30 and 0 - 90 are both
        // below zero, so both count. A hit of 60 on one who keeps 50 gives -10 and counts as well,
        // while a hit of 40 does not.
        if (!invoker.IsAlive() || !(health->currentValue + delta < 0)) continue;
        const Entity killer = GetRootInvoker(invoker);
        // The position is copied now, so it can still be read when the victim has moved or gone.
        killer.Get<DeathTargetsByInvoker>().victims.push_back({GetRootInvoker(target), *position});
        target.Get<DeathInfo>().killers.push_back(killer);
      }
    }
  }

 private:
  Filter<HealthChanged> changed;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

// The records of causers and victims are declared for clearing ahead of the systems that write
// them, and HealthChanged after the last system here that reads it. Moving HealthChanged forward
// would take the changes away from the forwarding systems.
void DeclareHealthChange() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.AddOneFrame<DeathTargetsByInvoker>("DeathTargetsByInvoker");
  systems.AddOneFrame<HealthChangeInvoker>("HealthChangeInvoker");
  systems.Add<ChangeHealthSystem>("ChangeHealthSystem");
  systems.Add<HealthChangeForwardingSystem>("HealthChangeForwardingSystem");
  systems.Add<DeathByInvokerForwardingSystem>("DeathByInvokerForwardingSystem");
  systems.AddOneFrame<HealthChanged>("HealthChanged");
}

}  // namespace Tovaru::Game
