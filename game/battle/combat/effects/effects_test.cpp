/*
 * Tests effects from the cast to their end, through the real systems. Cast executes an action at
 * once, which leaves wishes; they become effects on the next Tick, so a test ticks before it looks
 * at the target. Most ticks take 0.25 seconds, which a float holds exactly, so timers add up
 * without rounding. The tick that starts an effect does not use up its time: one of 1 second is
 * still on after four such ticks and gone after the fifth. The castle tests add a battle property
 * that lives outside the entity world.
 */
#include "game/battle/combat/effects/effects.h"

#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/timer.h"
#include "game/battle/testing/player.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

class EffectTest : public BattleTest {
 protected:
  // Lets the caster's skill do an action with these targets.
  void Cast(const std::string& action, std::vector<Entity> targets) { CastWith(skill, action, targets); }
  // Calls Execute directly, with no trigger or cooldown in between. Each call creates a new
  // action, so a duration that one action has kept does not carry over to the next cast.
  void CastWith(Entity with, const std::string& action, std::vector<Entity> targets) {
    with.Replace(SelectedTargets{std::move(targets)});
    Create<ActionTask>(action)->Execute(caster, with, world);
  }
  // Builds the action's JSON; the extra fields are added after the list of effects, with a comma
  // only if there are some.
  static std::string Effects(const std::string& effects, const std::string& fields = "") {
    return R"({ "type": "CreateEffectsContainer", "effects": [)" + effects + "]" +
           (fields.empty() ? "" : ", " + fields) + " }";
  }
  Entity AddSkill() { return AddEntity().Replace(Invoker{caster}); }
  // Counts effects that are on. Wishes and effects with a cancel condition have other components
  // and are not counted.
  size_t CountEffects() { return Filter<EffectsContainer>(world).Count(); }

  // Members are initialised in the order they are declared, so the caster has to stand before the
  // skill, whose Invoker it is.
  Entity caster =
      AddUnit(R"({ "id": "hero", "components": [{ "type": "Health", "value": 9 }] })", {}, kPlayer);
  Entity skill = AddSkill();
  // The round base values make the expected numbers easy to follow: half of the speed is 2, half
  // of the power is 5.
  Entity target = AddEntity().Replace(Power(10)).Replace(MovementSpeed(4)).Replace(Position{});
};

TEST_F(EffectTest, OnlyOneSlowHoldsAndTheOthersTakeNothingBack) {
  Cast(Effects(R"({ "type": "MovementSpeed", "percent": -50 })", R"("duration": 2)"), {target});
  Cast(Effects(R"({ "type": "MovementSpeed", "percent": -30 })", R"("duration": 1)"), {target});
  Tick(0.25f);
  // -50 percent of 4 leaves 2; if the second slow counted as well, it would be less.
  EXPECT_EQ(target.Get<MovementSpeed>().value, 2);
  // Five ticks in all: the slow of 1 second is over and the one of 2 seconds is left. The speed
  // stays at 2, so the end of the refused slow gave nothing back.
  Tick(0.25f, 4);
  EXPECT_EQ(CountEffects(), 1u);
  EXPECT_EQ(target.Get<MovementSpeed>().value, 2);
  Tick(0.25f, 4);
  EXPECT_EQ(CountEffects(), 0u);
  EXPECT_EQ(target.Get<MovementSpeed>().value, 4);
}

TEST_F(EffectTest, ASingleUseEndsAfterTheFrameInWhichItWasUsed) {
  const std::string stronger = Effects(R"({ "type": "Power", "percent": 50 })", R"("isSingleUse": true)");
  Cast(stronger, {target});
  Cast(stronger, {target});
  Tick(0.25f, 9);
  // 10 and twice 5, after more than two seconds without use: a single-use effect does not run out
  // by time.
  EXPECT_EQ(target.Get<Power>().value, 20);
  target.Get<ActiveEffects>().MarkAsUsed<Power>();
  target.Get<ActiveEffects>().MarkAsUsed<Power>();  // a second hit of the same frame uses the same one
  Tick(0.25f);
  // One of the two effects ended, so one share of 5 is left.
  EXPECT_EQ(target.Get<Power>().value, 15);
}

