/*
 * Runs the selecting actions one at a time on a single invoker and its skill, each built from a
 * piece of JSON. The units are written straight into the skill's list, so no search takes part and
 * the order is the one given. A selection stays on the skill between calls, and several tests use
 * it as the center of the next one, so the order of their lines matters.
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

// A skill at (10, 10) with a range of 3 and a list of targets.
class TargetSelectionTest : public BattleTest {
 protected:
  Entity AddUnitAt(Vec2 offset) { return AddUnit("{}", Vec2{10, 10} + offset, kEnemy); }
  std::vector<Entity> AddTargets(std::vector<Vec2> offsets) {
    std::vector<Entity> targets;
    for (Vec2 offset : offsets) targets.push_back(AddUnitAt(offset));
    // Has to come before a selection by area, which drops all units that are not shown yet.
    Tick(0);  // gives them their views
    skill.Get<Targets>().SetTargets(targets);
    return targets;
  }
  bool Execute(const std::string& task) {
    // The outer braces are added here, so `task` holds only the fields.
    return Create<ActionTask>("{" + task + "}")->Execute(invoker, skill, world);
  }
  std::vector<Entity> Select(const std::string& task) {
    EXPECT_TRUE(Execute(task));
    return skill.Get<SelectedTargets>().entities;
  }

  // Members are initialised in the order of their declaration, and the skill is built from the
  // invoker, so this one must stay first.
  Entity invoker = AddUnitAt({0, 0});
  Entity skill = AddSkill(invoker).Replace(Range(3));
};

TEST_F(TargetSelectionTest, TakesTheBestOfTheList) {
  EXPECT_FALSE(Execute(R"("type": "SelectTargets")")) << "waits for the first search";
  // The same missing list that makes SelectTargets wait gives an area an empty choice.
  EXPECT_THAT(Select(R"("type": "RangeAreaSelectTargets", "range": 9)"), IsEmpty());
  auto all = AddTargets({{1, 0}, {2, 0}, {3, 0}});
  EXPECT_THAT(Select(R"("type": "SelectTargets")"), ElementsAre(all[0]));
  EXPECT_THAT(Select(R"("type": "SelectTargets", "count": 2)"), ElementsAre(all[0], all[1]));
  EXPECT_EQ(Select(R"("type": "SelectTargets", "countType": "All")"), all);
  EXPECT_THAT(Select(R"("type": "SelectTargets", "who": "Invoker")"), ElementsAre(invoker));

  Entity base = AddEntity();
  // Only the best target gets a base skill. The count is 1 by default, so the swap leaves just
  // this skill in the selection.
  all[0].Get<Skills>().Add(SkillType::Base, base);
  EXPECT_THAT(Select(R"("type": "SelectTargets", "entityType": "BaseSkill")"), ElementsAre(base));
}

TEST_F(TargetSelectionTest, AreasLieAroundWhoeverIsSelected) {
  auto all = AddTargets({{5, 0}, {7, 0}, {8, 0}, {0, 2}});
  const std::string around = R"("type": "RangeAreaByRangeSelectTarget", "targetCountType": "All")";
  EXPECT_THAT(Select(around), ElementsAre(all[3])) << "around the invoker, when nobody is";
  // The call before left all[3] selected, so the center is set anew, to all[0] at 5. From there 7
  // is 2 away and inside the range of 3, while 8 is exactly 3 away.
  Select(R"("type": "SelectTargets")");
  EXPECT_THAT(Select(around), ElementsAre(all[0], all[1])) << "the edge is outside";

  const std::string others = R"("type": "SelectAreaByRangeExcludeCurrentTarget", "targetCountType": "All")";
  Select(R"("type": "SelectTargets")");
  EXPECT_THAT(Select(others), ElementsAre(all[1]));
  Select(R"("type": "SelectTargets")");
  // The custom 4 replaces the skill's 3 and takes in the target at 8 as well. all[3] is about 5.4
  // away from the center and stays out.
  EXPECT_THAT(Select(others + R"(, "range": 4)"), ElementsAre(all[1], all[2]));

  skill.Remove<SelectedTargets>();
  // Around the invoker only all[3] would be in range, but it is fourth in the list, and the three
  // looked at stand 5, 7 and 8 away.
  EXPECT_THAT(Select(R"("type": "RangeAreaByRangeSelectTarget", "count": 3)"), IsEmpty())
      << "only the best ones are looked at";
  // It stands 2 away from the center, so only its death keeps it out.
  all[1].Add<DeadTag>();
  Select(R"("type": "SelectTargets")");
  EXPECT_THAT(Select(around), ElementsAre(all[0])) << "the dead are in no area";
}

TEST_F(TargetSelectionTest, VictimsAndThoseAroundTheFirstOfThem) {
  auto all = AddTargets({{5, 0}, {9, 0}});
  const std::string around = R"("type": "RangeAreaByDeathTargetSelectTargets", "targetCountType": "All")";
  const std::string victims = R"("type": "SelectDeathTargetsByInvoker", "count": 1)";
  EXPECT_THAT(Select(around), IsEmpty());
  EXPECT_THAT(Select(victims), IsEmpty());

  Entity gone = AddEntity(), victim = AddEntity();
  // The first victim is destroyed below, so the second one, which fell at (15, 10), decides. The
  // invoker as the third is cut off by the count of 1.
  invoker.Replace(DeathTargetsByInvoker{{{gone, {{10, 10}}}, {victim, {{15, 10}}}, {invoker, {}}}});
  gone.Destroy();
  EXPECT_THAT(Select(victims), ElementsAre(victim));
  // all[0] stands on the very spot, while all[1] at (19, 10) is 4 away and beyond the range of 3.
  EXPECT_THAT(Select(around), ElementsAre(all[0]));
  // Half as much again makes 4.5 out of 3, which covers the 4 to all[1].
  victim.Get<AddRangePercent>().Add("aura", "", 50);
  EXPECT_EQ(Select(around), all) << "its fall reaches further";
}

TEST_F(TargetSelectionTest, AreasBeforeTheInvoker) {
  // A point at distance 1 and 44.9 degrees off the x axis, just inside the half of a 90 degree
  // cone. Its neighbour {1, 1} lies on the border and is out.
  const float c449 = std::cos(44.9f * engine::kDegrees), s449 = std::sin(44.9f * engine::kDegrees);
  struct Case {
    const char* task;
    std::vector<Vec2> targets;
    std::vector<size_t> selected;
  };
  // `selected` holds indices into `targets`. In the cones the first target gives the axis, so
  // moving it changes what the others are expected to do.
  for (const Case& c : std::initializer_list<Case>{
           {R"("type": "RangeAreaSelectTargets", "range": 2)", {{0, 1.9f}, {2, 0}, {-1, 1}}, {0, 2}},
           {R"("type": "ConeAreaSelectTargets", "range": 2, "angle": 90)",
            {{1, 0}, {c449, s449}, {1, 1}, {2, 0}, {-1, 0}, {1, -0.9f}},
            {0, 1, 5}},
           {R"("type": "ConeAreaSelectTargets", "range": 2, "angle": 90)", {{0, 0}, {-1, 0}}, {0, 1}},
           {R"("type": "ConeAreaSelectTargets", "range": 2, "angle": 0)", {{1, 0}}, {}},
           {R"("type": "ConeAreaSelectTargets", "range": 2, "angle": 90)", {}, {}},
           {R"("type": "SquareAreaSelectTargets", "range": 2, "width": 1)",
            {{0, 0}, {1.9f, 20}, {2, 0}, {-1, 0}},
            {0, 1}},
           {R"("type": "SquareAreaSelectTargets", "range": 2, "width": 1, "directionType": "Back")",
            {{1, 0}},
            {}},
       }) {
    // Replaces the list, so units of earlier cases stay in the world but are no candidates any
    // more.
    auto all = AddTargets(c.targets);
    std::vector<Entity> expected;
    for (size_t index : c.selected) expected.push_back(all[index]);

    // Whoever is gone or has no view yet is in no area.
    std::vector<Entity> list = skill.Get<Targets>().All();
    // They go in front because the first candidate sets the axis of a cone: both must be dropped
    // before the area is measured, or the expected units change.
    list.insert(list.begin(), {Entity(), AddUnitAt({0.5f, 0.5f})});
    skill.Get<Targets>().SetTargets(list);
    EXPECT_EQ(Select(c.task), expected) << c.task;
  }
}

TEST_F(TargetSelectionTest, NewOnesAndAttackers) {
  EXPECT_THAT(Select(R"("type": "SelectNewTargets")"), IsEmpty());
  skill.Replace(NewTargetsBuffer{{invoker}});
  EXPECT_THAT(Select(R"("type": "SelectNewTargets")"), ElementsAre(invoker));

  // A missing record of attackers throws, while the missing buffer of new targets above selected
  // nobody.
  EXPECT_THROW(Execute(R"("type": "SelectTakenDamageTargets")"), std::logic_error);
  Entity attacker = AddEntity();
  invoker.Replace(TakenDamageTargets{{attacker}});
  EXPECT_THAT(Select(R"("type": "SelectTakenDamageTargets")"), ElementsAre(attacker));
}

}  // namespace
}  // namespace Tovaru::Game
