/*
 * Registers an effect task that freezes a castle together with the living units of its group, and
 * undoes this when the effect is revoked. Give marks the units with the effect, hands its duration
 * to the cooldown of the castle's base skill, restarts the effect's timer and shows the ice. What
 * Give returns is stored on the effect's entity, and TakeBack works from that copy, so the thaw
 * uses the skill, duration and position of the freeze even if the castle's own have changed since.
 */
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/combat/effects/declare.h"
#include "game/battle/combat/effects/giving_effect.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {
namespace {

struct IceBlockGift {
  Entity baseSkill;  // nobody when the castle has none: then nothing below was done
  AbsoluteData duration{0};
  Vec3 position;
};

// The castle freezes with all who stand on it. It takes no damage and shoots later; when the ice breaks,
// those whom it aims at are pushed away.
class IceBlockCastleTask final : public GivingEffectTask<IceBlockGift> {
  std::optional<IceBlockGift> Give(const EffectSides& of) override {
    // Returning nullopt stores no gift, so Revoke finds nothing for this task and never reaches
    // TakeBack: a refused effect undoes nothing.
    if (!of.target.Has<CastleTag>() || IsDead(of.target) || of.target.Has<Destroy>()) {
      of.effect.Add<Destroy>();
      return std::nullopt;
    }
    ForEachOnCastle(of.target, [&](Entity unit) {
      unit.Get<ActiveEffectSources>().AddEffectSource<IceBlock>(of.effect, unit);
    });

    const auto* skills = of.target.TryGet<Skills>();
    // Still a gift, though an empty one: the units are marked by now, and only a stored gift lets
    // TakeBack unmark them later.
    if (!skills || !skills->BaseSkill().IsAlive()) return IceBlockGift();
    const auto* own = of.skill.TryGet<Duration>();
    const IceBlockGift gift{skills->BaseSkill(), AbsoluteData(own ? own->value : 0), GetPosition(of.target)};
    if (auto* cooldown = gift.baseSkill.TryGet<CooldownTrigger>()) cooldown->RemoveEffect(gift.duration);
    of.effect.Get<Timer>().Init(gift.duration.value, gift.duration.value, true, false);
    Entity ice = ShowVfx(VfxKeys::iceBlock, gift.position, of);
    // The picture gets the same duration as the effect's timer, so that both run equally long.
    if (ice.IsAlive()) ice.Replace(Duration(gift.duration.value));
    return gift;
  }

  void TakeBack(const EffectSides& of, const IceBlockGift& given) override {
    ForEachOnCastle(of.target, [&](Entity unit) {
      // The source is revoked before the check for IceBlock, which must tell what remains without
      // this effect.
      unit.Get<ActiveEffectSources>().RevokeEffectSource<IceBlock>(of.effect, unit);
      if (!unit.Has<IceBlock>()) unit.Add<SetColorTag>();  // else other frost still holds it
    });
    const auto* controller = of.target.TryGet<UnitController>();
    if (controller && controller->animation && !of.target.Has<IceBlock>())
      controller->animation->SetColor(engine::kWhite);

    // An empty gift ends here, after the units are unmarked: no cooldown was touched, so none is
    // given back.
    if (!given.baseSkill.IsAlive()) return;
    if (auto* cooldown = given.baseSkill.TryGet<CooldownTrigger>()) cooldown->ApplyEffect(given.duration);
    ShowVfx(VfxKeys::iceExplosion, given.position, of);
    const auto* targets = given.baseSkill.TryGet<Targets>();
    const auto* range = of.skill.TryGet<Range>();
    if (!targets || !range) return;
    for (Entity enemy : targets->All()) PushAway(enemy, given.position, range->value);
  }

  // Itself first. Its picture is made of several units.
  template <class Action>
  static void ForEachOnCastle(Entity castle, Action action) {
    action(castle);
    const auto* group = castle.TryGet<GroupUnits>();
    if (!group) return;
    // A copy, so that the main entity can be appended without changing the group itself.
    std::vector<Entity> units = group->relatedEntities;
    units.push_back(group->mainEntity);
    for (Entity unit : units) {
      if (unit.IsAlive()) action(unit);
    }
  }

  static void PushAway(Entity enemy, Vec3 from, float range) {
    if (!enemy.IsAlive() || enemy.Has<Pushed>()) return;
    const Vec3 way = GetPosition(enemy) - from;
    const float distance = way.Flat().Length();
    // The push covers just what is missing to the edge of the range: with a range of 5, an enemy 2
    // away is pushed by 3, and one farther than 5 is left alone. The distance ignores height,
    // while the direction keeps it.
    if (distance <= range) enemy.Replace(PushToApply{range - distance, kPushSpeed, way.Normalized(), 1});
  }

  // Gives back nobody when there is no controller or it shows nothing, so callers must check
  // before they use the result.
  Entity ShowVfx(const VfxKey& key, Vec3 position, const EffectSides& of) const {
    if (!vfx) return {};
    Entity shown = vfx->CreateVfx(key, position, of.world);
    if (!shown.IsAlive()) return {};
    Targets targets;
    targets.SetTargets({of.target});
    return shown.Replace(std::move(targets));
  }

  static constexpr float kPushSpeed = 20;
  LazyInject<IBattleVfxController> vfx;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareIceBlock() { Blueprints::AddTask<Components::IceBlockCastleTask>("IceBlockCastle"); }

}  // namespace Tovaru::Game