TEST_F(EffectTest, EndsWithItsTargetAlsoWhenThatVanished) {
  Entity other = AddEntity().Replace(Power(10));
  Cast(Effects(R"({ "type": "Power", "percent": 50 })"), {target, other});
  Tick(0.25f, 40);
  EXPECT_EQ(CountEffects(), 2u) << "no duration: it lasts";
  // The two ways for a target to go. The first entity no longer exists, so there is nothing to
  // give back to; the second is dead but still there, so its power has to return to 10.
  target.Destroy();
  other.Add<DeadTag>();
  Tick(0.25f);
  EXPECT_EQ(CountEffects(), 0u);
  EXPECT_EQ(other.Get<Power>().value, 10);
}

TEST_F(EffectTest, ChanceDurationAndImmunityDecide) {
  const std::string weaker =
      Effects(R"({ "type": "Power", "percent": -50 })", R"("effectType": "Debuff", "duration": 1)");
  Entity immune = AddEntity().Replace(Power(10)).Add<DebuffImmunityTag>();
  // The skill's 3 seconds stand against the 1 of the action, and a ChanceEffect of 1 has to mean
  // certain, or the cast would mostly fail.
  skill.Replace(Duration(3)).Replace(ChanceEffect(1));
  Cast(weaker, {immune, target});
  // Twelve ticks are exactly 3 seconds, and the effect is still on; the next tick ends it.
  Tick(0.25f, 12);
  EXPECT_EQ(target.Get<Power>().value, 5) << "the skill's own duration holds";
  EXPECT_EQ(immune.Get<Power>().value, 10);
  Tick(0.25f);
  EXPECT_EQ(target.Get<Power>().value, 10);

  Entity unblessed = AddEntity().Replace(Power(10)).Add<BuffImmunityTag>();
  // The target that is immune to debuffs takes the buff, and the one immune to buffs does not:
  // each immunity stops its own kind.
  Cast(Effects(R"({ "type": "Power", "percent": 50 })", R"("effectType": "Buff")"), {immune, unblessed});
  Tick(0.25f);
  EXPECT_EQ(immune.Get<Power>().value, 15);
  EXPECT_EQ(unblessed.Get<Power>().value, 10);

  int taken = 0;
  skill.Replace(ChanceEffect(30));  // per cent, as 0.3 is
  for (int i = 0; i < 1000; ++i) {
    Cast(weaker, {target});
    // Counts the wishes without a tick, so no effect ever starts. They are destroyed in each
    // round, or the next count would include them again.
    taken += int(Filter<CreateEffectsContainer>(world).Count());
    for (Entity effect : Filter<CreateEffectsContainer>(world)) effect.Destroy();
  }
  // 300 hits are expected from 1000 rolls at 0.3, with a standard deviation of about 14.5. The
  // margin of 50 is more than three times that, so a chance failure is rare.
  EXPECT_NEAR(taken, 300, 50);
}

TEST_F(EffectTest, DispelEndsTheOldestOfAKind) {
  // An effect without tasks is enough here, since only its kind and its age matter. The tick puts
  // it on the target's list, where the newest is at the back.
  auto add = [&](const char* type) {
    Cast(Effects("", std::string(R"("effectType": ")") + type + '"'), {target});
    Tick(0.25f);
    return target.Get<ActiveEffects>().effects.back();
  };
  Entity gone = add("Buff"), a = add("Buff"), poison = add("Debuff"), b = add("Buff"), c = add("Buff");
  // The destroyed effect stays in the list as its first entry. It must not use up the count of 2,
  // or b would survive.
  gone.Destroy();
  Cast(R"({ "type": "DispelEffects", "count": 2 })", {target});
  Tick(0.25f);
  EXPECT_FALSE(a.IsAlive() || b.IsAlive());
  EXPECT_TRUE(c.IsAlive() && poison.IsAlive());
  // The default count of 1 does not matter with All, and the buff c must be left alone.
  Cast(R"({ "type": "DispelEffects", "targetType": "Debuff", "countType": "All" })", {target});
  Tick(0.25f);
  EXPECT_TRUE(c.IsAlive() && !poison.IsAlive());
}

TEST_F(EffectTest, LastsUntilItsConditionsHold) {
  Cast(R"({ "type": "CreateEffectCancelCondition", "effects": [{ "type": "Power", "percent": 100 }],
            "conditions": [{ "type": "InRange" }] })",
       {target});
  // Five seconds pass with no end, as the skill has no InRangeTag yet and the condition does not
  // hold.
  Tick(0.25f, 20);
  EXPECT_EQ(target.Get<Power>().value, 20);
  // The tag goes on the skill, not on the target; a condition is given both.
  skill.Add<InRangeTag>();
  Tick(0.25f);
  EXPECT_EQ(target.Get<Power>().value, 10);
}

