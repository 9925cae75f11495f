/*
 * Lets agents walk in simulated frames and checks where they end up, how far they swerve and how
 * deeply they overlap. The Walk fixture holds an open ground of 41 by 41 nodes and its agents; Add
 * puts one on it, and Run steps the pathfinder and measures the overlap of the pairs after each
 * frame. Tests that call Step directly skip that measuring.
 */
#include "engine/paths/pathfinder.h"

#include <gtest/gtest.h>

namespace engine::paths {
namespace {

constexpr float kFrame = 1 / 60.0f;

struct Walk : testing::Test {
  Walk() {
    pathfinder.SetGround(Grid(41, 41, 1, {}, [](Vec2) { return true; }));
  }

  Agent& Add(Vec2 position, float speed = 2) {
    agents.push_back(std::make_unique<Agent>(pathfinder, position));
    agents.back()->speed = speed;
    return *agents.back();
  }
  void Run(float seconds) {
    // Rounded, so that Run(kFrame) gives exactly one frame despite the float division.
    for (int32_t frames = int32_t(std::round(seconds / kFrame)); frames > 0; --frames) {
      pathfinder.Step(kFrame, kFrame);
      for (auto& a : agents) {
        for (auto& b : agents) {
          // Comparing the pointers takes each pair once and no agent with itself. At a distance of
          // 0.7 the overlap is 0.1.
          if (a < b) deepest = std::max(deepest, 0.8f - Distance(a->Position(), b->Position()));
        }
      }
    }
  }

