/*
 * Defines the tasks that effects are built from: each changes something on the target and undoes
 * that change when the effect ends. One task object serves many effects, so no task keeps in its
 * members what it gave. Those built on GivingEffectTask return it from Give and get it back in
 * TakeBack, so that the same amount is removed even if the skill has changed or gone since. An
 * empty result from Give means that nothing was given and nothing is to be taken back.
 */
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/effects/declare.h"
#include "game/battle/combat/effects/giving_effect.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {
namespace {

// Gives the target's health bar another colour.
class SetColorHealthBarTask final : public EffectTask {
 public:
  static void Fields(auto& self, auto& field) { field("color", self.color); }
  bool Apply(Entity target, Entity, Entity, Entity effect, World&) override {
    Entity unit = GetRootInvoker(target);
    // Without a UnitController there is no bar to colour. That is no reason to refuse the effect,
    // so its other tasks still run.
    if (!unit.Has<UnitController>()) return true;
    // Filed under the effect's entity, which is the key that Revoke takes it out by.
    unit.Get<Setters<HealthBarColorKind>>().Add(effect, color);
    unit.Replace(HealthBarColor{color});
    return true;
  }
  void Revoke(Entity target, Entity, Entity, Entity effect, World&) override {
    Entity unit = GetRootInvoker(target);
    if (!unit.Has<UnitController>()) return;
    // If Remove returns a colour, the bar takes that one; if it returns nothing, the bar goes back
    // to None.
    const auto other = unit.Get<Setters<HealthBarColorKind>>().Remove(effect);
    unit.Replace(HealthBarColor{other.value_or(HealthBarColorKind::None)});
  }

 private:
  HealthBarColorKind color = HealthBarColorKind::None;
};

// Plays a sound when the effect begins.
class SfxEffectTask final : public EffectTask {
 public:
  static void Fields(auto& self, auto& field) { field("sfxPreset", self.preset); }
  bool Apply(Entity, Entity, Entity, Entity, World& world) override {
    // The sound gets an entity of its own, and Revoke has nothing to undo.
    CreateEntity(world, EntityType::Battle).Replace(CreateSfx{preset});
    return true;
  }
  void Revoke(Entity, Entity, Entity, Entity, World&) override {}

 private:
  SfxKey preset;
};

// Spares the target a share of the damage that its armour lets through: the skill's Percent, here a fraction.
class ShieldEffectTask final : public GivingEffectTask<AbsoluteData> {
  // The share is read from the skill once, here. TakeBack uses the returned value and does not ask
  // the skill again, which may be gone by then.
  std::optional<AbsoluteData> Give(const EffectSides& of) override {
    const AbsoluteData share(PercentOf(of.skill));
    of.target.Get<Shield>().ApplyEffect(share);
    if (of.skill.IsAlive()) of.skill.Add<ShieldUiTag>();
    return share;
  }
  void TakeBack(const EffectSides& of, const AbsoluteData& given) override {
    of.target.Get<Shield>().RemoveEffect(given);
  }
};

// Lets the target fight for the other side.
class SwitchSidesEffectTask final : public GivingEffectTask<Given> {
  std::optional<Given> Give(const EffectSides& of) override {
    // A second switch would bring the unit back to its own side while the first still runs. So a
    // unit that has SwitchedSides is left as it is, and the later effect has nothing to take back.
    if (of.target.Has<SwitchedSides>()) return std::nullopt;
    SwitchSide(of.target);
    of.target.Replace(SwitchedSides{of.invoker});
    return Given();
  }
  void TakeBack(const EffectSides& of, const Given&) override {
    SwitchSide(of.target);
    of.target.Remove<SwitchedSides>();
  }
  // Swaps the two tags, so calling it twice restores a unit that began with one of them. Give and
  // TakeBack rely on this.
  static void SwitchSide(Entity unit) {
    if (unit.Has<AITag>()) {
      unit.Remove<AITag>().Add<PlayerTag>();
    } else {
      unit.Remove<PlayerTag>().Add<AITag>();
    }
  }
};

// Slows the target by a percent below 0; no other slow is added to it.
class MovementSpeedEffectTask final : public GivingEffectTask<PercentData> {
 public:
  static void Fields(auto& self, auto& field) { field("percent", self.percent); }