TEST_F(EffectTest, AMuteIsShortenedByEachSkillThatResists) {
  Entity ultimate = AddEntity(), passive = AddEntity(), base = AddEntity();
  ultimate.Get<Skill>().type = SkillType::Ultimate;
  passive.Get<Skill>().type = SkillType::Passive;
  for (Entity each : {ultimate, passive, base}) target.Get<Skills>().Add(each.Get<Skill>().type, each);
  const std::string mute = Effects(R"({ "type": "Mute" })", R"("duration": 4)");
  Cast(mute, {target});
  // Cast with another skill, so that the two mutes are held by different sources.
  CastWith(AddSkill(), Effects(R"({ "type": "Mute" })", R"("duration": 1)"), {target});
  Tick(1);
  EXPECT_TRUE(ultimate.Has<MutedTag>() && passive.Has<MutedTag>());
  EXPECT_FALSE(base.Has<MutedTag>());
  // Three ticks of a second: the mute of 1 second has let go, and the other keeps the tag on.
  Tick(1, 2);
  EXPECT_TRUE(ultimate.Has<MutedTag>()) << "the longer one still holds";
  Tick(1, 2);
  EXPECT_FALSE(ultimate.Has<MutedTag>());

  // The ultimate and the passive each halve the time, from 4 to 2 to 1. The first tick starts the
  // mute and the second ends it.
  target.Replace(MuteResist{0.5f});
  Cast(mute, {target});
  Tick(1);
  EXPECT_TRUE(passive.Has<MutedTag>());
  Tick(1);
  EXPECT_FALSE(passive.Has<MutedTag>()) << "one second of four is left";
}

TEST_F(EffectTest, AShieldAndASideAreGivenBackWhateverBecameOfTheSkill) {
  target.Add<AITag>();
  skill.Replace(Percent(0.5f));
  Cast(Effects(R"({ "type": "Shield" }, { "type": "SwitchSides" })", R"("duration": 1)"), {target});
  // This switch finds the target already switched and is refused. It ends first, and must not send
  // the target back early.
  Cast(Effects(R"({ "type": "SwitchSides" })", R"("duration": 0.5)"), {target});
  Tick(0.25f);
  EXPECT_EQ(target.Get<Shield>().value, 0.5f);
  // From here on the skill cannot be asked for its Percent, so the shield can only be taken back
  // by the amount that was recorded.
  skill.Destroy();
  Tick(0.25f, 2);
  EXPECT_TRUE(target.Has<PlayerTag>() && !target.Has<AITag>()) << "the second switch took no part";
  // The fifth tick ends the effect of 1 second, which restores the shield and the side together.
  Tick(0.25f, 2);
  EXPECT_EQ(target.Get<Shield>().value, 0);
  EXPECT_TRUE(target.Has<AITag>() && !target.Has<PlayerTag>());
}

// Runs whole units through their triggers, with no Cast. The attacker's first skill strikes for
// its power of 10, and its last one puts a single-use bonus of 50 percent on itself. The first
// blow takes 15 and uses the bonus up, and the later ones take 10.
TEST_F(EffectTest, AFighterStrengthensItsNextBlows) {
  const std::string blow = R"({ "components": [
      { "type": "FindTarget", "targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }] }],
    "activationTriggers": [{ "type": "Cooldown", "time": 1, "startPercent": 50 }],
    "executionConditions": [], "actionsOnCancel": [],
    "actionsOnExecute": [{ "type": "SelectTargets" }, { "type": "ChangeHealth", "changeStatType": "Subtract" }] })";
  AddUnit(
      R"({ "components": [{ "type": "Health", "value": 1 }, { "type": "Power", "value": 10 }], "skills": [)" +
          blow + R"(, null, {
    "components": [], "activationTriggers": [{ "type": "Cooldown", "time": 99, "startPercent": 100 }],
    "executionConditions": [], "actionsOnCancel": [],
    "actionsOnExecute": [{ "type": "SelectTargets", "who": "Invoker" },
      { "type": "CreateEffectsContainer", "isSingleUse": true, "effects": [{ "type": "Power", "percent": 50 }] }]
  }] })",
      {}, kPlayer);
  Entity enemy = AddUnit(R"({ "components": [{ "type": "Health", "value": 100 }] })", {1, 0}, kEnemy);
  std::vector<float> healths{100};
  for (int i = 0; i < 20; ++i) {
    Tick(0.25f);
    // Notes a health only when it has changed, so the result does not depend on the tick in which
    // a blow lands.
    if (float now = enemy.Get<Health>().currentValue; now != healths.back()) healths.push_back(now);
  }
  // Twenty ticks may bring more blows than the test is about; the start and the first three are
  // kept.
  healths.resize(4);
  EXPECT_THAT(healths, ElementsAre(100, 85, 75, 65));
}