  Pathfinder pathfinder;
  // Declared after the pathfinder, so the agents are destroyed first.
  std::vector<std::unique_ptr<Agent>> agents;
  float deepest = 0;  // by how much two ever overlapped
};

TEST_F(Walk, ArrivesInTimeAndStaysThere) {
  Agent& agent = Add({0, 0});
  EXPECT_TRUE(agent.HasReached());
  agent.GoTo({8, 6});
  EXPECT_FALSE(agent.HasReached());
  // The way is 10 long and takes 5 seconds at speed 2, so 4.9 is just too early and 5.1 enough.
  Run(4.9f);
  EXPECT_FALSE(agent.HasReached());
  EXPECT_NEAR(agent.Velocity().Length(), 2, 0.01f);
  EXPECT_NEAR(Cross(agent.Heading(), {0.8f, 0.6f}), 0, 0.01f);
  Run(0.2f);
  EXPECT_TRUE(agent.HasReached());
  EXPECT_NEAR(Distance(agent.Position(), {8, 6}), 0, 0.001f);
}

TEST_F(Walk, GoesByItsOwnClock) {
  Agent& scaled = Add({0, 0});
  Agent& real = Add({0, 5});
  real.isUnscaled = true;
  scaled.GoTo({10, 0});
  real.GoTo({10, 5});
  // Only the agent on the unscaled clock gets time here: 2 * 0.5 = 1. The next step gives the
  // other 2 * 1 and this one another 1, so both end at 2.
  pathfinder.Step(0, 0.5f);
  EXPECT_EQ(scaled.Position().x, 0);
  EXPECT_NEAR(real.Position().x, 1, 0.001f);
  pathfinder.Step(1, 0.5f);
  EXPECT_NEAR(scaled.Position().x, 2, 0.001f);
  EXPECT_NEAR(real.Position().x, 2, 0.001f);
}

TEST_F(Walk, StopsGoesOnAndIsMovedFromOutside) {
  Agent& agent = Add({0, 0});
  agent.GoTo({10, 0});
  Run(1);
  agent.canMove = false;
  Run(1);
  EXPECT_NEAR(agent.Position().x, 2, 0.01f);
  agent.canMove = true;
  // Place is expected to keep the destination: from (2, 3) about 8.5 remain, 4.3 seconds at speed
  // 2. After Teleport the agent has to stay where it was put.
  agent.Place({2, 3});
  Run(5);
  EXPECT_TRUE(agent.HasReached());
  EXPECT_NEAR(Distance(agent.Position(), {10, 0}), 0, 0.001f);
  agent.Teleport({-5, 0});
  Run(1);
  EXPECT_EQ(agent.Position(), (Vec2{-5, 0}));
  EXPECT_TRUE(agent.HasReached());
}

TEST_F(Walk, FindsANewWayOnNewGround) {
  Agent& agent = Add({-5, 0});
  agent.GoTo({5, 0});
  Run(1);
  pathfinder.SetGround(Grid(41, 41, 1, {}, [](Vec2 p) { return p.x != 0 || std::abs(p.y) > 3; }));
  for (int32_t i = 0; i < 700; ++i) {
    Run(kFrame);
    ASSERT_TRUE(pathfinder.Ground().CanWalk(pathfinder.Ground().Nearest(agent.Position())->node));
    ASSERT_NEAR(Distance(pathfinder.Ground().Nearest(agent.Position())->point, agent.Position()), 0, 0.001f);
  }
  EXPECT_TRUE(agent.HasReached());
}

TEST_F(Walk, TwoWhoMeetGiveWayByPriority) {
  Agent& boss = Add({-5, 0});
  Agent& grunt = Add({5, 0});
  boss.priority = 1;
  grunt.priority = 0.1f;
  boss.GoTo({5, 0});
  grunt.GoTo({-5, 0});
  float bossAside = 0, gruntAside = 0;
  for (int32_t i = 0; i < 400; ++i) {
    Run(kFrame);
    // Both start and end at y = 0, so the absolute y is how far each swerves.
    bossAside = std::max(bossAside, std::abs(boss.Position().y));
    gruntAside = std::max(gruntAside, std::abs(grunt.Position().y));
  }
  EXPECT_TRUE(boss.HasReached() && grunt.HasReached());
  EXPECT_LT(deepest, 0.05f);
  EXPECT_LT(bossAside * 3, gruntAside);
}

TEST_F(Walk, NobodyMovesALockedOneAndTheDeadAreNoObstacle) {
  Agent& rock = Add({0, 0});
  rock.isLocked = true;
  Agent& dead = Add({0, 3});
  dead.isLocked = true;
  // `across` is expected to walk right through this one, so layer 4 must not be among those an
  // agent avoids by default.
  dead.layer = 4;
  Agent& around = Add({-4, 0});
  Agent& across = Add({-4, 3});
  around.GoTo({4, 0});
  across.GoTo({4, 3});
  float aside = 0;
  for (int32_t i = 0; i < 360; ++i) {
    pathfinder.Step(kFrame, kFrame);
    aside = std::max(aside, std::abs(across.Position().y - 3));
    ASSERT_GT(Distance(around.Position(), rock.Position()), 0.75f);
  }
  EXPECT_TRUE(around.HasReached() && across.HasReached());
  EXPECT_EQ(rock.Position(), Vec2{});
  EXPECT_LT(aside, 0.01f);
}

// All come from one side and stop 2.5 from the middle. The ring there has room for 19.
TEST_F(Walk, LateComersFindAPlaceRoundTheTarget) {
  for (int32_t i = 0; i < 15; ++i) Add({-12 - float(i / 5), float(i % 5) - 2});
  for (int32_t frame = 0; frame < 20 * 60; ++frame) {
    for (auto& agent : agents) {
      const Vec2 out = agent->Position().Normalized();
      // The goal at 2.4 lies just inside this limit, so an agent crosses it before it arrives.
      // Asked anew every 10 frames, the goal follows whoever is pushed sideways.
      if (agent->Position().Length() <= 2.5f)
        agent->isLocked = true;
      else if (frame % 10 == 0)
        agent->GoTo(out * 2.4f);
    }
    Run(kFrame);
  }
  for (auto& agent : agents) EXPECT_TRUE(agent->isLocked);
  EXPECT_LT(deepest, 0.2f);
}

// They stand in a horseshoe around the target, open on its far side.
TEST_F(Walk, WhoCannotPushThroughIsLedRoundThoseWhoStand) {
  // 21 agents about 0.84 apart leave an opening around angle 0, while the late one comes from the
  // opposite side.
  for (int32_t degrees = 60; degrees <= 300; degrees += 12) {
    const float angle = float(degrees) * kDegrees;
    Add(Vec2{std::cos(angle), std::sin(angle)} * 4).isLocked = true;
  }
  Agent& late = Add({-9, 0});
  late.GoTo({0, 0});
  Run(30);
  EXPECT_TRUE(late.HasReached());
}

TEST_F(Walk, WhereThereIsNoWayItRestsNowAndThen) {
  for (int32_t degrees = 0; degrees < 360; degrees += 12) {
    const float angle = float(degrees) * kDegrees;
    Add(Vec2{std::cos(angle), std::sin(angle)} * 3).isLocked = true;
  }
  Agent& late = Add({0, 0});
  late.GoTo({8, 0});
  float rested = 0;
  for (int32_t i = 0; i < 600; ++i) {
    Run(2 * kFrame);
    rested += late.IsResting() ? 2 * kFrame : 0;
  }
  EXPECT_GT(rested, 2);
  // These three stand at 0, 12 and 348 degrees, so the ring opens towards (8, 0).
  agents[0]->Teleport({-15, 0});
  agents[1]->Teleport({-15, 1});
  agents[29]->Teleport({-15, -1});
  Run(12);
  EXPECT_TRUE(late.HasReached());
}

TEST_F(Walk, TheSameCrowdWalksTheSameWayAgain) {
  auto run = [] {
    Pathfinder pathfinder;
    pathfinder.SetGround(Grid(31, 31, 1, {}, [](Vec2 p) { return p.Length() > 3; }));
    std::vector<std::unique_ptr<Agent>> agents;
    for (int32_t i = 0; i < 100; ++i) {
      const Vec2 from{float(i % 10) * 1.3f - 14, float(i / 10) * 2.5f - 12};
      agents.push_back(std::make_unique<Agent>(pathfinder, from));
      agents.back()->speed = 3;
      agents.back()->GoTo(-from);
    }
    std::vector<float> seen;
    for (int32_t i = 0; i < 300; ++i) pathfinder.Step(kFrame, kFrame);
    for (auto& agent : agents) seen.insert(seen.end(), {agent->Position().x, agent->Position().y});
    return seen;
  };
  // Floats are compared exactly, without a tolerance: the same steps have to give the same
  // positions.
  EXPECT_EQ(run(), run());
}

TEST_F(Walk, AgentsMayOutliveTheirPathfinder) {
  auto ending = std::make_unique<Pathfinder>();
  Agent agent(*ending, {1, 2});
  // The destructor clears the agent's pointer to it, so GoTo below has no pathfinder to work with
  // and nothing moves.
  ending.reset();
  agent.GoTo({3, 4});
  EXPECT_EQ(agent.Position(), (Vec2{1, 2}));
}

}  // namespace
}  // namespace engine::paths
