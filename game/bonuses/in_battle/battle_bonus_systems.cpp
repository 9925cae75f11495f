/*
 * Turns the bonus a player picks in battle into a change of the castle or of the bonus manager. A
 * choice arrives as an entity with a reward; one system tags it by kind, and the system of that
 * kind applies it and destroys the entity. Tagging is added to the group before the applying
 * systems, so a choice takes effect in the frame in which it is found. The lifesteal and explosion
 * systems also use up the entities that report kills, after they have applied new choices.
 */
#include "game/bonuses/in_battle/battle_bonus_systems.h"

#include "foundation/base/di.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/target_points.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/identity.h"
#include "game/meta/battle_bonuses/bonus_manager.h"

namespace Tovaru::Game::Systems {
namespace {

// An empty type for each kind, so that a filter can pick out the choices of one kind.
template <TypeReward>
struct BonusKindTag {};

class CheckConditionBonusSystem final : public System {
 public:
  std::string_view Name() const override { return "CheckConditionBonusSystem"; }
  void Run() override {
    // An offer is made only once, so none is drawn while there is no panel for it.
    for (size_t i = requests.Count(); i > 0 && panel; --i) {
      // Each request draws once a frame, and a draw that yields no choices shows nothing.
      if (auto choices = manager->CheckBonuses()) panel->ShowBonus(std::move(*choices), *world);
    }
  }

 private:
  Filter<CheckBonusTag> requests;
  LazyInject<BonusManager> manager;
  LazyInject<IBonusContainer> panel;
};

class BonusRewardSystem final : public System {
 public:
  std::string_view Name() const override { return "BonusRewardSystem"; }
  void Run() override {
    using enum TypeReward;
    for (auto choice : choices)
      TagAs<Heal, MultiShot, Power, HP, DoubleAttack, ExplosionEnemy, LifestealForKill>(choice);
  }

 private:
  template <TypeReward... kKinds>
  static void TagAs(Entity choice) {
    const RewardBonus* reward = choice.Get<BonusReward>().reward;
    // At most one kind matches. A kind outside the list, such as a soft currency, gets no tag, so
    // no system here applies it and its entity stays. A null reward gets none either.
    if (reward) ((reward->typeReward == kKinds ? choice.Add<BonusKindTag<kKinds>>() : choice), ...);
  }
  Filter<BonusReward> choices;
};

// Applies the chosen bonuses of one kind, and ends their entities.
template <TypeReward kKind>
class ApplyBonusSystem : public System {
 public:
  void Run() override {
    for (Entity choice : choices) {
      // The reward can be used unchecked, because the tag is given only to choices that have one.
      Apply(*choice.Get<BonusReward>().reward);
      // The choice must go now, or the next frame would apply it again.
      choice.Destroy();
    }
  }

 protected:
  virtual void Apply(const RewardBonus& reward) = 0;
  LazyInject<BonusManager> manager;
  Filter<CastleTag, Health> castles;

