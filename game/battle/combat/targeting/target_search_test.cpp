/*
 * Runs the search through whole battle frames and compares what ends up in a skill's Targets. The
 * tests cover the order of the found units, a list that only shrinks, permanent searches, the wait
 * for an animation and a fixed target. The largest one gives the same unit two skills with the
 * same question, one built from the game's tasks and one from tasks that keep the default answers
 * about sharing, and expects equal results frame by frame.
 */
#include "game/battle/combat/targeting/target_search.h"

#include "engine/core/random.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

class TargetSearchTest : public BattleTest {
 protected:
  // `find` lands after a comma inside the component's braces, so it must hold at least one field
  // and no braces of its own. What comes back is the skill, not the unit that owns it.
  Entity AddSearcher(const std::string& find) {
    Entity unit = AddUnit(R"({ "skills": [{ "components": [{ "type": "FindTarget", )" + find + R"( }],
      "activationTriggers": [], "executionConditions": [{ "type": "InRange" }],
      "actionsOnExecute": [], "actionsOnCancel": [] }] })",
                          {0, 0}, kPlayer);
    return GetSkill(unit);
  }
  Entity AddEnemy(Vec2 position) { return AddUnit("{}", position, kEnemy); }
  static constexpr const char* kNearestEnemies =
      R"("targetFilters": [{ "type": "Squad", "conflictSide": "Enemy" }], "targetOrderings": [{ "type": "OrderByDistance" }])";
};

TEST_F(TargetSearchTest, FindsAndSortsWhileTheSkillIsExecuted) {
  // The distances are 5, 2 and 2, so left and right tie and only the order in which they were
  // added puts left first.
  Entity far = AddEnemy({5, 0}), left = AddEnemy({-2, 0}), right = AddEnemy({2, 0});
  Entity untouchable = AddEnemy({1, 0}).Add<NotTargetTag>();
  Entity skill = AddSearcher(kNearestEnemies);
  // One frame is not enough here, whereas with permanentUpdate, as in PermanentSearchesAskNobody,
  // the list is there after the first.
  Tick(0.1f);
  EXPECT_FALSE(skill.Has<Targets>());
  Tick(0.1f);
  EXPECT_THAT(skill.Get<Targets>().All(), ElementsAre(left, right, far)) << "equal ones as they came";

  // Switched off, it keeps only those who still fit.
  auto& find = skill.Get<FindTarget>();
  find.enabled = false;
  find.onlyFilter = true;
  // left changes sides and fails the filter, while untouchable would now pass. It still must not
  // join, since filtering alone takes units out and adds none.
  left.Remove<AITag>().Add<PlayerTag>();
  untouchable.Remove<NotTargetTag>();
  Tick(0.1f);
  EXPECT_THAT(skill.Get<Targets>().All(), ElementsAre(right, far));
  find.enabled = true;
  Tick(0.1f);
  EXPECT_THAT(skill.Get<Targets>().All(), ElementsAre(untouchable, right, far));
}

// The same as a filter and an ordering of the game, but of those that every skill has to ask by itself.
struct AnyoneTask final : TargetFilterTask {
  // Lets everybody through, so adding it changes no result. SharedBy keeps its default of none,
  // which gives each invoker a search of its own.
  bool Check(Entity, Entity) override { return true; }
};
struct OwnDistanceTask final : TargetOrderingTask {
  float GetOrderValue(Entity target, Entity invoker) override {
    // The square sorts as the distance itself would. IsByDistance stays false, so nothing tells
    // the search that this value is a distance.
    return (invoker.Get<Position>().value - target.Get<Position>().value).Flat().LengthSquared();
  }
};

