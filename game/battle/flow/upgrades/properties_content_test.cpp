/*
 * Holds the shipped settings of unit properties against real battles. Siege loads them, sets a
 * castle against one of three kinds of attackers and measures how far the player's side is ahead
 * after the fight; the content test compares this for the first and last level of each property.
 * Another test checks that first levels leave cooldowns as they are, and one with made-up
 * blueprints checks where an upgrade entry puts its value.
 */
#include "engine/core/loop.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/player.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/meta/declare.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/upgrades/upgrade_entity_data.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

// The game's castle holds out for half a minute against goblins that are hard to kill.
class Siege final : public BattleTest {
 public:
  Siege() {
    DeclareMeta();
    config = The<engine::Content>().ReadRecord<UnitPropertiesConfig>("config/battle/unit_properties.json");
    levels = The<engine::Content>().ReadRecord<UpgradePropertiesConfig>(
        "config/remote/upgrade_properties_config.json");
  }

  Entity AddCastle() {
    return AddUnit(*The<BlueprintStore>().Load<UnitBlueprintData>("units/castle"), {0, 0}, kPlayer)
        .Add<MainCastleTag>();
  }

  // Four who never fall, against a castle that has just opened the group; or, against one that has all the
  // rest of it, a long line of weak ones or a thin one of those who hurt.
  enum class Attackers { Giants, Crowd, Raiders };

