/*
 * Drives a particle emitter through the engine's loop and checks how many particles live, when the
 * end is told and where they lie. Use hands the emitter an effect written as JSON, which begins
 * without a call of Play, and Step lets frames of a chosen length pass. It is the frames that
 * bring particles and let them age, so most counts are read after a Step.
 */
#include "engine/render/particles.h"

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

struct ParticlesTest : testing::Test {
  Context context;
  std::vector<std::string> errors;
  Subscription listening = The<Log>().OnLine().Subscribe([this](const LogLine& line) {
    if (line.level != LogLevel::Info) errors.push_back(line.text);
  });
  Object& object = CreateObject("Effect");
  ParticleEmitter& emitter = object.Add<ParticleEmitter>();

  ParticlesTest() { DeclareEffects(); }
  void Use(const std::string& json) {
    emitter.SetEffect(std::make_shared<ParticleEffect>(Read<ParticleEffect>(Json::Parse(json))));
  }
  static void Step(int frames = 1, float seconds = 0.1f) {
    for (int i = 0; i < frames; ++i) The<Loop>().Step(seconds);
  }
};

TEST_F(ParticlesTest, EveryEffectOfTheContentIsSoundAndEnds) {
  for (const std::string& path : The<Content>().List("assets/effects", ".json")) {
    // Cuts off the 15 characters of "assets/effects/" and the 5 of ".json", so
    // "assets/effects/rain.json" becomes "rain".
    const std::string name = path.substr(15, path.size() - 20);
    emitter.SetEffect(The<Assets<ParticleEffect>>().LoadNow(name));
    size_t most = 0;
    for (int i = 0; i < 10; ++i) {
      object.SetPosition({float(i) * 20, 0});  // trails need a way
      Step(1, 0.05f);
      most = std::max(most, emitter.Count());
    }
    EXPECT_GT(most, 0u) << name;
    emitter.Stop();
    for (int i = 0; i < 60 && emitter.IsAlive(); ++i) Step();
    EXPECT_FALSE(emitter.IsAlive()) << name;
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(ParticlesTest, BurstsComeAtTheirTimesAndTheEndIsToldOnce) {
  int ends = 0;
  Subscription ending = emitter.OnEnded().Subscribe([&] { ++ends; });
  Use(R"({ "duration": 0.5, "lifetime": 0.35, "bursts": [{ "count": 10 }, { "time": 0.2, "count": 4 }],
           "children": [{ "delay": 0.1, "duration": 0.1, "lifetime": 0.15, "bursts": [{ "count": 1 }] }] })");
  std::vector<size_t> counts;
  for (int i = 0; i < 8; ++i) {
    Step();
    counts.push_back(emitter.Count());
  }
  // The first frame stands at time 0 and brings ten. The child's one comes at 0.1 and is gone at
  // 0.3, the four come at 0.2 and are gone at 0.6, and the ten have outlived their 0.35 at 0.4.
  EXPECT_EQ(counts, (std::vector<size_t>{10, 11, 15, 14, 4, 4, 0, 0}));
  EXPECT_EQ(ends, 1);

  emitter.SetBurstFactor(0.5f);
  emitter.Play();
  Step();
  EXPECT_EQ(emitter.Count(), 5u);
  emitter.Stop();
  Step(2);
  EXPECT_EQ(emitter.Count(), 5u) << "those alive live on, no more are born";
  EXPECT_TRUE(emitter.IsAlive());
  emitter.Clear();
  Step();
  EXPECT_EQ(ends, 2);
}

TEST_F(ParticlesTest, LoopsKeepTheirPaceWhateverTheFrameTime) {
  for (float frame : {0.02f, 0.3f}) {
    Use(R"({ "duration": 0.5, "loops": true, "perSecond": 10, "lifetime": 100, "bursts": [{ "time": 0.25, "count": 3 }] })");
    emitter.Clear();
    Step(1, frame);  // the frame it begins in
    // Three seconds either way: 150 frames of 0.02 or 10 of 0.3. Ten a second make 30, and six
    // loops of 0.5 bring 3 each, so 48 are born and none is old enough to go.
    Step(int(std::lround(3 / frame)), frame);
    EXPECT_NEAR(double(emitter.Count()), 30 + 6 * 3, 1) << frame;
  }
}

TEST_F(ParticlesTest, WhatStaysLiesAlongTheWayOfItsEmitter) {
  Use(R"({ "stays": true, "loops": true, "perDistance": 2, "lifetime": 100 })");
  Step();
  object.SetPosition({10, 0});
  Step();
  EXPECT_EQ(emitter.Count(), 20u);
  object.SetPosition({10, 5});
  emitter.SetPerDistance(0);
  Step();
  const Rect bounds = emitter.Bounds();
  // Twenty over 10 units lie 0.5 apart, the first half a unit from the start. The last move went
  // up by 5 without births, so a height of 0 shows that they did not follow.
  EXPECT_NEAR(bounds.x, 0.5f, 1e-3);
  EXPECT_NEAR(bounds.High().x, 10, 1e-3);
  EXPECT_NEAR(bounds.High().y, 0, 1e-3);
}

TEST_F(ParticlesTest, GameTimeRealTimeAndSwitchingOff) {
  const char* effect = R"({ "realTime": %s, "duration": 0.1, "lifetime": 0.15, "bursts": [{ "count": 1 }] })";
  The<Clock>().SetTimeScale(0);
  for (bool real : {false, true}) {
    char text[200];
    std::snprintf(text, sizeof text, effect, real ? "true" : "false");
    Use(text);
    Step(4);
    // With game time halted the first effect cannot age, while the second is over after a few real
    // frames.
    EXPECT_EQ(emitter.IsAlive(), !real);
  }
  Use(R"({ "loops": true, "bursts": [{ "count": 1 }] })");
  Step();
  object.SetActive(false);
  EXPECT_FALSE(emitter.IsAlive());
  object.SetActive(true);
  Step();
  EXPECT_EQ(emitter.Count(), 1u) << "plays anew whenever it is switched on";
}

}  // namespace
}  // namespace engine
