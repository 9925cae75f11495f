/*
 * Checks the summoning tasks: where units appear, how many come, when an empty place is filled
 * again and who dies with whom. The fixture has a dog blueprint with 10 health, a summoner on the
 * player's side at {5, 5} and a bare skill entity, on which the tests run actions, effects and
 * triggers directly. The kennel test instead lets a unit's own skill drive the pair of trigger and
 * action. Where waiting matters, time moves in ticks of 0.25, so a wait of 1 takes four.
 */
#include "game/battle/combat/summons/summons.h"

#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class SummonsTest : public BattleTest {
 protected:
  SummonsTest() {
    Define<UnitBlueprintData>(R"({ "id": "dog", "components": [{ "type": "Health", "value": 10 }] })", "dog");
  }
  // The fields are the inside of a JSON object, without braces, and follow the unit.
  std::shared_ptr<ActionTask> Summoning(const std::string& type, const std::string& fields) {
    return Create<ActionTask>(R"({ "type": ")" + type + R"(", "unit": "dog", )" + fields + " }");
  }
  // Dogs placed with AddUnit lack the tag and are not listed. Tests that use an index rely on the
  // order in which the units came.
  std::vector<Entity> Dogs() { return Filter<SummonedUnitTag>(world).ToVector(); }

  Entity summoner = AddUnit(R"({ "components": [{ "type": "Health", "value": 100 }] })", {5, 5}, kPlayer);
  // Must be declared after summoner, which its initializer reads.
  Entity skill = AddEntity().Replace(Invoker{summoner});
};

TEST_F(SummonsTest, TheyComeToTheTargetsInTurnAndLiveForTheirTime) {
  std::vector<Entity> targets;
  for (float x : {1.0f, 2.0f, 3.0f}) targets.push_back(AddEntity().Replace(Position{Vec2{x, 0}}));
  skill.Replace(SelectedTargets{targets});
  Summoning("SummonUnit", R"("count": 5, "lifetime": 1, "spawnOffsetY": 2)")->Execute(summoner, skill, world);
  std::vector<Vec2> places;
  for (Entity dog : Dogs()) places.push_back(dog.Get<Position>().value.Flat());
  // No radius is given, so each dog stands exactly at its target plus the offset, and the fourth
  // and fifth start again with the first target.
  EXPECT_EQ(places, (std::vector<Vec2>{{1, 2}, {2, 2}, {3, 2}, {1, 2}, {2, 2}}));
  EXPECT_TRUE(Dogs()[0].Has<PlayerTag>());
}

TEST_F(SummonsTest, ALuckySkillSummonsTwiceAsMany) {
  skill.Replace(CriticalChance(1));
  Summoning("SummonUnit", R"("count": 2, "lifetime": 1)")->Execute(summoner, skill, world);
  const auto dogs = Dogs();
  ASSERT_EQ(dogs.size(), 4u);
  EXPECT_EQ(Filter<CriticalSummonTag>(world).ToVector(), (std::vector{dogs[2], dogs[3]}));
}

TEST_F(SummonsTest, TheyDieWithTheirSummoner) {
  Summoning("SummonUnitTutorial", R"("count": 1)")->Execute(summoner, skill, world);
  Entity dog = Dogs()[0];
  Tick(0.25f, 2);
  EXPECT_FALSE(IsDead(dog));
  summoner.Get<Health>().SetValue(0);
  Tick(0.25f, 2);
  EXPECT_TRUE(IsDead(dog));
}

TEST_F(SummonsTest, AnEmptyPlaceIsFilledAgainAfterAWhile) {
  auto summon = Summoning("SummonUnit", R"("count": 2, "disableLifetime": true)");
  auto trigger = Create<TriggerTask>(R"({ "type": "SummonDeath", "time": 1 })");
  auto isTime = [&] { return trigger->Check(summoner, skill, world) == TriggerTaskResult::Success; };
  // The skill has no SummonedUnits before the first summoning, so the trigger passes without any
  // wait.
  EXPECT_TRUE(isTime()) << "there are none yet";
  // The second round waits on the timer entities that the first one left, so it covers starting a
  // wait over as well as starting one.
  for (int round = 0; round < 2; ++round) {
    // In the second round both places are full, and this call must add nobody.
    summon->Execute(summoner, skill, world);
    EXPECT_FALSE(isTime());
    const auto dogs = Dogs();
    ASSERT_EQ(dogs.size(), 2u);
    dogs[1].Destroy();
    // This check notices the loss and starts the wait; ticks before it would not count.
    EXPECT_FALSE(isTime());
    Tick(0.25f, 3);
    EXPECT_FALSE(isTime());
    Tick(0.25f);
    EXPECT_TRUE(isTime());
    summon->Execute(summoner, skill, world);
    EXPECT_EQ(Dogs().size(), 2u);
    EXPECT_EQ(Dogs()[0], dogs[0]) << "who lives keeps its place";
  }
}

