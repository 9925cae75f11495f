/*
 * Drives hits through a battle world and checks what becomes of them: the health left, the number
 * shown, the damage returned and the records of who caused it. Many tests put a request straight
 * on a skill, run a tick and read the result; others run the action tasks that make such requests.
 * A request takes effect only in a tick, so requests made before the same tick are worked off
 * together. The fixture offers the world a display that merely collects what it is told to show.
 */
#include "game/battle/combat/damage/damage.h"

#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using testing::IsEmpty;

using Number = std::pair<DamageInfoKey, std::optional<float>>;

// Drops the entity, so expectations compare key and value alone. An empty value means that the key
// was shown without a number, which differs from showing 0.
class ShownNumbers final : public IDamageInfoContainer {
 public:
  void ShowInfo(const DamageInfoKey& key, Entity, std::optional<float> value) override {
    shown.emplace_back(key, value);
  }
  std::vector<Number> shown;
};

class DamageTest : public BattleTest {
 protected:
  DamageTest() { Offer<IDamageInfoContainer>(numbers); }

  // The extra components are pasted behind the closing brace of Health, so a non-empty string has
  // to begin with a comma.
  Entity AddTarget(float health, std::string components = "") {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": )" + std::to_string(health) + "}" +
                       components + "] }",
                   {1, 0}, kEnemy);
  }
  Entity AddAttacker() {
    return AddUnit(R"({ "components": [{ "type": "Health", "value": 100 }] })", {0, 0}, kPlayer);
  }
  // What somebody fires, with the skill by which it hits.
  Entity AddProjectile(Entity skill) {
    // These two links, to the unit and to the skill that fired, are the way by which a hit is
    // passed back from the projectile.
    return AddEntity().Replace(Invoker{skill.Get<Invoker>().entity}).Replace(ParentSkill{skill});
  }

  // Skips the action tasks and with them the scaling by Power: the values given here meet only the
  // critical roll, the armour and what follows.
  static void Request(Entity skill, std::vector<ChangeHealthData> entries) {
    skill.Replace(CreateChangeHealth{std::move(entries)});
  }
  static float HealthOf(Entity entity) { return entity.Get<Health>().currentValue; }

  ShownNumbers numbers;
};

// The modificator adds to the power: 100 * (1 + 0.5) = 150, and the certain critical hit doubles
// it to 300. The clan shield leaves 240, the armour 180, the absolute armour 170, and the shield
// halves that to 85, so 1000 becomes 915. The attacker gets 7 back once, which also shows that
// only one hit fell in the two ticks.
TEST_F(DamageTest, AHitIsScaledRolledSoftenedAndReturned) {
  Entity attacker = AddUnit(R"({
    "components": [{ "type": "Health", "value": 100 }, { "type": "CriticalChance", "value": 1 },
                   { "type": "CriticalMultiplier", "value": 2 }],
    "skills": [{
      "components": [{ "type": "Power", "value": 100 }, { "type": "PowerModificator", "value": 0.5 },
        { "type": "FindTarget", "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }] }],
      "activationTriggers": [], "executionConditions": [], "actionsOnCancel": [],
      "actionsOnExecute": [{ "type": "SelectTargets" },
        { "type": "ChangeHealth", "changeStatType": "Subtract", "damageInfoKey": "hit", "showValue": true }] }]
  })",
                            {0, 0}, kPlayer);
  Entity target = AddTarget(1000, R"(, { "type": "Armor", "value": 0.25 },
    { "type": "ArmorAbsolute", "value": 10 }, { "type": "DamageReturn", "value": 7 })");
  target.Replace(ClanShield(0.2f)).Replace(Shield(0.5f));
  Tick(0.25f, 2);
  EXPECT_FLOAT_EQ(HealthOf(target), 915);
  EXPECT_EQ(HealthOf(attacker), 93);
  // The critical hit replaces the key "hit" and shows no value, although the task asks for one.
  EXPECT_THAT(numbers.shown, ElementsAre(Number(DamageInfoKeys::crit, std::nullopt)));
}

