/*
 * Checks the order of hooks, the life of routines, placement and the end of a game by stepping the
 * loop by hand. Components defined beside the tests write down their hooks or misbehave on
 * purpose, and the expectations compare the collected lines, counters and references. Most tests
 * share a fixture that builds a fresh context; those about the end of the game open their own in
 * an inner block, so that they can look at what is left after it closes.
 */
#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

// Appends the object's name and the hook to a list it does not own, so the list must outlive the
// component.
struct Teller : Component {
  std::vector<std::string>* told = nullptr;
  explicit Teller(std::vector<std::string>* told) : told(told) {}
  void Say(const char* what) { told->push_back(GetObject().Name() + " " + what); }
  void OnCreated() override { Say("created"); }
  void OnActivated() override { Say("activated"); }
  void OnStarted() override { Say("started"); }
  void OnFrame() override { Say("frame"); }
  void OnDeactivated() override { Say("deactivated"); }
  void OnDestroyed() override { Say("destroyed"); }
};

// Members are built in the order they are declared, so the context exists before the scenes are
// asked for.
struct SceneTest : testing::Test {
  std::vector<std::string> told;  // outlives the context, whose end is told too
  Context context;
  Scenes& scenes = The<Scenes>();
  SceneTest() { The<Log>().SilenceConsole(); }
  // Empties the list as it reads it: each expectation sees only what happened since the previous
  // call.
  std::string Told() {
    std::string all;
    for (auto& each : std::exchange(told, {})) all += (all.empty() ? "" : ", ") + each;
    return all;
  }
  void Step() { The<Loop>().Step(0.02f); }
};

TEST_F(SceneTest, HooksComeInTheirOrder) {
  Object& parent = CreateObject("parent");
  parent.SetActive(false);
  Object& child = parent.AddChild("child");
  // Added before the parent's teller, yet the parent is told first below: the order follows the
  // tree, not the adding.
  child.Add<Teller>(&told);
  parent.Add<Teller>(&told);
  // Under an inactive parent even the creation hook waits.
  Step();
  EXPECT_EQ(Told(), "");
  parent.SetActive(true);
  // Both creations come before the first activation, all inside SetActive; the start hooks wait
  // for the next step.
  EXPECT_EQ(Told(), "parent created, child created, parent activated, child activated");
  Step();
  EXPECT_EQ(Told(), "parent started, child started, parent frame, child frame");
  parent.SetActive(false);
  parent.SetActive(true);
  // Switching off and on repeats neither creation nor start.
  EXPECT_EQ(Told(), "parent deactivated, child deactivated, parent activated, child activated");
  Ref<Object> ref = &child;
  child.Destroy();
  EXPECT_FALSE(ref);
  EXPECT_TRUE(parent.Children().empty());
  EXPECT_EQ(Told(), "");  // never inside the destroying call
  Step();
  // The destroyed child gets no frame hook in this step, and its last two hooks come after the
  // parent's frame.
  EXPECT_EQ(Told(), "parent frame, child deactivated, child destroyed");
}

// Switching off during creation has to cancel the activation that would otherwise follow, hence
// the FAIL.
struct SelfOff : Component {
  void OnCreated() override { GetObject().SetActive(false); }
  void OnActivated() override { FAIL(); }
};

TEST_F(SceneTest, AnObjectMaySwitchItselfOffWhileItIsCreated) {
  Object& parent = CreateObject("parent");
  parent.AddChild("child").Add<SelfOff>();
  Step();
  EXPECT_FALSE(parent.Child("child")->IsActive());
}

// The wait sits one level down, in Inner, so stopping has to work through the outermost frame.
// Here steps counts the passes of the loop.
struct Worker : Component {
  int steps = 0;
  bool stopInside = false;
  Routine Work() {
    for (;;) {
      ++steps;
      if (stopInside) StopRoutines();
      co_await Inner();
    }
  }
  Routine Inner() { co_await NextFrame(); }
};

