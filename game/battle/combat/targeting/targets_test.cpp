/*
 * Checks two rules of target bookkeeping: the current target gives way only to one that stands
 * elsewhere, and a new target is handed on a single time.
 */
#include "game/battle/combat/targeting/targets.h"

#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

class TargetsTest : public BattleTest {};

TEST_F(TargetsTest, TheCurrentTargetChangesOnlyForOneThatStandsElsewhere) {
  // Before any search there is no group, so the answer is the null entity.
  Targets targets;
  EXPECT_EQ(targets.GetTarget(), Entity());
  Entity a = AddEntity().Replace(Position{{0, 0, 0}});
  Entity b = AddEntity().Replace(Position{{0.3f, 0, 5}});
  targets.SetTargets({a, b});
  EXPECT_EQ(targets.GetTarget(), a);
  targets.SetTargets({b, a});
  EXPECT_EQ(targets.GetTarget(), a) << "as good as on the same spot";
  // At 0.3 in x, b still counted as a's spot, its z of 5 being ignored; at 0.33 it no longer does.
  b.Get<Position>().value.x = 0.33f;
  EXPECT_EQ(targets.GetTarget(), b);
  b.Destroy();
  EXPECT_EQ(targets.GetTarget(), a);
  a.Destroy();
  EXPECT_FALSE(targets.GetTarget().IsAlive());
}

TEST_F(TargetsTest, NewTargetsAreAnnouncedOnce) {
  Entity a = AddEntity(), b = AddEntity(), c = AddEntity(), skill = AddEntity();
  NewTargets seen;
  seen.SetTargets(std::vector{a, b});
  seen.SetTargets(std::vector{b, c});
  seen.AttachBuffer(skill);
  EXPECT_THAT(skill.Get<NewTargetsBuffer>().entities, ElementsAre(a, b, c));
  seen.SetTargets(std::vector{a, b});
  EXPECT_TRUE(seen.newEntities.empty());
}

}  // namespace
}  // namespace Tovaru::Game