TEST_F(DamageTest, ArmourTakesItsShare) {
  struct Case {
    float value;
    bool ignoresArmour;
    float armor, shield;
    float left;  // of 500
  };
  for (const Case& c : std::initializer_list<Case>{
           {-100, false, 0.25f, 0.5f, 475},
           {-8, false, 0.25f, 0.5f, 500},
           {-100, true, 0.25f, 0.5f, 400},
           {50, false, 0.25f, 0.5f, 500},
           {50, true, 0.25f, 0.5f, 550},
           {-100, false, 1, 0, 500},
           {-100, false, -0.5f, 0, 470},
           {-100, false, 0.25f, 1.2f, 510},  // more than a whole shield heals
       }) {
    Entity target = AddTarget(1000).Replace(ArmorAbsolute(10)).Replace(ClanShield(0.2f));
    // Starting at half of the full 1000 leaves room to see a heal as well as a loss.
    target.Get<Health>().SetValue(500);
    target.Get<Armor>().value = c.armor;
    target.Replace(Shield(c.shield));
    Entity skill = AddSkill(AddAttacker());
    if (c.ignoresArmour) skill.Add<IgnoreArmorTag>();
    Request(skill, {{target, c.value}});
    Tick(0.1f);
    EXPECT_FLOAT_EQ(HealthOf(target), c.left) << c.value << " " << c.armor << " " << c.shield;
  }
}

// With a chance of 1 the roll is certain: the hit of 10 becomes 20, the heal stays 5. The tag is
// needed for the heal to arrive at all.
TEST_F(DamageTest, ACriticalRollStrengthensHitsButNoHeals) {
  Entity attacker = AddAttacker().Replace(CriticalChance(1)).Replace(CriticalMultiplier(2));
  Entity hurt = AddTarget(100), healed = AddTarget(100);
  healed.Get<Health>().SetValue(50);
  Request(AddSkill(attacker).Add<IgnoreArmorTag>(), {{hurt, -10}, {healed, 5}});
  Tick(0.1f);
  EXPECT_EQ(HealthOf(hurt), 80);
  EXPECT_EQ(HealthOf(healed), 55);
}

// An empty key stands for plain damage and shows the loss as a positive number even without
// showValue, while no key shows nothing. Other keys show the value with its own sign, or only the
// key. The heal of 12 is shown in full although the target has lost nothing.
TEST_F(DamageTest, ShowsTheNumberThatTheKeyAsksFor) {
  struct Case {
    float value;
    std::optional<DamageInfoKey> key;
    bool showValue;
    std::vector<Number> shown;
  };
  for (const Case& c : std::initializer_list<Case>{
           {-12, DamageInfoKey(), false, {{DamageInfoKeys::damage, 12}}},
           {-12, std::nullopt, false, {}},
           {12, DamageInfoKey{"heal"}, true, {{DamageInfoKeys::heal, 12}}},
           {-12, DamageInfoKey{"miss"}, false, {{{"miss"}, std::nullopt}}},
           {0, DamageInfoKey(), true, {}},
       }) {
    numbers.shown.clear();
    Request(AddSkill(AddAttacker()).Add<IgnoreArmorTag>(),
            {{AddTarget(100), c.value, {}, c.key, c.showValue}});
    Tick(0.1f);
    EXPECT_EQ(numbers.shown, c.shown);
  }
  numbers.shown.clear();
  Entity target = AddTarget(100);
  // The first entry has no key and takes all 100, so the critical one finds no health and must
  // stay silent.
  Request(AddSkill(AddAttacker()), {{target, -100}, {target, -12, {}, DamageInfoKeys::crit}});
  Tick(0.1f);
  EXPECT_THAT(numbers.shown, IsEmpty()) << "nothing was left for the critical hit";
}

// The percentage is taken from 400, not from the 300 left: 100 + 10 = 110, and 300 - 110 = 190.
// Both tasks write to the same skill before the tick, so the second must not displace the first.
TEST_F(DamageTest, APercentageCountsOnFullHealthAndAllBlowsOfAFrameAddUp) {
  Entity target = AddTarget(400);
  target.Get<Health>().SetValue(300);
  Entity skill = AddSkill(AddAttacker());
  skill.Replace(Power(10)).Replace(SelectedTargets{{target}});
  for (const char* task :
       {R"({ "type": "ChangeHealth", "changeStatType": "Subtract" })",
        R"({ "type": "ChangeHealthPercentage", "changeStatType": "Subtract", "percentage": 25 })"})
    EXPECT_TRUE(Create<ActionTask>(task)->Execute(skill.Get<Invoker>().entity, skill, world));
  Tick(0.1f);
  EXPECT_EQ(HealthOf(target), 190);
}

