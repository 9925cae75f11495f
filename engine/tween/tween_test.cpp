/*
 * Checks the ease curves, then drives tweens and sequences through the loop in chosen steps and
 * compares places, calls and endings. A test creates its tweens, moves time on with Step and reads
 * the outcome from the objects or from the log that Note fills. Step lengths are part of the
 * expectations, because they decide which parts fall into the same frame.
 */
#include "engine/tween/tween.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/wait.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

using testing::ElementsAre;

// `context` is declared first, so it is built before CreateObject runs for `box` and is destroyed
// last.
struct TweenTest : testing::Test {
  Context context;
  Object& box = CreateObject("Box");
  std::vector<std::string> log;

  static void Step(float seconds) { The<Loop>().Step(seconds); }
  std::function<void()> Note(std::string what) {
    return [this, what] { log.push_back(what); };
  }
  float X() const { return box.Position().x; }
};

TEST_F(TweenTest, EveryEaseRunsFromStartToEnd) {
  for (auto& [name, ease] : EnumNames(Ease{})) {
    EXPECT_EQ(Eased(ease, 0), 0) << name;
    EXPECT_EQ(Eased(ease, 1), 1) << name;
    // Close to either end the curve must be close to its end value too, so that nothing jumps on
    // the first or last frame.
    EXPECT_NEAR(Eased(ease, 1e-4), 0, 0.01) << name;
    EXPECT_NEAR(Eased(ease, 1 - 1e-4), 1, 0.01) << name;
  }
  EXPECT_DOUBLE_EQ(Eased(Ease::OutQuad, 0.5), 0.75);
  EXPECT_DOUBLE_EQ(Eased(Ease::InQuint, 0.5), 1 / 32.0);
  // An ease may pass 1 on its way, so a setter can get values beyond the end.
  EXPECT_GT(Eased(Ease::OutBack, 0.7), 1);
}

TEST_F(TweenTest, StartsFromWhereThingsAreAfterItsDelay) {
  Tween::Move(box, {10, 4}, 1)
      .SetEase(Ease::Linear)
      .SetDelay(0.2f)
      .OnDone(Note("done"))
      .OnEnded(Note("ended"));
  Step(0.1f);
  EXPECT_EQ(X(), 0);
  // Still within the delay: the start is read after it, as 5. Half a second later X is 5 + (10 -
  // 5) * 0.5 = 7.5, and the depth of 7 survives to the end.
  box.SetPosition({5, 0, 7});
  Step(0.1f);
  for (int i = 0; i < 5; ++i) Step(0.1f);
  EXPECT_NEAR(X(), 7.5f, 1e-4);
  for (int i = 0; i < 5; ++i) Step(0.1f);
  EXPECT_EQ(box.Position(), Vec3(10, 4, 7));
  EXPECT_THAT(log, ElementsAre("done", "ended"));
}

TEST_F(TweenTest, WhatBeginsInAFrameCountsFromTheNextLikeAllWaits) {
  struct Starter : Component {
    // This runs inside the first Step, which therefore adds no progress; the second one brings a
    // quarter.
    void OnStarted() override { Tween::MoveLocal(GetObject(), {1, 0}, 1).SetEase(Ease::Linear); }
  };
  box.Add<Starter>();
  Step(0.25f);
  EXPECT_EQ(X(), 0);
  Step(0.25f);
  EXPECT_EQ(X(), 0.25f);
}

TEST_F(TweenTest, LengthZeroEndsOnTheNextUpdateEvenWhenTimeStands) {
  The<Clock>().SetTimeScale(0);
  Tween::Move(box, {3, 0}, 0).OnDone(Note("done"));
  EXPECT_EQ(X(), 0);
  Step(0.1f);
  EXPECT_EQ(X(), 3);
  EXPECT_THAT(log, ElementsAre("done"));
}

TEST_F(TweenTest, TheLaterTweenWritesLastAndRealTimeGoesOnWhenGameTimeStands) {
  The<Clock>().SetTimeScale(0);
  Tween::Scale(box, 3, 1);
  // Only this one advances while game time stands, and it covers its second in ten steps.
  Tween::Scale(box, 5, 1).SetRealTime();
  for (int i = 0; i < 10; ++i) Step(0.1f);
  EXPECT_EQ(box.Scale(), Vec3(5, 5, 5));
}

TEST_F(TweenTest, TurningAddsAndRotatingTakesTheShortWay) {
  box.SetRotation(350);
  Tween::Turn(box, 380, 0.1f);
  Step(0.1f);
  EXPECT_EQ(box.Rotation().z, 730);
  // From 730 the remainder to -10 is 20, so the start is read as 10: halfway lies at 0, and the
  // end is exactly -10.
  Tween::Rotate(box, -10, 0.2f).SetEase(Ease::Linear);
  Step(0.1f);
  EXPECT_NEAR(box.Rotation().z, 0, 1e-3);
  Step(0.1f);
  EXPECT_EQ(box.Rotation().z, -10);
}

