/*
 * Plays battles between one location's enemies, the castle and at most one guard, and reads from
 * the entities what the enemies do. Begin rewrites the location's first wave, opens the way there
 * and starts the battle; EnemyOf then finds a fighter by class, and PostGuard puts a bystander in
 * his way. The parameterised test has Watch gather a set of deeds and compares it with the exact
 * set expected, so a missing deed fails as surely as an extra one. The remaining tests each set up
 * one special case and look at health, shield, power, tags or ids directly.
 */
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/view/units/battle_units_controller.h"
#include "game/core/asset_config.h"
#include "tests/battle_testing.h"

namespace Tovaru::Game {
namespace {

using Deeds = std::set<std::string>;

// The story's own enemies against a castle and one guard, in fights that nobody wins soon.
class EnemiesTest : public PlayedBattleTest {
 protected:
  // The location counts from zero here, while Fighter counts from one. Each slot of counts belongs
  // to the class whose number is one higher, so {0, 1} sends one Fast enemy.
  void Begin(int32_t location, std::array<int32_t, StepData::kSlots> counts, float health, float damage = 1) {
    // The wave is held by reference, so the health and damage written below go into the stored
    // wave itself. That has to happen before StartBattle.
    WaveData& wave = SetWaves({Wave(2, counts), Wave(600, {})}, size_t(location))[0];
    wave.properties[0].value = health;
    wave.properties[1].value = damage;
    // Marks the locations before this one as passed and sets their reward state. For location 0
    // the loop does nothing.
    for (int32_t before = 0; before < location; ++before) {
      Story().SetPassedLocation(before, false);
      Story().GetLocation(before)->SetRewardState(true);
    }
    game.StartBattle(location);
    // Tests look for their enemies right after Begin, so the first ones must be on the field by
    // now.
    game.driver->Skip(2);
  }