 private:
  Filter<BonusReward, BonusKindTag<kKind>> choices;
};

class BonusHealSystem final : public ApplyBonusSystem<TypeReward::Heal> {
  std::string_view Name() const override { return "BonusHealSystem"; }
  void Apply(const RewardBonus& reward) override {
    // This fills up current health, while the HP bonus below raises the total.
    for (auto castle : castles) castle.Get<Health>().AddValue(reward.ValueOf(TypeRewardData::HP));
  }
};

class BonusPowerSystem final : public ApplyBonusSystem<TypeReward::Power> {
  std::string_view Name() const override { return "BonusPowerSystem"; }
  void Apply(const RewardBonus& reward) override {
    const float power = reward.ValueOf(TypeRewardData::Damage);
    for (auto castle : armed) {
      castle.Get<Power>().ApplyEffect(AbsoluteData(power));
      manager->AddPowerBonus(power);
    }
  }
  Filter<CastleTag, Power> armed;
};

class BonusHPSystem final : public ApplyBonusSystem<TypeReward::HP> {
  std::string_view Name() const override { return "BonusHPSystem"; }
  void Apply(const RewardBonus& reward) override {
    const float health = reward.ValueOf(TypeRewardData::HP);
    for (auto castle : castles) {
      castle.Get<Health>().ApplyEffect(AbsoluteData(health));
      manager->AddHPBonus(health);
    }
  }
};

class BonusDoubleAttackSystem final : public ApplyBonusSystem<TypeReward::DoubleAttack> {
  std::string_view Name() const override { return "BonusDoubleAttackSystem"; }
  void Apply(const RewardBonus& reward) override {
    // The delay loses its fraction: 200.9 becomes 200.
    const BonusDoubleAttack bonus{int32_t(reward.ValueOf(TypeRewardData::Delay)),
                                  reward.ValueOf(TypeRewardData::Procent)};
    // An earlier bonus of this kind is overwritten, not added to.
    for (auto castle : castles) castle.Replace(bonus);
    manager->AddExcludedBonuses(reward.typeReward);
  }
};

class BonusLifestealForKillSystem final : public ApplyBonusSystem<TypeReward::LifestealForKill> {
  std::string_view Name() const override { return "BonusLifestealForKillSystem"; }
  // Unlike double attack, this kind is not excluded from later offers here.
  void Apply(const RewardBonus& reward) override { manager->EnableBonusLifestealForKill(reward); }
  void Run() override {
    // New choices come first, so that a bonus taken in this frame already counts for the kills
    // below.
    ApplyBonusSystem::Run();
    // Without a castle there is nobody to heal, and the kills wait for a later frame.
    if (castles.IsEmpty()) return;
    for (auto kill : kills) {
      // A kill worth 40 health at a stack of 0.5 gives the first castle 20.
      const float stolen =
          kill.Get<BonusLifestealKillData>().healthUnit * manager->BonusLifestealPercentStack();
      castles.First().Get<Health>().AddValue(stolen);
      kill.Destroy();
    }
  }
  Filter<BonusLifestealKillData> kills;
};

class BonusExplosionEnemySystem final : public ApplyBonusSystem<TypeReward::ExplosionEnemy> {
  std::string_view Name() const override { return "BonusExplosionEnemySystem"; }
  void Apply(const RewardBonus& reward) override {
    manager->EnableBonusExplosionEnemy(reward);
    manager->AddExcludedBonuses(reward.typeReward);
  }
  void Run() override {
    ApplyBonusSystem::Run();
    for (auto explosion : explosions) {
      // An explosion reported while the bonus is not enabled does no harm, but is still used up.
      if (const RewardBonus* bonus = manager->ExplosionEnemyData())
        Explode(explosion.Get<BonusExplosionEnemyData>().positionExplosion, *bonus);
      explosion.Destroy();
    }
  }

  void Explode(Vec2 center, const RewardBonus& bonus) const {
    // With no castle of the player the power is 0, and so is the damage.
    const float power = ownCastles.IsEmpty() ? 0 : ownCastles.Last().Get<Power>().value;
    for (auto enemy : enemies) {
      const Vec3 place = TargetPointExtensions::GetDefaultPosition(enemy);
      // Only the flat distance counts, and an enemy exactly at the radius is spared.
      if (std::hypot(place.x - center.x, place.y - center.y) >= bonus.GetRadius()) continue;
      Health& health = enemy.Get<Health>();
      // The factor multiplies the castle's power as it is: 3 with a power of 10 takes 30 health.
      health.AddValue(-bonus.GetProcentDamage() * power);
      // A unit brought to zero is only tagged here, not destroyed.
      if (health.currentValue <= 0) enemy.Add<TakeBonusExplosionDamageTag>();
    }
  }

  Filter<BonusExplosionEnemyData> explosions;
  // The player's own units are left out, so an explosion does not hurt them.
  Filter<UnitTag, Health> enemies{Exclude<NotTargetTag, PlayerTag>()};
  Filter<CastleTag, PlayerTag, Power> ownCastles;
};

class BonusMultiShotSystem final : public ApplyBonusSystem<TypeReward::MultiShot> {
  std::string_view Name() const override { return "BonusMultiShotSystem"; }
  void Apply(const RewardBonus& reward) override {
    for (auto castle : castles) castle.Replace(BonusMultiShot{reward.ValueOf(TypeRewardData::Procent)});
    manager->AddExcludedBonuses(reward.typeReward);
  }
};

}  // namespace

// Tagging has to stay ahead of the seven systems that apply, since their filters ask for the tag.
void CreateBonusSystem(SystemGroup& group) {
  group.Add<CheckConditionBonusSystem>();
  group.Add<BonusRewardSystem>();
  group.Add<BonusHealSystem>();
  group.Add<BonusPowerSystem>();
  group.Add<BonusHPSystem>();
  group.Add<BonusDoubleAttackSystem>();
  group.Add<BonusLifestealForKillSystem>();
  group.Add<BonusExplosionEnemySystem>();
  group.Add<BonusMultiShotSystem>();
}

}  // namespace Tovaru::Game::Systems