// ---- Buffs of castles ----

class CastleBuffTest : public EffectTest {
 protected:
  CastleBuffTest() {
    player.StartBattle();
    player.battleProperties->all["range"] = range;
    // A percentage of 20, which the tests below expect as a share of 0.2.
    skill.Replace(Percent(20)).Get<Skill>();
    skill.Add<HeroBuffApplyMethod>();
    target.Add<CastleTag>();
  }
  FakeBattlePlayer player;
  std::shared_ptr<TestProperty> range = std::make_shared<TestProperty>(1.0f);
  // The duration of 0.25 is much shorter than the tests run, and the buff is still expected to be
  // on.
  const std::string buffRange =
      Effects(R"({ "type": "BuffRangeBaseAttackCastle", "propertyKey": "range" })", R"("duration": 0.25)");
};

TEST_F(CastleBuffTest, LastsAsLongAsItsHeroAndIsThereOnce) {
  // One target is the castle and the other has no CastleTag. The second cast meets a castle that
  // already has the buff. One effect out of three stays.
  Cast(buffRange, {target, AddEntity()});
  Cast(buffRange, {target});
  Tick(0.25f, 8);
  EXPECT_FLOAT_EQ(range->percent, 0.2f);
  EXPECT_EQ(CountEffects(), 1u) << "the refused ones are gone";
  // Changes the skill's Percent while the buff is on. If the end used the new value, the property
  // would not return to 0.
  skill.Get<Percent>().ApplyEffect(AbsoluteData(30));  // what was given is taken back, not this
  caster.Get<Health>().SetValue(0);
  Tick(0.25f);
  EXPECT_TRUE(IsDead(caster));
  EXPECT_FLOAT_EQ(range->percent, 0);
  EXPECT_FALSE(target.Has<CrossbowmanBuffTag>());
  EXPECT_FLOAT_EQ(skill.Get<HeroBuffApplyMethod>().upgControls[""].percent, -0.2f);
}

TEST_F(CastleBuffTest, IsTakenBackWhenTheBattleIsCleared) {
  Cast(buffRange, {target});
  Tick(0.25f);
  // The property is not an entity, so clearing the battle does not reset it by itself. The buff
  // has to be taken back before its entity goes, even with the battle systems switched off.
  systems->RemoveAllEntities<BattleEntity>();
  systems->SetBattleSystemsState(false);
  Tick(0.25f);
  EXPECT_FLOAT_EQ(range->percent, 0);
  EXPECT_EQ(world.Count(), 0u);
}

TEST_F(CastleBuffTest, BelowACancelConditionItEndsWithItsTargetToo) {
  Cast(R"({ "type": "CreateEffectCancelCondition", "conditions": [{ "type": "InRange" }],
            "effects": [{ "type": "BuffRangeBaseAttackCastle", "propertyKey": "range" }] })",
       {target});
  // The condition does not hold, because nothing has InRangeTag; so the target's removal is what
  // ends the buff.
  Tick(0.25f, 2);
  EXPECT_FLOAT_EQ(range->percent, 0.2f);
  systems->RemoveAllEntities<BattleEntity>();
  Tick(0.25f);
  EXPECT_FLOAT_EQ(range->percent, 0);
}

TEST_F(CastleBuffTest, ARefusedSecondCastLeavesTheFirstAlone) {
  caster.Add<CastleTag>();
  Tick(0.25f);  // gives it its view
  const std::string guard = Effects(
      R"({ "type": "ClanShield" }, { "type": "SetColorHealthBar", "color": "Yellow" }, { "type": "ReduceSpawnTime" })");
  Cast(guard, {caster});
  // The second cast is refused and its tried tasks are revoked. That must not remove the shield,
  // the colour or the spawn bonus of the first.
  Cast(guard, {caster});
  Tick(0.25f, 2);
  EXPECT_EQ(CountEffects(), 1u);
  EXPECT_FLOAT_EQ(caster.Get<ClanShield>().value, 0.2f);
  EXPECT_EQ(caster.Get<HealthBarColor>().color, HealthBarColorKind::Yellow);
  EXPECT_FLOAT_EQ(caster.Get<ReduceTimeSpawnBuff>().percentReduce, 0.2f);
}