TEST_F(TargetSearchTest, SharedSearchesFindWhatEachSkillWouldFindAlone) {
  AddTask<AnyoneTask>("Anyone");
  AddTask<OwnDistanceTask>("OwnDistance");
  auto& random = The<engine::Random>();
  std::vector<Entity> units;
  for (int i = 0; i < 150; ++i) {  // many of them equally far from each other
    // Whole coordinates from 0 to 12 and 0 to 9 give at most 130 places for 150 units, so some
    // must share a spot, and the order among equals is tested too.
    const Vec2 place{float(random.Range(0, 12)), float(random.Range(0, 9))};
    units.push_back(AddUnit("{}", place, random.Range(0, 3) == 0 ? kPlayer : kEnemy));
    units.back().Replace(Health(float(random.Range(1, 9))));
  }

  const std::string enemies = R"({ "type": "Squad", "conflictSide": "Enemy" })";
  const std::string byHealth = R"({ "type": "OrderByHealth", "orderingType": "Descending" })";
  struct {
    std::string orderings, alone;
  } cases[] = {
      {"", ""},
      {R"({ "type": "OrderByDistance" })", R"({ "type": "OwnDistance" })"},
      {byHealth, byHealth},
      {R"({ "type": "OrderByDistance" }, )" + byHealth, R"({ "type": "OwnDistance" }, )" + byHealth},
      {byHealth + R"(, { "type": "OrderByDistance" })", byHealth + R"(, { "type": "OwnDistance" })"}};
  auto write = [](const std::string& filters, const std::string& orderings) {
    return R"({ "type": "FindTarget", "permanentUpdate": true, "targetFilters": [)" + filters +
           R"(], "targetOrderings": [)" + orderings + "] }";
  };
  std::vector<std::pair<Entity, Entity>> pairs;
  for (const auto& each : cases) {
    // Every seventh unit, 22 of them, gets a pair of skills for each of the five cases, which
    // makes 110 pairs.
    for (size_t i = 0; i < units.size(); i += 7) {
      pairs.push_back({AddSkill(units[i], write(enemies, each.orderings)),
                       AddSkill(units[i], write(enemies + R"(, { "type": "Anyone" })", each.alone))});
    }
  }
  for (int frame = 0; frame < 3; ++frame) {
    Tick(0.1f);
    for (auto [shared, alone] : pairs) {
      Targets &found = shared.Get<Targets>(), &expected = alone.Get<Targets>();
      ASSERT_EQ(found.All(), expected.All());
      // Best and GetTarget hand the place of the search to the group themselves, so a right All
      // does not prove them right.
      ASSERT_EQ(found.Best(3), expected.Best(3));
      ASSERT_EQ(found.GetTarget(), expected.GetTarget());
    }
    // Both skills of a pair aim at the same unit, so its end hits both, and they must agree on a
    // replacement without a new search in between.
    for (size_t i = 0; i < pairs.size(); i += 9) pairs[i].first.Get<Targets>().GetTarget().Destroy();
    for (auto [shared, alone] : pairs) {
      ASSERT_EQ(shared.Get<Targets>().GetTarget(), alone.Get<Targets>().GetTarget()) << "without the dead";
    }
  }
}

TEST_F(TargetSearchTest, PermanentSearchesAskNobody) {
  Entity enemy = AddEnemy({1, 0}).Add<NotTargetTag>();
  Entity patient = AddSearcher(std::string(kNearestEnemies) + R"(, "permanentUpdate": true)");
  // Only ignoreNotTarget differs between the two skills, so it is the tag on the enemy that leaves
  // the first list empty.
  Entity greedy =
      AddSearcher(std::string(kNearestEnemies) + R"(, "permanentUpdate": true, "ignoreNotTarget": true)");
  Tick(0.1f);
  EXPECT_TRUE(patient.Get<Targets>().All().empty());
  EXPECT_THAT(greedy.Get<Targets>().All(), ElementsAre(enemy));
}

TEST_F(TargetSearchTest, ASkillWaitsForItsAnimationWithTheTargetsItHas) {
  Entity skill = AddSearcher(kNearestEnemies);
  skill.Get<Invoker>().entity.Get<EventTaskListener>().eventsTasks.emplace_back();
  AddEnemy({1, 0});
  Tick(0.1f, 3);
  EXPECT_TRUE(skill.Get<Targets>().All().empty());
}

TEST_F(TargetSearchTest, AFixedTargetHoldsUntilItDies) {
  Entity near = AddEnemy({1, 0}), chosen = AddEnemy({9, 0});
  Entity skill = AddSearcher(kNearestEnemies);
  skill.Get<Targets>().SetFixedTarget(chosen);
  Tick(0.1f, 3);
  EXPECT_EQ(skill.Get<Targets>().GetTarget(), chosen);
  // The entity still exists, so GetTarget alone would go on returning it. The frame that follows
  // has to drop the fixing and search anew.
  chosen.Add<DeadTag>();
  Tick(0.1f);
  EXPECT_EQ(skill.Get<Targets>().GetTarget(), near);
}

}  // namespace
}  // namespace Tovaru::Game