 private:
  std::optional<PercentData> Give(const EffectSides& of) override {
    // Written as a negation so that NaN is turned away along with 0 and positive values. The tag
    // makes the first slow the only one: at a speed of 4, -50 gives 2, and a -30 that comes later
    // changes nothing.
    if (!(percent < 0) || of.target.Has<SlowMovementSpeedTag>()) return std::nullopt;
    const PercentData slow(percent);
    of.target.Get<MovementSpeed>().ApplyEffect(slow);
    of.target.Add<SlowMovementSpeedTag>();
    return slow;
  }
  void TakeBack(const EffectSides& of, const PercentData& given) override {
    of.target.Get<MovementSpeed>().RemoveEffect(given);
    // Runs only for the effect whose slow was given, so the end of a refused one does not free the
    // target for another.
    of.target.Remove<SlowMovementSpeedTag>();
  }
  float percent = 0;
};

// Makes the target stronger or weaker by a share of its power.
class PowerEffectTask final : public GivingEffectTask<PercentData> {
 public:
  static void Fields(auto& self, auto& field) { field("percent", self.percent); }

 private:
  std::optional<PercentData> Give(const EffectSides& of) override {
    const PercentData more(percent);
    // Files the effect under Power too, so that MarkAsUsed<Power> can find it. EndEffect takes the
    // entry out again through RemoveEffect.
    of.target.Get<ActiveEffects>().AddEffect<Power>(of.effect);
    // Shares add up on the base value and do not multiply: two effects of 50 percent turn a power
    // of 10 into 20, not 22.5.
    of.target.Get<Power>().ApplyEffect(more);
    return more;
  }
  void TakeBack(const EffectSides& of, const PercentData& given) override {
    of.target.Get<Power>().RemoveEffect(given);
  }
  float percent = 0;
};

// Silences the ultimate and the passive skills of its target.
class MuteEffectTask final : public GivingEffectTask<std::vector<Entity>> {
  std::optional<std::vector<Entity>> Give(const EffectSides& of) override {
    std::vector<Entity> muted;
    const auto* skills = of.target.TryGet<Skills>();
    // A target without skills gives an empty list and not an empty result, so the mute counts as
    // given.
    if (!skills) return muted;
    skills->ForEach([&](Entity skill) {
      const SkillType type = skill.Get<Skill>().type;
      if (type != SkillType::Ultimate && type != SkillType::Passive) return;
      // Comes after the check of the type, so a skill that cannot be muted does not shorten the
      // mute.
      if (Resists(of)) return;
      // The tag is held in the name of the muting skill. If another skill mutes the same one, it
      // stays muted until both have let go.
      skill.Get<ActiveEffectSources>().AddEffectSource<MutedTag>(of.skill, skill);
      muted.push_back(skill);
    });
    return muted;
  }
  void TakeBack(const EffectSides& of, const std::vector<Entity>& muted) override {
    for (Entity skill : muted) {
      if (auto* sources = skill.TryGet<ActiveEffectSources>())
        sources->RevokeEffectSource<MutedTag>(of.skill, skill);
    }
  }

  // Each skill shortens the mute once more, before it is its turn.
  static bool Resists(const EffectSides& of) {
    auto* timer = of.effect.TryGet<Timer>();
    const auto* resist = of.target.TryGet<MuteResist>();
    if (!timer || !resist) return false;
    timer->timeLeft -= timer->timeLeft * resist->percent;
    return timer->IsCompleted();
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareEffectTasks() {
  using namespace Components;
  // These names are what a blueprint writes as the "type" of an effect, so renaming one breaks the
  // files that use it.
  AddTask<SetColorHealthBarTask>("SetColorHealthBar");
  AddTask<SfxEffectTask>("SFX");
  AddTask<ShieldEffectTask>("Shield");
  AddTask<SwitchSidesEffectTask>("SwitchSides");
  AddTask<MovementSpeedEffectTask>("MovementSpeed");
  AddTask<PowerEffectTask>("Power");
  AddTask<MuteEffectTask>("Mute");
}

}  // namespace Tovaru::Game
