/*
 * Drives timers against the test clock, checking when they fire and what they report, and checks
 * how FormatValue writes numbers of several kinds.
 */
#include "game/core/game_timer.h"

#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"
#include "game/api/format_type.h"

namespace Tovaru::Game {
namespace {

struct GameTimerTest : GameCore::FeatureTest {
  GameTimerTest() { engine::The<Chronometer::TimeModule>().Start({}); }
};

TEST_F(GameTimerTest, FiresOnceWhenItsTimeHasCome) {
  int fired = 0;
  GameTimer timer(4, [&] { ++fired; });
  EXPECT_FALSE(timer.Tick());
  // The clock counts whole seconds, so 1.05 reads as 1, and 3 of the 4 seconds are left.
  Wait(1.05);
  EXPECT_EQ(timer.TimerValue(), 3);
  EXPECT_EQ(timer.CountdownValue(), 1);
  EXPECT_EQ(timer.NormalizedProgress(), 0.75f);
  // The end moves from 4 to 3 seconds after the start, which the next wait reaches.
  timer.AddTime(-1);
  Wait(2);
  EXPECT_TRUE(timer.Tick());
  EXPECT_FALSE(timer.Tick());
  // Moves only the end; the timer stays stopped until Resume, and then the callback runs a second
  // time.
  timer.Complete();
  EXPECT_FALSE(timer.Tick());  // it is stopped
  timer.Resume();
  EXPECT_TRUE(timer.Tick());
  EXPECT_EQ(fired, 2);
}

TEST_F(GameTimerTest, WithoutADelayNothingIsLeft) {
  GameTimer atTheVeryStart(0, nullptr);
  // Its end was raised from 0 to 0.1, so it is not due while the clock reads 0.
  EXPECT_FALSE(atTheVeryStart.Tick());
  Wait(2);
  // Start and end coincide here, and the progress is 0 without a division.
  EXPECT_EQ(GameTimer(0, nullptr).NormalizedProgress(), 0);
  EXPECT_TRUE(GameTimer(0, nullptr).Tick());
  EXPECT_TRUE(atTheVeryStart.Tick());
}

TEST(FormatTypeTest, NumbersReadAsTheirKindWants) {
  engine::Context context;
  struct Case {
    FormatType type;
    double value;
    const char* text;
  };
  for (const Case& each : {Case{FormatType::None, 2, "2"},
                           {FormatType::None, 1234.567, "1234.57"},
                           {FormatType::Currency, 1500, "$ 1.5k"},
                           {FormatType::Float, 2.5, "2.5"},
                           {FormatType::Percent, 0.125, "12.5%"},
                           {FormatType::Multiplier, 1.5, "×1.5"}}) {
    EXPECT_EQ(FormatValue(each.type, each.value), each.text);
  }
  EXPECT_THROW(FormatValue(FormatType(9), 1), std::invalid_argument);
}

}  // namespace
}  // namespace Tovaru::Game