  // He has nothing but his blow and a trick that he never shows, so whatever happens is the enemy's doing.
  static Entity PostGuard(Vec2 place) {
    // The trick's lists of components, conditions and actions are empty, so it has nothing to
    // carry out even when its health trigger fires.
    const auto* kind = The<Blueprints::BlueprintStore>().Define<Blueprints::UnitBlueprintData>("", R"({
      "id": "guard", "actionsOnMove": "lists/approach",
      "skills": ["skills/blow", null, { "id": "trick", "activationTriggers": [{ "type": "HealthValue" }],
                 "components": [], "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [] }],
      "components": [{ "type": "SkeletonAsset", "data": "hero" }, { "type": "Health", "value": 500 },
                     { "type": "Power", "value": 1 }, { "type": "MovementSpeed", "value": 1 }] })");
    return BattleUnitsController::Spawn(GetWorld(), std::make_shared<UnitInfo>(kind, true), place,
                                        EntityType::Battle);
  }

  // Returns the first match in the order that All gives, or an empty Entity when nobody of that
  // class is there.
  static Entity EnemyOf(ClassType type) {
    for (Entity enemy : All<AITag, UnitTag, UnitData>()) {
      if (enemy.Get<UnitData>().unitInfo->Class() == type) return enemy;
    }
    return {};
  }

  // The two kinds of shield are added, so a unit counts as shielded whichever of them it has.
  static float ShieldOf(Entity unit) { return ValueOf<Shield>(unit) + ValueOf<ClanShield>(unit); }

  // Looks at the field every 0.2 seconds, about 150 times in 30 seconds, and stops early when the
  // enemy dies. What comes and goes between two glances is missed.
  Deeds Watch(Entity enemy, float seconds) {
    constexpr float kGlance = 0.2f;
    const float firstPower = ValueOf<Power>(enemy);
    Deeds deeds;
    for (float time = 0; time < seconds && !IsDead(enemy); time += kGlance) {
      // Health is compared with the glance before, because hits lower it meanwhile. A fall from
      // 200 to 190 followed by a rise to 193 in the next glance still counts as healing. Power is
      // compared with its value at the start instead.
      const float health = enemy.Get<Health>().currentValue;
      game.driver->Skip(kGlance);
      if (enemy.Get<Health>().currentValue > health) deeds.insert("heals");
      if (ValueOf<Power>(enemy) > firstPower) deeds.insert("rages");
      for (Entity each : All<AITag, UnitTag>()) {
        if (ShieldOf(each) > 0) deeds.insert(each == enemy ? "shields itself" : "shields others");
      }
      NoteWhatIsOnTheField(deeds);
    }
    return deeds;
  }

 private:
  // Shots, fixed points and summoned units count on the enemy's side, slowness on the player's.
  // Muted units and poison count whoever bears them, so the wave and the guard must not bring any
  // of their own.
  static void NoteWhatIsOnTheField(Deeds& deeds) {
    if (!All<AITag, ProjectileTag>().empty()) deeds.insert("shoots");
    if (!All<AITag, FixedPointTag>().empty()) deeds.insert("burns");
    if (!All<AITag, SummonedUnitTag>().empty()) deeds.insert("summons");
    if (!All<PlayerTag, SlowMovementSpeedTag>().empty()) deeds.insert("slows");
    if (Castle().Has<IceBlock>()) deeds.insert("freezes");
    if (!All<MutedTag>().empty()) deeds.insert("silences");
    for (Entity skill : All<Skill>()) {
      if (skill.Get<Skill>().Id() == "poison") deeds.insert("poisons");
    }
  }
};

// The id is also the name of the test case through IdOf, so within a suite it must be unique and
// made of letters, digits and underscores.
struct Fighter {
  int32_t location;  // from 1
  ClassType type;
  std::string id;
  Deeds deeds;
};

class FighterTest : public EnemiesTest, public testing::WithParamInterface<Fighter> {};

TEST_P(FighterTest, DoesItsOwnThingAndNoOther) {
  const auto& [location, type, id, deeds] = GetParam();
  // The others are soldiers. They come from all sides, and some of them past him.
  std::array<int32_t, StepData::kSlots> counts{deeds.contains("shields others") ? 8 : 0};
  // Set after the soldiers, so the pharaoh's wave becomes {8, 0, 0, 0, 1}.
  counts[size_t(type) - 1] = 1;
  Begin(location - 1, counts, type == ClassType::Boss ? 200 : 600);
  const Entity enemy = EnemyOf(type);
  ASSERT_TRUE(enemy.IsAlive());
  EXPECT_EQ(enemy.Get<UnitData>().unitInfo->Id(), id);
  // Puts the guard two units from the origin on the line towards the enemy: for one at (6, 8) the
  // direction is (0.6, 0.8) and the place (1.2, 1.6).
  PostGuard(enemy.Get<Position>().value.Flat().Normalized() * 2);
  EXPECT_EQ(Watch(enemy, 30), deeds);
}

std::string IdOf(const testing::TestParamInfo<Fighter>& info) { return info.param.id; }

INSTANTIATE_TEST_SUITE_P(EnemiesBosses, FighterTest,
                         testing::ValuesIn(std::vector<Fighter>{
                             {1, ClassType::Boss, "ogre", {"slows"}},
                             {2, ClassType::Boss, "mummy", {"shoots", "poisons"}},
                             {3, ClassType::Boss, "yeti", {"shields itself"}},
                             {4, ClassType::Boss, "glutton", {"heals"}},
                             {5, ClassType::Boss, "fire_priest", {"shoots", "burns"}},
                             {6, ClassType::Boss, "mirror_yeti", {"shoots"}},
                             {7, ClassType::Boss, "wolf_lord", {"summons", "silences"}},
                             {8, ClassType::Boss, "pharaoh", {"shields others"}},
                             {9, ClassType::Boss, "ice_king", {"shoots", "freezes"}}}),
                         IdOf);

INSTANTIATE_TEST_SUITE_P(EnemiesSoldiers, FighterTest,
                         testing::ValuesIn(std::vector<Fighter>{
                             {1, ClassType::Ranger, "thrower", {"shoots", "poisons"}},
                             {2, ClassType::Meele, "skeleton", {"heals"}},
                             {2, ClassType::Fast, "scorpion", {"poisons"}},
                             {2, ClassType::Ranger, "lizard", {"shoots"}},
                             {3, ClassType::Meele, "imp", {"rages"}},
                             {3, ClassType::Tank, "walrus", {"shields itself"}},
                             {3, ClassType::Ranger, "snowman", {"shoots", "slows"}}}),
                         IdOf);

// The wolf must hurt the castle within ten seconds and leave the guard at full health, which
// Percent gives as 1.
TEST_F(EnemiesTest, AWolfRunsPastTheGuard) {
  Begin(2, {0, 1}, 1e5f);
  const Entity guard = PostGuard(EnemyOf(ClassType::Fast).Get<Position>().value.Flat().Normalized() * 2);
  game.driver->Skip(10);
  EXPECT_EQ(guard.Get<Health>().Percent(), 1);
  EXPECT_LT(Castle().Get<Health>().Percent(), 1);
}

// Or he and the castle's repair would go on for ever, or he would pelt a hero who may not go so far out.
TEST_F(EnemiesTest, ANewCastleReachesWhoeverShootsAtItOrAtWhoWaitsBeforeIt) {
  for (const int32_t location : {0, 1, 2}) {
    // 0 means that no guard is posted. The other guard gets a movement speed of 0, so he cannot
    // walk out to the shooter and do the castle's work.
    for (const float guardAt : {0.0f, 2.8f}) {
      Begin(location, {0, 0, 0, 1}, 1e4f);
      const Entity shooter = EnemyOf(ClassType::Ranger);
      if (guardAt > 0)
        PostGuard(shooter.Get<Position>().value.Flat().Normalized() * guardAt).Replace(MovementSpeed(0));
      game.driver->Skip(12);
      EXPECT_LT(shooter.Get<Health>().Percent(), 1) << location << ", guard at " << guardAt;
      // The six battles share one game, so each must be closed, and home reached, before Begin can
      // start the next.
      game.CloseBattle();
      game.WaitForHome();
    }
  }
}

// With numbers of their own they would be deadly in one mode and harmless in the next.
TEST_F(EnemiesTest, PoisonAndCalledWolvesAreAsStrongAsTheirWave) {
  Begin(6, {0, 0, 0, 1, 1}, 1e4f, 2);
  game.driver->Skip(10);
  const std::vector<Entity> wolves = All<AITag, SummonedUnitTag>();
  // Stops the test here if the count is wrong, before wolves[0] is read.
  ASSERT_EQ(wolves.size(), 3u);
  // A called wolf has 0.6 of what the wave gives: 6000 of 10000 health, and 1.2 of 2 power.
  EXPECT_NEAR(wolves[0].Get<Health>().totalValue, 6000, 1);
  EXPECT_NEAR(ValueOf<Power>(wolves[0]), 1.2, 0.01);
  std::vector<Entity> poisons = All<Skill>();
  std::erase_if(poisons, [](Entity skill) { return skill.Get<Skill>().Id() != "poison"; });
  ASSERT_FALSE(poisons.empty());
  EXPECT_FLOAT_EQ(ValueOf<Power>(poisons[0]), ValueOf<Power>(EnemyOf(ClassType::Ranger)));
}

TEST_F(EnemiesTest, ThePharaohFreesHisSoldiersFromWhatHoldsThem) {
  Begin(7, {1, 0, 0, 0, 1}, 1e5f);
  const Entity soldier = EnemyOf(ClassType::Meele);
  // A debuff made by hand with a new task container. It is also entered in the soldier's active
  // effects, and the test then waits for the spell entity itself to die.
  const Entity spell = CreateEntity(GetWorld(), EntityType::Battle)
                           .Add<DebuffTag>()
                           .Replace(EffectsContainer{std::make_shared<EffectTasksContainer>(), soldier});
  soldier.Get<ActiveEffects>().AddEffect(spell);
  SecondsUntil([&] { return !spell.IsAlive(); });
}

// Hell sends several at a time. If their orders added up, hits would heal whoever has a shield of his own.
TEST_F(EnemiesTest, FivePharaohsShieldASoldierNoMoreThanOne) {
  Begin(7, {1, 0, 0, 0, 5}, 1e5f);
  const Entity soldier = EnemyOf(ClassType::Meele);
  float most = 0;
  // Forty glances of 0.2 seconds cover eight seconds, and the highest shield seen is kept, since a
  // shield may be gone again by the end.
  for (int32_t glance = 0; glance < 40; ++glance) {
    game.driver->Skip(0.2);
    most = std::max(most, ShieldOf(soldier));
  }
  // Two orders added up would give 0.5. The exact comparison works because a float holds 0.25
  // without rounding.
  EXPECT_EQ(most, 0.25f);
}

TEST_F(EnemiesTest, TheMirrorYetiBurstsIntoIcicles) {
  Begin(5, {0, 0, 0, 0, 1}, 1e5f);
  // With no projectile in the air beforehand, the one awaited below must come after his death. The
  // inner parentheses keep the macro from splitting its argument at the comma between the tags.
  ASSERT_TRUE((All<AITag, ProjectileTag>().empty()));
  EnemyOf(ClassType::Boss).Get<Health>().SetValue(0);
  SecondsUntil([] { return !All<AITag, ProjectileTag>().empty(); });
}

TEST_F(EnemiesTest, TheGameCanBeClosedWhileTheCastleIsFrozen) {
  Begin(8, {0, 0, 0, 0, 1}, 1e5f);
  SecondsUntil([] { return Castle().Has<IceBlock>(); });
  game.driver->Skip(0.5);
  game.Restart();  // an error in the log would fail the test
}

TEST_F(EnemiesTest, NewLooksBringTheirOwnEnemiesButNeverAHero) {
  using namespace Blueprints;
  // The shared config is changed in place, before Begin starts the battle.
  auto& units = const_cast<BlueprintsConfig&>(AssetConfig<BlueprintsConfig>()).unitBlueprints;
  const auto knight = std::ranges::find(units, "knight", &UnitBlueprintData::id);
  // Moves the knight to the front and keeps the order of the others: a, b, knight, c becomes
  // knight, a, b, c. He must be in the list, as knight + 1 has to be a valid position.
  std::rotate(units.begin(), knight, knight + 1);  // a hero first
  Begin(0, {1, 1}, 1e5f);
  State().UpdateEnemyRig(RandomUnitSkins{1, {{ClassType::Meele, "hero"}, {ClassType::Fast, "snow_fast"}}});
  EXPECT_EQ(State().EnemyArmy().Find(ClassType::Fast)->Id(), "wolf");
  EXPECT_EQ(State().EnemyArmy().Find(ClassType::Meele)->Id(), "goblin");
  EXPECT_EQ(State().EnemyArmy().Find(ClassType::Meele)->rigId, "hero");
  EXPECT_EQ(EnemyOf(ClassType::Fast).Get<UnitData>().unitInfo->Id(), "runner");  // who is there stays himself
}

}  // namespace
}  // namespace Tovaru::Game
