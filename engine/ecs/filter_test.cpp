/*
 * Drives filters through a real World and compares what they hold, and what their listeners hear,
 * with lists written by hand or worked out from the entities. Small cases pin down the order of
 * entry, changes held back during walks, and listeners that change things while being told. A
 * random run then mixes these and checks the filters against plain conditions after each outermost
 * change.
 */
#include <gmock/gmock.h>

#include <unordered_set>

#include "engine/core/random.h"
#include "engine/ecs/filter.h"

namespace engine::ecs {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct A {
  int value = 0;
};
struct B {};
struct Out {};

class FilterTest : public testing::Test {
 protected:
  Entity Make(int value) { return world.Create().Replace(A{value}); }
  static std::vector<int> Values(const AnyFilter& filter) {
    std::vector<int> result;
    for (Entity entity : filter) result.push_back(entity.Get<A>().value);
    return result;
  }

  Context context;
  World world;
};

TEST_F(FilterTest, HoldsWhatMatchesInTheOrderOfEntry) {
  Entity one = Make(1), two = Make(2), three = Make(3);
  two.Add<Out>();
  Filter<A> late(world, Exclude<Out>());
  EXPECT_THAT(Values(late), ElementsAre(1, 3));

  two.Remove<Out>();
  one.Add<Out>();
  EXPECT_THAT(Values(late), ElementsAre(3, 2));
  one.Remove<Out>();
  EXPECT_THAT(Values(late), ElementsAre(3, 2, 1));
  EXPECT_EQ(late.First(), three);
  EXPECT_EQ(late.Last(), one);

  three.Destroy();
  one.Remove<A>();
  EXPECT_THAT(Values(late), ElementsAre(2));
  two.Destroy();
  EXPECT_TRUE(late.IsEmpty());
  EXPECT_EQ(late.First(), Entity());
}

TEST_F(FilterTest, KeepsItsOrderOverManyChanges) {
  Filter<A, B> both(world);
  std::vector<Entity> entities;
  std::vector<int> expected;
  for (int i = 0; i < 1000; ++i) entities.push_back(Make(i).Add<B>());
  // Keeps 0, 7 and so on up to 994, which is 143 of 1000. Gaps are closed twice on the way: at the
  // 509th removal, when 509 gaps exceed 491 members plus 16, and 254 removals later.
  for (int i = 0; i < 1000; ++i) {
    if (i % 7) {
      entities[size_t(i)].Remove<B>();
    } else {
      expected.push_back(i);
    }
  }
  EXPECT_EQ(both.Count(), expected.size());
  EXPECT_EQ(Values(both), expected);
}

TEST_F(FilterTest, StaysAsItIsUntilTheOutermostWalkEnds) {
  for (int i = 1; i <= 3; ++i) Make(i);
  Filter<A> tagging(world, Exclude<Out>());
  Filter<A, Out> tagged(world);
  int met = 0;
  for (Entity entity : tagging) {
    // The end of the inner walk leaves one lock, so nothing settles yet. From the second outer
    // round on all three are tagged already, and adding again leaves the counts alone.
    for (Entity inner : tagging) inner.Add<Out>();
    EXPECT_EQ(tagged.Count(), 3u) << "other filters change at once";
    EXPECT_EQ(tagging.Count(), 3u);
    entity.Add<Out>();
    ++met;
  }
  EXPECT_EQ(met, 3);
  EXPECT_TRUE(tagging.IsEmpty());

  // Leaving by an exception still runs the walk's destructor, which settles the change: 1 goes
  // from tagged, while tagging took it in at once.
  try {
    for (Entity entity : tagged) {
      entity.Remove<Out>();
      throw std::runtime_error("stop");
    }
  } catch (const std::runtime_error&) {
  }
  EXPECT_THAT(Values(tagged), ElementsAre(2, 3));
  EXPECT_THAT(Values(tagging), ElementsAre(1));
}

TEST_F(FilterTest, SortsOutWhatChangedMoreThanOnceInAWalk) {
  Filter<A, B> both(world);
  std::string heard;
  Bag bag;
  bag += both.OnAdded().Subscribe([&](Entity e) { heard += "+" + std::to_string(e.Get<A>().value); });
  bag += both.OnRemoved().Subscribe([&](Entity e) { heard += e.IsAlive() ? "-" : "x"; });
  Entity one = Make(1).Add<B>(), two = Make(2).Add<B>(), three = Make(3), four = Make(4);
  EXPECT_EQ(heard, "+1+2");

  heard.clear();
  for ([[maybe_unused]] Entity entity : both) {
    // The walk still meets two after the first round destroyed it; skipping it makes the changes
    // happen once.
    if (!two.IsAlive()) continue;
    one.Remove<B>().Add<B>();    // left and came again
    three.Add<B>().Remove<B>();  // was never in
    four.Add<B>().Destroy();     // the same, and its id is taken over
    two.Destroy();
    Make(5).Add<B>();
    Make(6).Add<B>();
    EXPECT_EQ(heard, "");
  }
  // One leaves and joins again, giving -+1. Three and four each join before they leave, so the
  // joins are passed over and the leaves find no member. Two was a member and is dead by now,
  // hence x. Then 5, under the id of two, and 6, under that of four, come in.
  EXPECT_EQ(heard, "-+1x+5+6");
  EXPECT_THAT(Values(both), ElementsAre(1, 5, 6));
}

TEST_F(FilterTest, TellsInsideTheChange) {
  Filter<A, B> both(world);
  Filter<B> second(world);
  std::vector<std::string> heard;
  Bag bag;
  // A request that is served and taken away as it comes.
  bag += both.OnAdded().Subscribe([&](Entity entity) {
    heard.push_back("first " + std::to_string(entity.Get<A>().value));
    entity.Remove<B>();
  });
  bag += both.OnAdded().Subscribe([&](Entity) { heard.push_back("second"); });
  bag += both.OnRemoved().Subscribe([&](Entity) { heard.push_back("gone"); });

  Entity entity = Make(7).Add<B>();
  // The filter stays locked while the arrival is told, so the removal made by the first listener
  // waits until the second has heard.
  EXPECT_THAT(heard, ElementsAre("first 7", "second", "gone"));
  EXPECT_FALSE(entity.Has<B>());
  EXPECT_TRUE(both.IsEmpty());
  EXPECT_TRUE(second.IsEmpty());

  bag.Clear();
  entity.Add<B>();
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(FilterTest, AListenerMayEndTheEntityAndItsIdMayBeTakenAtOnce) {
  Filter<B> first(world);
  Filter<A, B> second(world);
  Entity heir;
  Subscription listener = first.OnRemoved().Subscribe([&](Entity entity) {
    entity.Destroy();
    heir = Make(9).Add<B>();
  });
  // By the time the listener runs, second has already let go of id 0, so the heir can join it
  // under that id; first is locked and takes the heir in after the telling.
  Make(1).Add<B>().Remove<B>();
  EXPECT_THAT(second.ToVector(), ElementsAre(heir));
  EXPECT_THAT(first.ToVector(), ElementsAre(heir));
  EXPECT_EQ(heir.Id(), 0u);
}

TEST_F(FilterTest, AWalkSeesWhatItsEntitiesLose) {
  for (int i = 1; i <= 3; ++i) Make(i).Add<B>();
  Filter<B, A> both(world);
  Entity last = both.Last();
  for (auto entity : both) {
    if (entity == last) {
      EXPECT_FALSE(entity.IsAlive());
      EXPECT_EQ(entity.TryGet<A>(), nullptr);
      continue;
    }
    last.Destroy();
    EXPECT_GT(entity.Get<A>().value, 0);
    entity.Remove<A>();
    EXPECT_EQ(entity.TryGet<A>(), nullptr);
    // Get finds the row blanked and adds a fresh A, so the entity leaves and joins again when the
    // walk ends.
    EXPECT_EQ(entity.Get<A>().value, 0);
    EXPECT_TRUE(entity.Has<A>());
  }
  EXPECT_THAT(Values(both), ElementsAre(0, 0));
}

// Random changes from everywhere: between walks, inside nested ones and from listeners. Whenever all walks
// are over, each filter holds exactly what matches, and its listeners have heard of each beginning and end
// once.
TEST_F(FilterTest, StaysTrueUnderAnyOrderOfChanges) {
  struct Watched {
    Filter<A> a;
    Filter<A, B> both;
    Filter<B> onlyB{Exclude<A>()};
    Filter<A> rest{Exclude<B, Out>()};
  };
  // Each waiting fill captures its filter's address, so the world makes the struct and it is used
  // in place, by reference.
  Watched& watched = world.Shared<Watched>();
  const AnyFilter* filters[] = {&watched.a, &watched.both, &watched.onlyB, &watched.rest};
  auto matches = [](size_t filter, Entity e) {
    bool a = e.Has<A>(), b = e.Has<B>(), out = e.Has<Out>();
    return filter == 0 ? a : filter == 1 ? a && b : filter == 2 ? b && !a : a && !b && !out;
  };

  Random random(5);
  std::vector<Entity> entities(20);
  std::function<void(int)> change = [&](int depth) {
    Entity& entity = entities[size_t(random.Range(0, 20))];
    if (!entity.IsAlive()) entity = world.Create();
    // From depth 3 on, the two cases that walk can no longer be drawn.
    switch (random.Range(0, depth < 3 ? 9 : 7)) {
      case 0:
        entity.Add<A>();
        break;
      case 1:
        entity.Replace(A{1});
        break;
      case 2:
        entity.Add<B>();
        break;
      case 3:
        entity.Add<Out>();
        break;
      case 4:
        entity.Remove<A>();
        break;
      case 5:
        entity.Remove<B>().Remove<Out>();
        break;
      case 6:
        entity.Destroy();
        break;
      case 7:
        for (auto each : watched.both) {
          if (A* a = each.TryGet<A>()) ++a->value;
          change(depth + 1);
        }
        break;
      default:
        for (Entity each : watched.rest.Backwards()) change(depth + (each.IsAlive() ? 1 : 2));
    }
  };

  std::unordered_set<Entity> told[4];
  Bag bag;
  int quiet = 0;
  for (size_t i = 0; i < 4; ++i) {
    bag += filters[i]->OnAdded().Subscribe([&, i](Entity entity) {
      EXPECT_TRUE(told[i].insert(entity).second);
      if (++quiet % 5 == 0) change(2);
    });
    bag += filters[i]->OnRemoved().Subscribe([&, i](Entity entity) {
      EXPECT_EQ(told[i].erase(entity), 1u);
      if (++quiet % 7 == 0) change(2);
    });
  }
  for (int step = 0; step < 3000 && !HasFailure(); ++step) {
    change(0);
    for (size_t i = 0; i < 4; ++i) {
      // A slot is refilled only when its entity is dead, so the slots name all living entities and
      // can serve as the truth.
      std::unordered_set<Entity> expected;
      for (Entity entity : entities) {
        if (entity.IsAlive() && matches(i, entity)) expected.insert(entity);
      }
      std::vector<Entity> held = filters[i]->ToVector();
      EXPECT_EQ(held.size(), filters[i]->Count());
      EXPECT_TRUE(std::unordered_set<Entity>(held.begin(), held.end()) == expected)
          << "filter " << i << ", step " << step;
      EXPECT_TRUE(told[i] == expected) << "listeners of " << i << ", step " << step;
    }
  }
}

TEST_F(FilterTest, WalksBackwards) {
  for (int i = 1; i <= 3; ++i) Make(i).Add<B>();
  Filter<A, B> both(world);
  both.First().Remove<B>();
  both.Last().Remove<B>();
  Make(4).Add<B>();
  std::vector<int> values;
  // Gaps are left where 1 and 3 were, too few to be closed, and the walk has to step over them
  // from behind. Only B is taken away, so A can still be read.
  for (Entity entity : both.Backwards()) values.push_back(entity.Remove<B>().Get<A>().value);
  EXPECT_THAT(values, ElementsAre(4, 2));
  EXPECT_THAT(both.ToVector(), IsEmpty());
}

TEST_F(FilterTest, SaysThatItHasNoWorld) {
  // Nothing is collecting or filling fields here, so the filter's report goes nowhere and it stays
  // unwired.
  Filter<A> none;
  EXPECT_THROW(none.Count(), std::logic_error);
}

}  // namespace
}  // namespace engine::ecs