TEST_F(SceneTest, RoutinesEndWithTheirComponentsActivity) {
  Worker& worker = CreateObject("worker").Add<Worker>();
  worker.StartRoutine(worker.Work());
  worker.StartRoutine(worker.Work());
  // Starting runs a routine at once up to its first wait, so both have counted before a step is
  // made.
  EXPECT_EQ(worker.steps, 2);
  Step();
  EXPECT_EQ(worker.steps, 4);
  worker.stopInside = true;  // the first one stops both; it runs on to its next wait
  Step();
  // Only the first adds one (4 to 5): the second was asleep and is destroyed by the stop, while
  // the first ends when it reaches the wait in Inner.
  EXPECT_EQ(worker.steps, 5);
  Step();
  EXPECT_EQ(worker.steps, 5);
  worker.stopInside = false;
  worker.StartRoutine(worker.Work());
  worker.GetObject().SetActive(false);
  Step();
  // The start alone raised 5 to 6; deactivation ended the sleeping routine before the step could
  // wake it.
  EXPECT_EQ(worker.steps, 6);
}

struct EarlyWorker : Worker {
  void OnCreated() override { StartRoutine(Work()); }
};

TEST_F(SceneTest, ARoutineMayBeginInTheCreationHook) {
  EarlyWorker& worker = CreateObject("worker").Add<EarlyWorker>();
  // The first pass already ran inside Add, through the creation hook.
  EXPECT_EQ(worker.steps, 1);
  Step();
  EXPECT_EQ(worker.steps, 2);
}

// Counts after the wait, so steps is the number of wake-ups and starting adds nothing. The
// reference must stay valid as long as the routine lives.
struct Counting : Component {
  Routine Count(int& steps) {
    for (;; ++steps) co_await NextFrame();
  }
};

TEST_F(SceneTest, ARoutineNeverWakesUpOnceItsComponentHasEnded) {
  int steps = 0;
  Object& object = CreateObject("a");
  auto& first = object.Add<Counting>();
  auto& second = object.AddChild("b").Add<Counting>();
  first.StartRoutine(first.Count(steps));
  second.StartRoutine(second.Count(steps));
  Step();
  EXPECT_EQ(steps, 2);
  first.Destroy();
  Step();
  // Only the child's routine still wakes, 2 to 3. Destroying the parent object then ends that one
  // as well.
  EXPECT_EQ(steps, 3);
  object.Destroy();
  Step();
  EXPECT_EQ(steps, 3);
}

TEST_F(SceneTest, ADestroyedComponentIsNeverSwitchedOnAgain) {
  Object& object = CreateObject("a");
  Teller& teller = object.Add<Teller>(&told);
  EXPECT_EQ(Told(), "a created, a activated");
  teller.Destroy();
  EXPECT_FALSE(teller.IsActive());
  object.SetActive(false);
  // The component is still waiting for its end here, so toggling its object must not reach its
  // hooks; deactivation is told once, after the step.
  object.SetActive(true);
  EXPECT_EQ(Told(), "");
  Step();
  EXPECT_EQ(Told(), "a deactivated, a destroyed");
  EXPECT_TRUE(object.Components().empty());
}

TEST_F(SceneTest, ScenesGoButWhatLastsStays) {
  Scene& hub = scenes.Add("hub");
  // Both start in the same scene; only the one moved out beforehand survives the unloading and can
  // still be found by path.
  Ref<Object> stays = &hub.Create("music"), goes = &hub.Create("panel");
  stays->KeepAcrossScenes();
  scenes.UnloadAll();
  EXPECT_TRUE(stays);
  EXPECT_FALSE(goes);
  EXPECT_EQ(scenes.FindByPath("music"), stays.Get());
}

TEST_F(SceneTest, PlacesFollowTheirParents) {
  Object& parent = CreateObject("parent");
  Object& child = parent.AddChild("child");
  parent.SetPosition({10, 0});
  parent.SetRotation(90);
  parent.SetScale(2);
  // Scale 2 makes (1, 0) into (2, 0), the turn by 90 degrees makes that (0, 2), and the parent's
  // place adds up to (10, 2).
  child.SetLocalPosition({1, 0, 5});
  EXPECT_NEAR(child.Position().x, 10, 1e-5);
  EXPECT_NEAR(child.Position().y, 2, 1e-5);
  // Keeping the world placement moves the parent's turn and scale into the child's own values, 90
  // and 2.
  child.SetParent(nullptr, true);
  EXPECT_NEAR(child.Position().y, 2, 1e-5);
  EXPECT_NEAR(child.Rotation().z, 90, 1e-4);
  EXPECT_NEAR(child.Scale().x, 2, 1e-5);
  child.SetPosition({3, 4});
  EXPECT_EQ(child.Position(), Vec3(3, 4));
}