// The effect is marked as used although the only target is dead, and no request is left on the
// skill.
TEST_F(DamageTest, AHitSpendsTheUnitsSingleUsePowerEvenWhenAllTargetsAreGone) {
  Entity attacker = AddAttacker();
  Entity effect = AddEntity().Add<EffectsContainer>().Add<SingleUseEffectTag>();
  attacker.Get<ActiveEffects>().AddEffect<Power>(effect);
  Entity skill = AddSkill(attacker).Replace(SelectedTargets{{AddTarget(10).Add<DeadTag>()}});
  Create<ActionTask>(R"({ "type": "ChangeHealth" })")->Execute(attacker, skill, world);
  EXPECT_TRUE(effect.Has<UsedEffectTag>());
  EXPECT_FALSE(skill.Has<CreateChangeHealth>());
}

// The percentage becomes a fraction that stops at 1, so 150 gives 1 and 30 gives 0.3.
TEST_F(DamageTest, AHeroPutsItsShareOnTheSkillsPower) {
  for (auto [percent, share] : {std::pair(150.0f, 1.0f), std::pair(30.0f, 0.3f)}) {
    Entity skill = AddEntity().Add<PowerModificator>().Replace(HeroPowerModPercent(percent));
    Create<ActionTask>(R"({ "type": "ChangePowerModificatorHero" })")->Execute({}, skill, world);
    EXPECT_FLOAT_EQ(skill.Get<PowerModificator>().value, share);
  }
}

// Each hit of 20 returns the fixed 7 and half of the damage, 17 in all. The direct hit and the
// projectile's hit cost the attacker 34 together. The heal returns nothing and, lacking
// IgnoreArmorTag, restores nothing either.
TEST_F(DamageTest, HitsCostWhoeverAnswersForThem) {
  Entity thorny = AddTarget(1000).Replace(DamageReturn(7)).Replace(ReturnDamageBuff{0.5f});
  Entity attacker = AddAttacker();

  // Each of its hits, also by a projectile; no heals.
  Request(AddSkill(attacker), {{thorny, -20}, {thorny, 20}});
  Request(AddSkill(AddProjectile(AddSkill(attacker))), {{thorny, -20}});
  Tick(0.1f);
  EXPECT_EQ(HealthOf(attacker), 100 - 2 * (7 + 10));

  // A poison works in its victim's name, and a burning patch has no health to lose.
  Entity patch = AddEntity().Add<UnitData>();
  Request(AddSkill(thorny), {{thorny, -20}});
  Request(AddSkill(patch), {{thorny, -20}});
  Tick(0.1f);
  EXPECT_EQ(HealthOf(thorny), 1000 - 4 * 20);
  // Returning damage must not give the patch a Health component that it never had.
  EXPECT_FALSE(patch.Has<Health>());
}

// Only the hit of 50 is dropped, so 50 + 20 = 70.
TEST_F(DamageTest, IceStopsHitsAndLetsHealsThrough) {
  Entity frozen = AddTarget(100).Add<IceBlock>();
  frozen.Get<Health>().SetValue(50);
  Request(AddSkill(AddAttacker()).Add<IgnoreArmorTag>(), {{frozen, -50}, {frozen, 20}});
  Tick(0.1f);
  EXPECT_EQ(HealthOf(frozen), 70);
}

// The arrow's skill hits in the arrow's name; the record must reach the bow and the shooter
// exactly once each, still with the full -30.
TEST_F(DamageTest, AProjectilesHitIsToldInTheNameOfItsUnit) {
  Entity target = AddTarget(100), shooter = AddAttacker(), other = AddAttacker();
  Entity bow = AddSkill(shooter), arrow = AddProjectile(bow);
  Request(AddSkill(arrow), {{target, -30}});
  Request(AddSkill(other), {{target, -90}});
  Tick(0.1f);
  for (Entity entity : {arrow, bow, shooter}) {
    const auto& caused = entity.Get<HealthChangeInvoker>();
    ASSERT_EQ(caused.All().size(), 1u);
    EXPECT_EQ(caused.GetDamage(), -30);
    EXPECT_EQ(caused.All()[0].entity, target);
  }
  // Both took more than was left in the end, so both have killed it.
  EXPECT_THAT(target.Get<DeathInfo>().killers, ElementsAre(shooter, other));
  ASSERT_EQ(shooter.Get<DeathTargetsByInvoker>().victims.size(), 1u);
  EXPECT_EQ(shooter.Get<DeathTargetsByInvoker>().victims[0].entity, target);

  // These records outlive the tick that wrote them, so that others can read them, and are gone
  // after the next one.
  Tick(0.1f);
  EXPECT_FALSE(shooter.Has<HealthChangeInvoker>());
  EXPECT_FALSE(shooter.Has<DeathTargetsByInvoker>());
}

}  // namespace
}  // namespace Tovaru::Game
