/*
 * Tests entity handles together with the worlds, pools and filters behind them: what adding and
 * removing do, how a handle notices that its entity or world is gone, and when Reset runs. The
 * component types are made to show this: empty tags, one that cannot be copied, and one whose
 * Reset leaves visible traces. Each test has its own context and world, so the ids begin at 0.
 */
#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/ecs/filter.h"

namespace engine::ecs {
namespace {

struct Health {
  float current = 0, max = 0;
};
struct UnitTag {};
struct DeadTag {};
struct Name {
  std::unique_ptr<std::string> text;  // cannot be copied
};
// Reset sets slot to 3, while plain construction leaves -1, so the slot tells whether it ran. The
// counter is shared and survives Reset, so copies count together and the test can read it after
// the component is gone.
struct Skills {
  std::vector<Entity> list;
  int slot = -1;
  std::shared_ptr<int> resets;
  void Reset() {
    list.clear();
    slot = 3;
    if (resets) ++*resets;
  }
};

// The context comes first and so outlives the world, whose entities use its services.
class EntityTest : public testing::Test {
 protected:
  Context context;
  World world;
};

TEST_F(EntityTest, ReadsAddsAndRemovesComponents) {
  Entity unit = world.Create().Add<UnitTag>().Add<UnitTag>();
  EXPECT_EQ(unit.TryGet<Health>(), nullptr);
  EXPECT_FALSE(unit.Has<Health>());
  unit.Get<Health>().max = 5;
  EXPECT_EQ(unit.Get<Health>().max, 5);

  unit.Replace(Health{1, 2});
  EXPECT_EQ(unit.TryGet<Health>()->current, 1);
  unit.Remove<Health>().Remove<Health>().Remove<DeadTag>();
  EXPECT_FALSE(unit.Has<Health>());
  // The earlier values 1 and 2 must not return when the component is added anew.
  EXPECT_EQ(unit.Get<Health>().max, 0) << "what is added again starts clean";
  EXPECT_TRUE(unit.Has<UnitTag>());

  unit.Replace(Name{std::make_unique<std::string>("Goblin")});
  EXPECT_EQ(*unit.Get<Name>().text, "Goblin");
}

TEST_F(EntityTest, HandlesKnowWhetherTheirEntityIsAlive) {
  Entity first = world.Create().Add<UnitTag>().Replace(Health{1, 1});
  EXPECT_EQ(first.Id(), 0u);
  EXPECT_FALSE(Entity().IsAlive());
  EXPECT_FALSE(Entity().Has<UnitTag>());
  EXPECT_NE(Entity(), first);

  first.Destroy();
  first.Destroy();
  // The id is used again with a higher generation. That is how the old handle is told from the new
  // entity, though both have id 0.
  Entity second = world.Create().Add<UnitTag>().Replace(Health{2, 2});
  EXPECT_EQ(second.Id(), first.Id());
  EXPECT_GT(second.Generation(), first.Generation());
  EXPECT_FALSE(first.IsAlive());
  EXPECT_FALSE(first.Has<UnitTag>());
  EXPECT_EQ(first.TryGet<Health>(), nullptr);
  first.Remove<Health>();
  EXPECT_TRUE(second.Has<Health>());
  EXPECT_FALSE(second.Has<DeadTag>());
  EXPECT_EQ(world.Count(), 1u);
}

TEST_F(EntityTest, AddingToWhatIsGoneIsLoggedAndLost) {
  std::vector<std::string> log;
  The<Log>().SilenceConsole();
  Subscription listener =
      The<Log>().OnLine().Subscribe([&](const LogLine& line) { log.push_back(line.text); });
  Entity gone = world.Create();
  gone.Destroy();
  // This entity takes over the id of the one destroyed, so a write that went by id alone would
  // land on it.
  Entity heir = world.Create();

  gone.Get<Health>().current = 5;
  // Get on a dead entity hands out a spare that is renewed each time, so the 5 written above is
  // lost.
  EXPECT_EQ(gone.Get<Health>().current, 0);
  EXPECT_EQ(Entity().Get<Skills>().slot, 3);
  gone.Add<DeadTag>().Replace(Health{1, 1});
  EXPECT_FALSE(heir.Has<Health>());
  EXPECT_FALSE(heir.Has<DeadTag>());
  // Three calls of Get, one Add and one Replace make five lines.
  ASSERT_EQ(log.size(), 5u);
  EXPECT_EQ(log[0], "A component was added to entity 0:1, which is not alive. Ask IsAlive first");
}

TEST_F(EntityTest, ResetRunsOnAddingAndRemovalOnly) {
  auto resets = std::make_shared<int>();
  Entity unit = world.Create();
  // Added without a value, so Reset ran; its counter was still null, so nothing was counted.
  EXPECT_EQ(unit.Get<Skills>().slot, 3);

  unit.Replace(Skills{{unit}, 1, resets});
  EXPECT_EQ(unit.Get<Skills>().slot, 1);
  Skills copy = unit.Get<Skills>();
  // Replacing an existing component and adding one with a value both leave Reset alone, so the
  // count stays 0.
  unit.Replace(copy);
  world.Create().Replace(copy);
  EXPECT_EQ(*resets, 0);

  unit.Remove<Skills>();
  EXPECT_EQ(*resets, 1);
  // Replace adds the component again without a Reset; Destroy then removes it, which makes the
  // second count.
  unit.Replace(copy).Destroy();
  EXPECT_EQ(*resets, 2);
}

TEST_F(EntityTest, ComponentsStayAtTheirAddress) {
  Entity unit = world.Create().Replace(Health{7, 7});
  Health& health = unit.Get<Health>();
  std::vector<Entity> others;
  // So many additions make the storage grow, and the removals empty it again. The reference taken
  // before must survive both.
  for (int i = 0; i < 5000; ++i) others.push_back(world.Create().Replace(Health{float(i), 0}));
  for (Entity other : others) other.Destroy();
  EXPECT_EQ(&health, unit.TryGet<Health>());
  EXPECT_EQ(health.current, 7);
}

TEST_F(EntityTest, HandlesOutliveTheirWorld) {
  auto resets = std::make_shared<int>();
  Entity unit;
  // A plain pointer, since the filter must be made inside the block and still be there after the
  // world has ended.
  Filter<Skills>* filter = nullptr;
  {
    World other;
    unit = other.Create().Add<UnitTag>().Replace(Skills{{}, 0, resets});
    filter = new Filter<Skills>(other);
    EXPECT_EQ(unit.GetWorld(), &other);
    // Both are the first entity of their world, so the world must count in the comparison as well
    // as the id.
    EXPECT_NE(unit, world.Create());
  }
  std::unique_ptr<Filter<Skills>> owned(filter);
  // The end of the world removes its components, so Reset ran once.
  EXPECT_EQ(*resets, 1);
  EXPECT_FALSE(unit.IsAlive());
  EXPECT_FALSE(unit.Has<UnitTag>());
  EXPECT_EQ(unit.TryGet<Skills>(), nullptr);
  EXPECT_EQ(unit.GetWorld(), nullptr);
  EXPECT_TRUE(filter->IsEmpty());
  EXPECT_EQ(filter->First(), Entity());
}

TEST_F(EntityTest, SharedStateBelongsToOneWorld) {
  struct Units {
    // No world is named here, yet the filter sees the one whose Shared made it: it counts 1 in the
    // other world and nothing in the fixture's.
    Filter<UnitTag> living{Exclude<DeadTag>()};
    int asked = 0;
  };
  World other;
  other.Create().Add<UnitTag>();
  ++other.Shared<Units>().asked;
  EXPECT_EQ(other.Shared<Units>().asked, 1);
  EXPECT_EQ(other.Shared<Units>().living.Count(), 1u);
  EXPECT_EQ(world.Shared<Units>().asked, 0);
  EXPECT_TRUE(world.Shared<Units>().living.IsEmpty());
}

}  // namespace
}  // namespace engine::ecs