TEST_F(CastleBuffTest, ARefusedEffectLeavesNothingOn) {
  target.Remove<CastleTag>();
  // Power comes first and is applied, then the second task refuses a target without CastleTag. The
  // whole effect is rolled back, so the power is 10 again and not 15.
  Cast(Effects(R"({ "type": "Power", "percent": 50 }, { "type": "ReturnDamageBuff" })"), {target});
  Tick(0.25f);
  EXPECT_EQ(target.Get<Power>().value, 10);
  EXPECT_EQ(CountEffects(), 0u);
}

TEST_F(CastleBuffTest, ASquadRaisesItsPropertiesOnce) {
  std::vector<Entity> squad{AddEntity(), AddEntity(), AddEntity()};
  // Three effects share one raise: the property goes up by 0.2 and not by 0.6. The key that no
  // property has must do no harm.
  Cast(Effects(R"({ "type": "BuffHeroSquad", "propertyKeyList": ["range", "unknown"] })"), squad);
  Tick(0.25f);
  EXPECT_FLOAT_EQ(range->percent, 0.2f);
  squad[0].Add<DeadTag>();
  squad[2].Add<DeadTag>();
  Tick(0.25f);
  EXPECT_FLOAT_EQ(range->percent, 0.2f) << "one is left";
  // The last one leaves by being marked with Destroy, not by dying; both have to count as gone.
  squad[1].Add<Destroy>();
  Tick(0.25f);
  EXPECT_FLOAT_EQ(range->percent, 0);
}

TEST_F(CastleBuffTest, IceProtectsTheCastleAndPushesItsEnemiesAway) {
  Entity tower = AddEntity(), base = AddEntity(), near = AddEntity(), far = AddEntity(), pushed = AddEntity();
  target.Replace(GroupUnits{tower, {}});
  target.Get<Skills>().Add(SkillType::Base, base);
  base.Get<CooldownTrigger>().Init(2, 0, true, false);
  // With a range of 5, the enemy at distance 3 is pushed by the 2 that are missing, along x. The
  // one at distance 6 is already outside, and the third is being pushed, so neither gets a new
  // push.
  near.Replace(Position{{3, 0}});
  far.Replace(Position{{0, 6}});
  pushed.Replace(Position{{1, 0}}).Add<Pushed>();
  base.Get<Targets>().SetTargets({near, far, pushed});
  skill.Replace(Duration(3)).Replace(Range(5));
  Cast(Effects(R"({ "type": "IceBlockCastle" })"), {target});
  Tick(0.25f, 12);
  EXPECT_TRUE(target.Has<IceBlock>() && tower.Has<IceBlock>());
  // The cooldown of 2 is lengthened by the 3 seconds of ice, and returns to 2 when it melts. The
  // push comes at that moment too, not at the start.
  EXPECT_EQ(base.Get<CooldownTrigger>().value, 5);
  EXPECT_FALSE(near.Has<PushToApply>());
  Tick(0.25f);
  EXPECT_FALSE(target.Has<IceBlock>() || tower.Has<IceBlock>());
  EXPECT_EQ(base.Get<CooldownTrigger>().value, 2);
  ASSERT_TRUE(near.Has<PushToApply>());
  EXPECT_EQ(near.Get<PushToApply>().distance, 2);
  EXPECT_EQ(near.Get<PushToApply>().direction.x, 1);
  EXPECT_FALSE(far.Has<PushToApply>() || pushed.Has<PushToApply>());
}

TEST_F(CastleBuffTest, ItStaysFrozenUntilTheLastFrostIsOver) {
  Entity base = AddEntity();
  target.Get<Skills>().Add(SkillType::Base, base);
  base.Get<CooldownTrigger>().Init(2, 0, true, false);
  // The shorter frost is cast one tick after the longer, so it ends while the first still holds.
  for (float seconds : {3.0f, 1.0f}) {
    skill.Replace(Duration(seconds));
    Cast(Effects(R"({ "type": "IceBlockCastle" })"), {target});
    Tick(0.25f);
  }
  // Ten ticks in all: the second frost ended at the sixth, the first lasts until the thirteenth.
  Tick(0.25f, 8);
  EXPECT_TRUE(target.Has<IceBlock>());
  Tick(0.25f, 4);
  EXPECT_FALSE(target.Has<IceBlock>());
  // Both frosts touched the same cooldown, and it still has to come back to exactly 2.
  EXPECT_EQ(base.Get<CooldownTrigger>().value, 2);
}

}  // namespace
}  // namespace Tovaru::Game
