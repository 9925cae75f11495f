/*
 * Plays a whole scripted battle on a seeded random generator, and checks that one seed always
 * gives the same record and that the default team wins with its full range of abilities. Siege
 * builds the team in its constructor; Fight then sends enemies, ticks the world and writes down
 * all fighters once a second. Meanwhile each frame is searched for abilities at work, and a log
 * subscription gathers the lines that are not plain information.
 */
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/data/content.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

// A minute at the castle with the game's own units: the player's team against goblins from all sides, and an
// ogre at last.
class Siege final : public BattleTest {
 public:
  explicit Siege(uint64_t seed) {
    // Has to come before the first draw. The generator is shared, so a second Siege would
    // otherwise go on from where the first one stopped.
    The<engine::Random>().Seed(seed);
    using Config = std::shared_ptr<const Providers::Configs::BaseConfig>;
    configs.Add(The<engine::Content>().ReadRecord<Config>("config/battle/units.json"));
    Offer<Providers::Configs::IConfigsProvider>(configs);
    for (const UnitBlueprintData* unit : units().defaultUnits) {
      // The size of the team so far is the x coordinate, so the units stand in a row at 0, 1, 2
      // and so on, in the order of defaultUnits.
      const Entity hero = AddUnit(*unit, {float(team.size()), 0}, kPlayer);
      if (unit->mainClass == ClassType::Castle) hero.Add<MainCastleTag>();
      if (unit->id == "knight") hero.Get<Health>().AddValue(-150);  // he only shields himself when wounded
      team.push_back(hero);
    }
  }

  // Everything that can be seen of it, second by second.
  std::string Fight() {
    std::string story;
    // 90 seconds of 30 frames make 2700 ticks. Enemies come in the first 45 seconds only; the rest
    // is time to clear the field.
    for (int second = 0; second < 90; ++second) {
      if (second < 45) SendEnemies(second);
      for (int i = 0; i < 12 && second == 10; ++i) SendEnemies(0);  // a rush, so that some get through
      for (int frame = 0; frame < 30; ++frame) {
        Tick(1.0f / 30);
        // Looked at in every frame, since something short-lived could come and go between two of
        // the records made each second.
        Watch();
      }
      Tell(story);
    }
    return story;
  }

  // Takes the first unit for the castle, so the configuration must list it first.
  bool IsWon() const { return team[0].IsAlive() && !IsDead(team[0]) && enemies.IsEmpty(); }
  bool HasShotsLeft() const { return !shots.IsEmpty(); }
  std::set<std::string> seen;
  std::vector<std::string> faults;  // that were logged

 private:
  // Lets Siege be created as a plain object inside a test, where its seed can be chosen.
  void TestBody() override {}
  const BlueprintsConfig& units() const { return *configs.GetConfig<BlueprintsConfig>(); }

  void SendEnemies(int second) {
    auto& random = The<engine::Random>();
    const char* kinds[] = {"goblin", "goblin", "runner", "thrower"};
    // The angle is drawn before the kind, and the kind is drawn only in seconds without a fixed
    // enemy. Another order or number of draws gives another battle for the same seed.
    const float angle = random.Range(0.0f, 2 * engine::kPi);
    const char* kind = second == 40       ? "ogre"
                       : second == 30     ? "wolf_lord"
                       : second % 10 == 5 ? "snowman"
                                          : kinds[random.Range(0, 4)];
    AddUnit(*units().GetUnitBlueprintDataById(kind), Vec2{std::cos(angle), std::sin(angle)} * 14, kEnemy);
  }

  void Watch() {
    if (!shots.IsEmpty()) seen.insert("shots");
    if (!fires.IsEmpty()) seen.insert("fire");
    if (!pushed.IsEmpty()) seen.insert("push");
    if (!summoned.IsEmpty()) seen.insert("summon");
    if (!slowed.IsEmpty()) seen.insert("slow");
    if (!blessed.IsEmpty()) seen.insert("aura");
    for (auto unit : shielded) {
      // The component may be there with nothing left in it, so its presence alone does not count.
      if (unit.Get<Shield>().value > 0) seen.insert("shield");
    }
    for (auto skill : skills) {
      if (skill.Get<Skill>().Id() == "poison") seen.insert("poison");
    }
  }

  void Tell(std::string& story) const {
    char line[100];
    for (auto unit : fighters) {
      const Vec3 at = unit.Get<Position>().value;
      // %a prints the exact bits of a number, so runs that differ only in the last digit still
      // give different stories. A line takes at most 87 characters with its end, which fits the
      // buffer.
      std::snprintf(line, sizeof line, "%u %a %a %a\n", unit.Id(), double(at.x), double(at.y),
                    double(unit.Get<Health>().currentValue));
      story += line;
    }
    story += "\n";
  }

  Providers::Configs::ConfigsProvider configs{[](const std::string&) { return std::string(); }};
  std::vector<Entity> team;  // the castle first
  Filter<AITag, UnitTag> enemies{world};
  Filter<UnitTag, Position, Health> fighters{world};
  Filter<ProjectileTag> shots{world};
  Filter<FixedPointTag> fires{world};
  Filter<Pushed> pushed{world};
  Filter<SummonedUnitTag> summoned{world};
  Filter<SlowMovementSpeedTag> slowed{world};
  Filter<EngineerBuffTag> blessed{world};
  Filter<Shield> shielded{world};
  Filter<Skill> skills{world};
  // Begins before the body of the constructor runs, so trouble while the units are read and placed
  // is recorded too.
  engine::Subscription listening = The<engine::Log>().OnLine().Subscribe([this](const engine::LogLine& line) {
    if (line.level != engine::LogLevel::Info) faults.push_back(line.text);
  });
};

TEST(SeededBattleTest, TheSameSeedTellsTheSameStory) {
  const std::string first = Siege(7).Fight();
  // The comparison is made outside the macro, so a failure does not print two long stories.
  EXPECT_TRUE(Siege(7).Fight() == first) << "in the same process";
  // Without this, a story that ignored the seed, or was empty, would pass the check above.
  EXPECT_FALSE(Siege(8).Fight() == first);
}

TEST(SeededBattleTest, TheDefaultTeamHoldsTheCastleWithAllItCanDo) {
  Siege siege(1);
  siege.Fight();
  EXPECT_TRUE(siege.IsWon());
  EXPECT_FALSE(siege.HasShotsLeft());
  EXPECT_THAT(siege.faults, testing::IsEmpty());
  // A set is sorted, so the expected names must stay in alphabetical order, and a name too many
  // fails as well as one too few.
  EXPECT_THAT(siege.seen,
              testing::ElementsAre("aura", "fire", "poison", "push", "shield", "shots", "slow", "summon"));
}

}  // namespace
}  // namespace Tovaru::Game
