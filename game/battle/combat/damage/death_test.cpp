/*
 * Follows units from empty health to their fall and checks that each consequence comes once. The
 * tests set health to zero directly and leave the death to the following ticks. A unit falls only
 * when it has a view, so tests of the fall first run a tick to get one. Kills are counted by a
 * listener that the fixture offers to the world.
 */
#include "game/battle/combat/damage/death.h"

#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using testing::IsEmpty;

class Kills final : public IKillEnemyEvents {
 public:
  void OnEvent(bool isBoss) override { bosses.push_back(isBoss); }
  std::vector<bool> bosses;  // one entry per kill
};

class DeathTest : public BattleTest {
 protected:
  DeathTest() { Offer<IKillEnemyEvents>(kills); }
  // The id lets a test see which hero is asked to return. Extra components must begin with a
  // comma, as they follow the one for Health.
  Entity AddFighter(Side side = kEnemy, std::string components = "") {
    return AddUnit(
        R"({ "id": "fighter", "components": [{ "type": "Health", "value": 10 })" + components + "] }", {0, 0},
        side);
  }
  // Leaves DeadTag to the systems, so the unit is not dead before the next tick.
  static void Empty(Entity unit) { unit.Get<Health>().SetValue(0); }
  Kills kills;
};

// Four ways to die side by side: a boss, a unit nobody could aim at, one still being prepared and
// a hero. All fall, but only the first two count as kills, and only the hero is asked for again.
TEST_F(DeathTest, TheDeadFallAndAreToldOfOnce) {
  Entity boss = AddFighter().Add<BossTag>(), untouchable = AddFighter().Add<NotTargetTag>();
  Entity prepared = AddFighter().Add<PrepareBattleUnitTag>(), hero = AddFighter(kPlayer).Add<HeroTag>();
  Tick(0.1f);
  for (Entity unit : {boss, untouchable, prepared, hero}) Empty(unit);
  Tick(0.1f);
  EXPECT_THAT(kills.bosses, ElementsAre(true, false)) << "the boss and the untouchable one, but no hero";
  Filter<SpawnHeroEvent, StartSpawnTimer> returns(world);
  ASSERT_EQ(returns.Count(), 1u);
  EXPECT_EQ(returns.First().Get<SpawnHeroEvent>().idHero, "fighter");
  for (Entity unit : {boss, prepared}) {
    EXPECT_TRUE(unit.Has<NotTargetTag>());
    EXPECT_EQ(unit.Get<UnitController>().animation->CurrentAnimationType(), AnimationType::Death);
  }
  // Another tick finds the same dead and must not report them a second time.
  Tick(0.1f);
  EXPECT_EQ(kills.bosses.size(), 2u);
  Tick(1, 2);
  for (Entity unit : {boss, untouchable, prepared, hero}) EXPECT_FALSE(unit.IsAlive()) << "bodies go";
}

// The one who came as an enemy counts though it now fights for the player; the one who came from
// the player's side does not, hence one kill out of two deaths.
TEST_F(DeathTest, AnEnemyWhoHasChangedSidesStillCountsAsOne) {
  Entity turned = AddFighter(kPlayer).Replace(SwitchedSides{}), lost = AddFighter().Replace(SwitchedSides{});
  Tick(0.1f);
  for (Entity unit : {turned, lost}) Empty(unit);
  Tick(0.1f, 2);
  EXPECT_EQ(kills.bosses.size(), 1u);
}

// Without a view the unit is dead and no longer a target, but its kill is held back, not lost: it
// is told once the view exists.
TEST_F(DeathTest, WhoDiesBeforeItIsSeenFallsWhenItIs) {
  systems->SetPreBattleSystemsState(false);  // these make the views
  Entity unseen = AddFighter();
  Empty(unseen);
  Tick(0.1f, 3);
  EXPECT_TRUE(unseen.Has<NotTargetTag>());
  EXPECT_THAT(kills.bosses, IsEmpty());
  systems->SetPreBattleSystemsState(true);
  Tick(0.1f, 3);
  EXPECT_EQ(kills.bosses.size(), 1u);
}

TEST_F(DeathTest, EachDeadEnemyHealsTheCastleOnce) {
  Entity castle = AddFighter(kPlayer, R"(, { "type": "Vampirism", "value": 2 })").Add<MainCastleTag>();
  // Starting at 1 leaves room for healing: two enemies give 2 each, the player's own unit gives
  // nothing, and 5 is reached.
  castle.Get<Health>().SetValue(1);
  for (Side side : {kEnemy, kEnemy, kPlayer}) Empty(AddFighter(side));
  Tick(0.1f, 3);
  EXPECT_EQ(castle.Get<Health>().currentValue, 5);
}

TEST_F(DeathTest, ALifetimeWithoutItsTimerIsOver) {
  Entity summon = AddFighter(kPlayer, R"(, { "type": "Lifetime", "duration": 1 })");
  Entity doomed = AddFighter(kPlayer, R"(, { "type": "Lifetime", "duration": 1 })");
  summon.Get<Lifetime>().CreateTimer(summon, world);
  // Two ticks of 0.25 at double speed use up the whole second. The time left is then 0, but the
  // summon is not dead until the ticks that follow.
  time.scale = 2;
  Tick(0.25f, 2);
  EXPECT_TRUE(IsDead(doomed));
  EXPECT_TRUE(doomed.Has<LifeTimeDeadTag>());
  EXPECT_FALSE(IsDead(summon));
  EXPECT_EQ(summon.Get<Lifetime>().TimeLeft(), 0);
  Tick(0.25f, 2);
  EXPECT_TRUE(IsDead(summon));
}

TEST_F(DeathTest, ASkillKillsOutrightOrOnlyStops) {
  Entity killed = AddFighter(), stopped = AddFighter(), skill = AddEntity();
  Tick(0.1f);
  // The empty entity and the one without components must be passed over without disturbing the
  // rest.
  skill.Replace(SelectedTargets{{killed, Entity(), AddEntity()}});
  Create<ActionTask>(R"({ "type": "SetDeath", "setHealth": true })")->Execute({}, skill, world);
  skill.Replace(SelectedTargets{{stopped}});
  Create<ActionTask>(R"({ "type": "SetDeath", "setMove": true })")->Execute({}, skill, world);
  Tick(0.1f);
  EXPECT_TRUE(IsDead(killed));
  EXPECT_FALSE(IsDead(stopped));
}

}  // namespace
}  // namespace Tovaru::Game
