/*
 * Checks that both kinds of owner, those with Skills and skills with an Invoker, end once their
 * conditions hold, and only while the battle systems run.
 */
#include "game/battle/combat/skills/destroy_condition.h"

#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

// Holds once the invoker has been marked.
struct Marked {};
struct MarkedTask final : ConditionTask {
  // The arrow is passed as its own invoker, so it is marked itself; for the poison the unit must
  // be marked.
  bool Check(Entity invoker, Entity, World&) override { return invoker.Has<Marked>(); }
};

class DestroyConditionTest : public BattleTest {
 protected:
  static DestroyCondition UntilMarked() {
    auto tasks = std::make_shared<ConditionTasksContainer>();
    tasks->Add(std::make_shared<MarkedTask>());
    return {tasks};
  }
};

TEST_F(DestroyConditionTest, EndsWhatHasDoneItsJob) {
  Entity arrow = AddEntity().Add<Skills>().Replace(UntilMarked());
  Entity unit = AddEntity();
  Entity poison = AddEntity().Add<Skill>().Replace(Invoker{unit}).Replace(UntilMarked());
  // The container is empty, and all_of over nothing is true.
  Entity brief =
      AddEntity().Add<Skills>().Replace(DestroyCondition{std::make_shared<ConditionTasksContainer>()});
  Tick(0.1f);
  EXPECT_FALSE(brief.IsAlive()) << "without conditions at once";
  EXPECT_TRUE(arrow.IsAlive() && poison.IsAlive());

  arrow.Add<Marked>();
  unit.Add<Marked>();
  // With the marks already set, only the switched-off systems can explain that the arrow survives.
  systems->SetBattleSystemsState(false);
  Tick(0.1f);
  EXPECT_TRUE(arrow.IsAlive()) << "nobody asks while there is no battle";
  systems->SetBattleSystemsState(true);
  Tick(0.1f);
  EXPECT_FALSE(arrow.IsAlive() || poison.IsAlive());
}

}  // namespace
}  // namespace Tovaru::Game