  // The health that the player's side has left, less that of the goblins. The group of the property is open.
  float Advantage(const UnitPropertyKey& raised, bool isAtTop, Attackers attackers) {
    for (const UnitPropertyKey& key : GroupOf(raised).properties) {
      const auto& table = levels.GetProperty(key)->levels;
      player.open.push_back(key);
      // The property under test takes its first or last level as asked. The others of its group
      // take their first against Giants and their last against Crowd or Raiders, where a property
      // may only help together with the rest.
      const bool isRaised = key == raised ? isAtTop : attackers != Attackers::Giants;
      player.properties->all[key] =
          std::make_shared<TestProperty>((isRaised ? table.back() : table.front()).value);
    }
    const Entity castle = AddCastle();
    if (attackers == Attackers::Raiders) castle.Replace(Health(100'000, 0.1f));  // with room for any healing
    const auto& goblin = *The<BlueprintStore>().Load<UnitBlueprintData>("units/goblin");
    // The same line comes from four sides. Giants are 4 in all, at a distance of 12. A Crowd has
    // 20 on each side, from 7 to 16.5, and Raiders have 5 on each side, at 7, 12, 17, 22 and 27.
    for (Vec2 way : {Vec2{1, 0}, Vec2{-1, 0}, Vec2{0, 1}, Vec2{0, -1}}) {
      if (attackers == Attackers::Giants) AddUnit(goblin, way * 12, kEnemy).Replace(Health(50'000));
      for (int32_t i = 0; i < 20 && attackers == Attackers::Crowd; ++i)
        AddUnit(goblin, way * (7 + float(i) / 2), kEnemy).Replace(Health(120)).Replace(Power(0.1f));
      for (int32_t i = 0; i < 5 && attackers == Attackers::Raiders; ++i)
        AddUnit(goblin, way * (7 + float(i) * 5), kEnemy).Replace(Health(200)).Replace(Power(4));
    }
    Tick(0.05f, 10);  // towers have come by now
    // Upgrades are applied only now, so that they reach the towers as well as the castle.
    for (Entity unit : Filter<UnitTag, PlayerTag>(world)) Upgrade(unit);
    // 600 frames of 0.05 seconds make the half minute.
    for (int32_t frame = 0; frame < 600; ++frame) {
      The<engine::Loop>().Step(0.05f);  // a repeated shot waits for it
      Tick(0.05f);
    }

    float advantage = 0;
    // Health left on the player's side counts for it and that of goblins against it: a castle with
    // 900 and four goblins with 50 each give 700.
    for (Entity unit : Filter<UnitTag, Health>(world))
      advantage += unit.Get<Health>().currentValue * (unit.Has<PlayerTag>() ? 1.0f : -1.0f);
    return advantage;
  }

  UnitPropertiesConfig config;
  UpgradePropertiesConfig levels;

 private:
  const UnitPropertyGroup& GroupOf(const UnitPropertyKey& key) const {
    for (const UnitPropertyCategory& category : config.categories) {
      for (const UnitPropertyGroup& group : category.groups) {
        if (group.Has(key)) return group;
      }
    }
    // A reference must be returned, so a key outside all groups ends the test with an exception.
    throw std::invalid_argument(key.Text() + " is in no group");
  }
  void Upgrade(Entity unit) const {
    for (const auto& [key, property] : player.properties->all) {
      for (const auto& entry : config.GetProperty(key)->upgrades) {
        // Only entries meant for this kind of unit are applied, and each of these must find its
        // place.
        if (entry->UnitId() == unit.Get<UnitData>().unitInfo->Id())
          EXPECT_TRUE(entry->Apply(unit, *property->value)) << key.Text();
      }
    }
  }
  // Overridden so that Siege is no longer abstract and tests can create it as a plain object,
  // several times over.
  void TestBody() override {}

  FakeBattlePlayer player;
};

using UpgradeEntryTest = BattleTest;

TEST_F(UpgradeEntryTest, GoesToItsOwnSkillOrElseToTheUnitButNeverWithoutOne) {
  DeclareMeta();
  for (const std::string id : {"first", "second", "foreign"}) {
    Define<SkillBlueprintData>(R"({ "id": ")" + id + R"(", "components": [{ "type": "Power", "value": 1 }],
      "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [] })",
                               id);
  }
  // The first two places stay empty, so "first" and "second" become the passive skills 0 and 1
  // that are checked below.
  const auto* kind = Define<UnitBlueprintData>(R"({ "skills": [null, null, "first", "second"] })", "kind");
  auto entryFor = [](const std::string& skill) {
    return engine::Read<std::shared_ptr<const UpgradeEntityData>>(engine::Json::Parse(
        R"({ "type": "UpgradeSkillData", "blueprint": "kind", "componentData": { "type": "Power" }, "skill": ")" +
        skill + "\" }"));
  };
  const Entity unit = AddUnit(*kind, {0, 0}, kPlayer);
  const Entity other = AddEntity().Replace(Power(1));

  EXPECT_TRUE(entryFor("second")->Apply(unit, 5));
  EXPECT_EQ(GetSkill(unit, SkillType::Passive, 0).Get<Power>().value, 1);
  EXPECT_EQ(GetSkill(unit, SkillType::Passive, 1).Get<Power>().value, 5);
  // This entity has no skills, so the value lands in its own Power.
  EXPECT_TRUE(entryFor("second")->Apply(other, 7));
  // The skill exists but the blueprint does not have it, so nothing is applied and Power stays at
  // 7.
  EXPECT_FALSE(entryFor("foreign")->Apply(other, 9));
  EXPECT_EQ(other.Get<Power>().value, 7);
}

TEST(PropertiesContent, EveryPropertyOfAttackAndDefenceHelpsInASiege) {
  std::vector<UnitPropertyKey> keys;
  // The copy keeps the categories for the loop, while the temporary Siege that they come from is
  // gone.
  for (const UnitPropertyCategory& category : std::vector(Siege().config.categories)) {
    if (category.id == UnitPropertyCategoryKeys::economy) continue;
    for (const UnitPropertyGroup& group : category.groups)
      keys.insert(keys.end(), group.properties.begin(), group.properties.end());
  }
  ASSERT_FALSE(keys.empty());
  for (const UnitPropertyKey& key : keys) {
    auto helps = [&](Siege::Attackers attackers) {
      // Each measurement gets a Siege of its own, so no damage or upgrade carries over from one to
      // the next.
      const float atFirst = Siege().Advantage(key, false, attackers);
      // The margin keeps small differences from counting: after 700 at first, 705 is no help and
      // 711 is.
      return Siege().Advantage(key, true, attackers) > atFirst + 10;
    };
    using enum Siege::Attackers;
    // Helping against one kind of attackers is enough, and the later sieges are fought only if the
    // earlier ones show no gain.
    EXPECT_TRUE(helps(Giants) || helps(Crowd) || helps(Raiders)) << key.Text();
  }
}

// Both the skill's file and the first level say how long it waits.
TEST(PropertiesContent, AFirstLevelLeavesEachCooldownAsItsSkillHasIt) {
  Siege siege;
  const Entity castle = siege.AddCastle();
  int32_t count = 0;
  for (const UnitPropertyView& property : siege.config.properties) {
    for (const auto& entry : property.upgrades) {
      const Entity skill = entry->FindSkill(castle);
      const auto* cooldown = skill.IsAlive() ? skill.TryGet<CooldownTrigger>() : nullptr;
      if (!cooldown) continue;
      // Copied before Apply, which may change the very component that the pointer leads to.
      const float before = cooldown->value;
      entry->Apply(castle, siege.levels.GetProperty(property.id)->levels.front().value);
      EXPECT_EQ(cooldown->value, before) << property.id.Text();
      ++count;
    }
  }
  // Without this the test would also pass if no cooldown were found; at least four must have been
  // compared.
  EXPECT_GT(count, 3);
}

}  // namespace
}  // namespace Tovaru::Game