TEST_F(SummonsTest, WhoComesWithAnotherIsNotAwaitedAnyMore) {
  auto summon = Summoning("SummonUnit", R"("count": 2, "disableLifetime": true)");
  auto trigger = Create<TriggerTask>(R"({ "type": "SummonDeath", "time": 1 })");
  summon->Execute(summoner, skill, world);
  // The first dog is lost two ticks before the second. After the loop its place has waited 1
  // second and the other only 0.5.
  for (Entity dog : Dogs()) {
    dog.Destroy();
    trigger->Check(summoner, skill, world);
    Tick(0.25f, 2);
  }
  ASSERT_EQ(trigger->Check(summoner, skill, world), TriggerTaskResult::Success);
  // One place was ready, but both are filled, so the timer still running for the second has to be
  // stopped too.
  summon->Execute(summoner, skill, world);
  EXPECT_EQ(Dogs().size(), 2u);
  for (const auto& slot : skill.Get<SummonedUnits>().slots)
    EXPECT_EQ(slot.timer.Get<CooldownTrigger>().TimeLeft(), 0);
}

TEST_F(SummonsTest, AKennelSendsItsDogsAgainForAsLongAsItStands) {
  Entity kennel = AddUnit(R"({
    "components": [{ "type": "Health", "value": 100 }],
    "skills": [{
      "components": [],
      "activationTriggers": [{ "type": "SummonDeath", "time": 1 }],
      "executionConditions": [],
      "actionsOnExecute": [{ "type": "SummonUnit", "unit": "dog", "count": 2, "disableLifetime": true }],
      "actionsOnCancel": []
    }]
  })",
                          {0, 0}, kEnemy);
  auto living = [&] { return Filter<SummonedUnitTag>(world, Exclude<DeadTag>()).Count(); };
  Tick(0.25f, 8);
  ASSERT_EQ(living(), 2u);
  Dogs()[0].Get<Health>().SetValue(0);
  // The wait of four ticks starts only when the trigger has noticed the death, so after five the
  // place is still empty and the sixth fills it.
  Tick(0.25f, 5);
  EXPECT_EQ(living(), 1u);
  Tick(0.25f);
  EXPECT_EQ(living(), 2u);
  kennel.Get<Health>().SetValue(0);
  Tick(0.25f, 3);
  EXPECT_EQ(living(), 0u);
}

TEST_F(SummonsTest, ASideIsFilledUpToTheCount) {
  const auto* data = Define<ActionBlueprintData>(
      R"([{ "type": "SummonUnitRadiusLimit", "unit": "dog", "count": 3, "radiusSpawnMin": 2, "radiusSpawnMax": 2 }])");
  auto tasks = ActionBlueprint(data, {}).CreateTasksContainer();
  skill.Get<Skill>().actionsOnExecuteTasks = tasks;
  const auto& dog = *Define<UnitBlueprintData>(R"({ "id": "dog", "components": [] })");
  AddUnit(dog, {1, 1}, kPlayer);
  AddUnit(dog, {9, 9}, kEnemy);
  AddUnit(dog, {9, 1}, kPlayer);
  // Of the three dogs placed by hand the enemy's doesn't count, so two are present and one is
  // missing.
  tasks->Item(0).Execute(summoner, skill, world);
  ASSERT_EQ(Dogs().size(), 1u);
  EXPECT_NEAR(Distance(Dogs()[0].Get<Position>().value, {5, 5}), 2, 1e-4);

  struct Upgrade {
    float value;
    size_t summoned;
  };
  // 3.5 is rounded to 4 and brings one more. 2.5 becomes 2, which is fewer than are there, and
  // nobody leaves. 5 brings one again.
  for (Upgrade each : {Upgrade{3.5f, 2}, Upgrade{2.5f, 2}, Upgrade{5, 3}}) {
    data->components[0]->Apply(skill, each.value);
    EXPECT_EQ(Dogs().size(), each.summoned) << each.value;
  }
}

TEST_F(SummonsTest, ThoseWhoKeepARadiusStandApart) {
  // Equal radii put all five on one circle. Four take the quarter places, and the fifth stands 45
  // degrees from the last, about 1.53 away, which is why the limit below is 1.
  auto summon = Summoning("SummonUnitRadiusLimit", R"("count": 5, "radiusSpawnMin": 2, "radiusSpawnMax": 2)");
  summon->Execute(summoner, skill, world);
  const auto dogs = Dogs();
  ASSERT_EQ(dogs.size(), 5u);
  for (size_t i = 0; i < dogs.size(); ++i) {
    for (size_t j = 0; j < i; ++j)
      EXPECT_GT(Distance(dogs[i].Get<Position>().value, dogs[j].Get<Position>().value), 1) << i << ", " << j;
  }
}

class RandomSummonTest : public SummonsTest {};

TEST_F(RandomSummonTest, OneAtATimeAsStrongAsItsSummoner) {
  auto effect = Create<EffectTask>(R"({ "type": "RandomSummon", "units": ["dog"], "cooldownSpawn": 9 })");
  auto& cooldown = skill.Get<CooldownTrigger>();
  cooldown.Init(2, 0, true, false);
  // Only the health has a share; the empty list for power means a full one.
  skill.Replace(SummonCoefficients{{0.5f}, {}});
  auto apply = [&] { effect->Apply(summoner, summoner, skill, {}, world); };
  apply();
  // Finds the first dog still there and must not bring another.
  apply();
  ASSERT_EQ(Dogs().size(), 1u);
  EXPECT_EQ(Dogs()[0].Get<Health>().totalValue, 50);
  Dogs()[0].Destroy();
  apply();
  EXPECT_EQ(Dogs().size(), 0u);
  EXPECT_EQ(cooldown.value, 9) << "the next one takes its time";
  apply();
  EXPECT_EQ(Dogs().size(), 1u);
  EXPECT_EQ(cooldown.value, 2);
}

}  // namespace
}  // namespace Tovaru::Game