TEST_F(SceneTest, RectanglesHangOnTheirAnchors) {
  Object& root = CreateObject("root");
  root.GetOrAddRect().SetSizeDelta({720, 1280});
  RectTransform& panel = root.AddChild("panel").GetOrAddRect();
  panel.SetAnchors({0, 0}, {1, 0.5f});
  panel.SetPivot({0, 1});
  panel.SetOffsetMin({24, 10});
  panel.SetOffsetMax({-24, -20});
  // Width is 720 - 24 - 24 = 672, height is half of 1280 less 10 and 20, so 610.
  EXPECT_EQ(panel.Size(), Vec2(672, 610));
  EXPECT_EQ(panel.OffsetMin(), Vec2(24, 10));
  EXPECT_EQ(panel.OffsetMax(), Vec2(-24, -20));
  // The root's pivot is its centre, so its lower left is (-360, -640); the offset (24, 10) leads
  // to (-336, -630).
  EXPECT_EQ(panel.WorldBounds(), Rect(-336, -630, 672, 610));
  root.Rect().SetSizeDelta({820, 1280});
  // The anchors span the full width, so 100 more above gives 100 more here, while the height
  // stays.
  EXPECT_EQ(panel.Size(), Vec2(772, 610));
}

// The waiting coroutine holds a share of the pointer, so the use count shows whether its frame has
// been freed.
Task<> Keep(std::shared_ptr<int> thing) {
  co_await Delay(100);
  ++*thing;
}

struct LateStarter : Component {
  std::shared_ptr<int> thing;
  explicit LateStarter(std::shared_ptr<int> thing) : thing(std::move(thing)) {}
  void OnDestroyed() override { Keep(thing).Forget(); }
};

TEST(Scenes, WorkThatBeginsWhileTheGameEndsIsDroppedToo) {
  auto thing = std::make_shared<int>();
  {
    Context context;
    CreateObject("late").Add<LateStarter>(thing);
  }
  // Only the test's own share may remain: those of the component and of the unfinished wait must
  // both be gone.
  EXPECT_EQ(thing.use_count(), 1);
}

struct Heir : Component {
  std::vector<std::string>* told;
  explicit Heir(std::vector<std::string>* told) : told(told) {}
  void OnDestroyed() override { CreateObject("late").Add<Teller>(told); }
};

TEST(Scenes, WhatIsMadeWhileTheGameEndsEndsLikeAllElse) {
  std::vector<std::string> told;
  {
    Context context;
    CreateObject("last").Add<Heir>(&told);
  }
  // The late object gets its full end, but no start hook, as no frame follows.
  EXPECT_EQ(told, (std::vector<std::string>{"late created", "late activated", "late deactivated",
                                            "late destroyed"}));
}

struct ShortLived : Component {
  void OnActivated() override { GetObject().Destroy(); }
};

TEST_F(SceneTest, AHookMayDestroyAnObjectWhileItMovesToWhatLasts) {
  Object& parent = CreateObject("parent");
  parent.SetActive(false);
  Ref<Object> child = &parent.AddChild("child");
  child->Add<ShortLived>();
  // Leaving the inactive parent makes the child active, so its activation hook destroys it in the
  // middle of the move. It must not remain among the lasting roots.
  child->KeepAcrossScenes();
  EXPECT_FALSE(child);
  EXPECT_TRUE(scenes.Lasting().Roots().empty());
}

struct Thrower : Component {
  void OnFrame() override { throw std::runtime_error("x"); }
};

TEST_F(SceneTest, AFailingHookEndsOnlyThatCall) {
  CreateObject("bad").Add<Thrower>();
  CreateObject("good").Add<Teller>(&told);
  Step();
  Step();
  // The throwing object was made first, and the other still gets its frame hook in both steps.
  EXPECT_EQ(Told(), "good created, good activated, good started, good frame, good frame");
}

}  // namespace
}  // namespace engine