TEST_F(TweenTest, HopsRiseAndEndWhereTheyShould) {
  Tween::Jump(box, {4, 1}, 2, 0.4f, 2).SetEase(Ease::Linear);
  std::vector<float> heights;
  for (int i = 0; i < 4; ++i) {
    Step(0.1f);
    heights.push_back(box.Position().y);
  }
  EXPECT_NEAR(heights[0], 2 + 0.4375f, 1e-4);  // on top of the first hop, part of the way up to the end
  // Between the two hops the rise is 0, which leaves the way up to the end alone: OutQuad of 0.5
  // is 0.75.
  EXPECT_NEAR(heights[1], 0.75f, 1e-4);
  EXPECT_NEAR(X(), 4, 1e-5);
  EXPECT_NEAR(heights[3], 1, 1e-5);
}

TEST_F(TweenTest, EndingsDifferInWhatTheyCall) {
  struct Case {
    const char* name;
    void (*end)(Tween&);
    float x;
    std::vector<std::string> calls;
  };
  const Case cases[] = {
      {"kill", [](Tween& t) { t.Kill(); }, 5, {"start", "ended"}},
      {"complete", [](Tween& t) { t.Complete(); }, 10, {"start", "part", "done", "ended"}},
      {"skip", [](Tween& t) { t.SkipToEnd(); }, 10, {"start", "ended"}},
  };
  for (const Case& each : cases) {
    log.clear();
    box.SetPosition({});
    Tween tween = Sequence()
                      .Append(Tween::Move(box, {10, 0}, 1).SetEase(Ease::Linear))
                      .Call(Note("part"))
                      .OnStart(Note("start"))
                      .OnDone(Note("done"))
                      .OnEnded(Note("ended"));
    // Two steps cover half of the linear second, so a kill leaves X at 5.
    for (int i = 0; i < 2; ++i) Step(0.25f);
    each.end(tween);
    EXPECT_FALSE(tween.IsActive());
    // Ending it a second time must change nothing and log nothing.
    each.end(tween);
    Step(0.25f);
    EXPECT_NEAR(X(), each.x, 1e-5) << each.name;
    EXPECT_EQ(log, each.calls) << each.name;
  }
  Tween unborn = Tween::Move(box, {1, 0}, 1).OnStart(Note("start")).OnEnded(Note("ended"));
  log.clear();
  unborn.Kill();
  EXPECT_TRUE(log.empty()) << "start and end come in pairs";
}

// The first move ends at 0.3, "joined" is due at 0.1, "nested" at 0.4 and "called" at 0.5. Steps
// of 0.1 show them by time. A step of 0.3 covers both "joined" and "moved", whose parts start
// together at 0, so they come in the order in which they were added.
TEST_F(TweenTest, SequencesKeepTheirOrderWhateverTheFrameTime) {
  for (float frame : {0.1f, 0.3f}) {
    log.clear();
    box.SetPosition({});
    Sequence()
        .Append(Tween::Move(box, {1, 0}, 0.3f).OnDone(Note("moved")))
        .Join(Tween::After(0.1f, Note("joined")))
        .Wait(0.2f)
        .Call(Note("called"))
        .Append(Tween::Move(box, {1, 0}, 0.2f).SetRelative())  // from where the first one ended
        .Insert(0.4f, Sequence().Call(Note("nested")))
        .OnDone(Note("done"));
    for (float time = 0; time < 0.95f; time += frame) Step(frame);
    EXPECT_THAT(log, ElementsAre(frame > 0.2f ? "moved" : "joined", frame > 0.2f ? "joined" : "moved",
                                 "nested", "called", "done"));
    EXPECT_NEAR(X(), 2, 1e-5);
  }
}

TEST_F(TweenTest, LoopsStartAgainOrComeBack) {
  // One pass lasts 0.3. The third and sixth steps land on its end, where X is already back at 0;
  // the call at 0.1 is made once in each of the two passes.
  Tween again = Sequence()
                    .Wait(0.1f)
                    .Call(Note("call"))
                    .Append(Tween::Move(box, {2, 0}, 0.2f).SetEase(Ease::Linear))
                    .SetLoops(kEndless);
  std::vector<int> places;
  for (int i = 0; i < 6; ++i) {
    Step(0.1f);
    places.push_back(int(std::lround(X())));
  }
  EXPECT_THAT(places, ElementsAre(0, 1, 0, 0, 1, 0));  // at the end of a pass the next one has begun
  EXPECT_THAT(log, ElementsAre("call", "call"));
  again.Complete();
  EXPECT_NEAR(X(), 2, 1e-5);

  box.SetScale(1);
  // Three passes of 0.2 run forward, back and forward again, so the sixth step ends it at the far
  // side, with a scale of 3.
  Tween pulse = Sequence().Wait(0.1f).Append(Tween::Scale(box, 3, 0.1f)).SetLoops(3, LoopKind::BackAndForth);
  std::vector<int> sizes;
  for (int i = 0; i < 6; ++i) {
    Step(0.1f);
    sizes.push_back(int(std::lround(box.Scale().x)));
  }
  EXPECT_THAT(sizes, ElementsAre(1, 3, 1, 1, 1, 3));
  EXPECT_FALSE(pulse.IsActive());
}

