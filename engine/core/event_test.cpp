/*
 * Exercises events, holds, properties and references where their lifetimes cross: listeners that
 * end or join during a raise, tokens that outlive their owner, references to an object that has
 * gone. Most tests gather what was heard in a string or list, so that order and number of calls
 * are checked together.
 */
#include "engine/core/event.h"

#include <gtest/gtest.h>

#include "engine/core/context.h"
#include "engine/core/hold.h"
#include "engine/core/log.h"
#include "engine/core/reactive.h"
#include "engine/core/ref.h"

namespace engine {
namespace {

TEST(Event, ListenersMayChangeTheListFromInside) {
  EventSource<int> event;
  std::string heard;
  Subscription second, late;
  Subscription first = event.Subscribe([&](int value) {
    heard += "a" + std::to_string(value);
    // The raise under way still has b in its list, but skips it as inactive.
    second.End();
    if (value != 1) return;
    late = event.Subscribe([&](int value) { heard += "c" + std::to_string(value); });
    // The inner raise starts from the changed list, so it reaches c, while a returns early for 2
    // and does not recurse further.
    event.Raise(2);
  });
  second = event.Subscribe([&](int value) { heard += "b" + std::to_string(value); });
  event.Raise(1);
  EXPECT_EQ(heard, "a1a2c2");  // b ended before its turn; the listener added last came too late for raise 1
  event.Clear();
  event.Raise(3);
  EXPECT_EQ(heard, "a1a2c2");
}

TEST(Event, AFailingListenerStopsNoOther) {
  Context context;
  The<Log>().SilenceConsole();
  EventSource<> event;
  int calls = 0;
  Bag bag;
  bag += event.Subscribe([] { throw std::runtime_error("x"); });
  bag += event.Subscribe([&] { ++calls; });
  event.Raise();
  EXPECT_EQ(calls, 1);
  bag.Dispose();
  EXPECT_TRUE(bag.IsEmpty());
  // A disposed bag does not keep the subscription, which ends as Add returns; the raise below
  // finds nobody.
  bag += event.Subscribe([&] { ++calls; });
  event.Raise();
  EXPECT_EQ(calls, 1);
}

TEST(Hold, LastsUntilTheLastTokenEndsAlsoWhenItsOwnerHasGone) {
  std::string heard;
  std::optional<Hold> saving([&](bool isHeld) { heard += isHeld ? "+" : "-"; });
  Subscription first = saving->Take(), second = saving->Take();
  first.End();
  // The token let go of its share the first time, so this must not use up the second one's.
  first.End();
  EXPECT_TRUE(saving->IsHeld());
  second.End();
  EXPECT_FALSE(saving->IsHeld());
  EXPECT_EQ(heard, "+-");
  first = saving->Take();
  saving.reset();
  // The callback went with its owner, so no "-" follows.
  first.End();
  EXPECT_EQ(heard, "+-+");
}

TEST(Property, RepeatsItsValueToNewcomersAndThenOnlyChanges) {
  Property<int> level(3);
  std::vector<int> all, changes;
  Subscription a = level.Subscribe([&](int value) { all.push_back(value); });
  Subscription b = level.SubscribeToChanges([&](int value) { changes.push_back(value); });
  // An equal value is silent; SetAndNotify below tells it all the same.
  level = 3;
  level = 4;
  level.SetAndNotify(4);
  EXPECT_EQ(all, (std::vector{3, 4, 4}));
  EXPECT_EQ(changes, (std::vector{4, 4}));
}

struct Named {
  virtual ~Named() = default;
};
struct Thing : Referable, Named {
  void End() { EndReferences(); }
};

TEST(Ref, ReadsAsNoneOnceItsObjectHasEnded) {
  auto thing = std::make_unique<Thing>();
  Ref<Thing> ref = thing.get();
  Ref<Named> byInterface = static_cast<Named*>(thing.get());
  Ref<Named> converted = ref;
  EXPECT_EQ(byInterface.Get(), thing.get());
  // From here the object still exists but its references already read as none.
  thing->End();
  EXPECT_FALSE(ref);
  EXPECT_FALSE(converted);
  thing.reset();
  // The memory is freed by now, so this comparison must work without touching the object.
  EXPECT_TRUE(byInterface == nullptr);
  EXPECT_THROW((void)*byInterface, std::logic_error);
}

}  // namespace
}  // namespace engine