TEST_F(TweenTest, ADelayCountsAsNoProgressInEachLoop) {
  std::vector<int> tenths;
  Tween late = Tween::Move(box, {1, 0}, 0.2f).SetDelay(0.2f);
  // The share is that of time, not the eased one: halfway reads 5, where OutQuad would give 0.75.
  late.OnUpdate([&](float share) { tenths.push_back(int(std::lround(share * 10))); });
  Sequence().Append(late).SetLoops(2);
  for (int i = 0; i < 8; ++i) Step(0.1f);
  EXPECT_THAT(tenths, ElementsAre(0, 5, 10, 0, 0, 5, 10));
}

TEST_F(TweenTest, KillByTargetAndTagReachesPartsOfSequences) {
  Object& other = CreateObject("Other");
  Sequence().Append(Tween::Move(box, {9, 0}, 1)).Join(Tween::Move(other, {9, 0}, 1)).OnDone(Note("both"));
  Sequence().Append(Tween::Turn(box, 90, 1)).Call(Note("only the box"));
  Tween::After(0.5f, Note("bound")).SetTarget(box);
  Tween::After(0.5f, Note("tagged")).SetTag("toast");
  // The first sequence loses only its part for the box and still gets done. The second has nothing
  // else that it changes, so it ends as a whole and its call is dropped.
  Tween::KillAll(box);
  Tween::KillTagged("toast");
  for (int i = 0; i < 11; ++i) Step(0.1f);
  EXPECT_EQ(X(), 0);
  EXPECT_EQ(other.Position().x, 9);
  EXPECT_THAT(log, ElementsAre("both"));
}

TEST_F(TweenTest, ADestroyedTargetEndsItSilentlyAndOneSwitchedOffDoesNot) {
  Object& off = CreateObject("Off");
  off.SetActive(false);
  Tween::Move(off, {1, 0}, 0.1f);
  Tween gone =
      Tween::Move(box, {1, 0}, 0.2f).OnDone(Note("done")).OnEnded(Note("ended")).OnUpdate([this](float) {
        // The box goes while its own tween is being updated. That tween and the sequence after it
        // must both end without calls, yet whoever awaits `gone` is let go.
        box.Destroy();
      });
  Sequence().Append(Tween::Scale(box, 2, 0.1f)).Call(Note("call"));
  Task<> waiting = gone.Done();
  for (int i = 0; i < 4; ++i) Step(0.1f);
  EXPECT_EQ(off.Position().x, 1);
  EXPECT_TRUE(log.empty());
  EXPECT_TRUE(waiting.IsDone());
  EXPECT_EQ(The<Tweens>().Count(), 0u);
}

// The tween and the name are taken by value, so the coroutine keeps its own copies after the
// caller's temporaries are gone. `log` is only pointed to and must outlive it.
Task<> Wait(Tween tween, std::vector<std::string>* log, std::string name) {
  co_await tween.Done();
  log->push_back(name);
}

TEST_F(TweenTest, CanBeAwaitedPausedAndChangedFromItsOwnCalls) {
  Tween tween =
      Tween::Value(0.0f, 1.0f, 0.2f, [this](float value) { log.push_back(std::to_string(int(value * 10))); })
          .SetEase(Ease::Linear)
          .OnUpdate([](float elapsed) {
            // The kill comes from within an update, at half the time; the bounds leave room for
            // rounding.
            if (elapsed > 0.4f && elapsed < 0.6f) Tween::KillTagged("other");
          });
  Tween::After(1, [] {}).SetTag("other").OnEnded(Note("other killed"));
  Wait(tween, &log, "awaited").Forget();
  tween.Pause();
  // A paused tween does not even write its start, so the log begins with "5".
  Step(0.1f);
  tween.Play();
  Step(0.1f);
  Step(0.1f);
  EXPECT_THAT(log, ElementsAre("5", "other killed", "10", "awaited"));
  Wait(tween, &log, "at once").Forget();
  EXPECT_EQ(log.back(), "at once");
}

TEST_F(TweenTest, AFailingSetterEndsOnlyItsOwnTween) {
  The<Log>().SilenceConsole();
  int errors = 0;
  Subscription listening = The<Log>().OnLine().Subscribe([&](const LogLine&) { ++errors; });
  Tween::Value(0.0f, 1.0f, 1, [](float) { throw std::runtime_error("no such bar"); });
  Tween::Move(box, {1, 0}, 0.2f);
  for (int i = 0; i < 3; ++i) Step(0.1f);
  // One error in three steps shows that the failing tween was not run again.
  EXPECT_EQ(errors, 1);
  EXPECT_EQ(X(), 1);
}

}  // namespace
}  // namespace engine
