/*
 * Checks the harness that plays the whole game: its clock, its options, its restarts, its folder
 * and its watch over logged errors. A test builds a PlayedGame, waits for the home page where it
 * needs the game running, and reads the game's services through The<>. State passes from one start
 * to the next through the same PlayedGame object, which Restart starts anew.
 */
#include "app/testing/played_game.h"

#include <gtest/gtest-spi.h>

#include "engine/core/clock.h"
#include "framework/time/time_module.h"
#include "game/core/time_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace app {
namespace {

using namespace Tovaru;

TEST(PlayedGameTest, TheGameAndItsServersAgreeOnTheTimeThatPasses) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  auto passed = [] { return double(The<Chronometer::TimeModule>().ActualTime() - Game::kTestStartTime); };
  const double start = passed();
  game.driver->Skip(kMinute);
  EXPECT_NEAR(passed() - start, kMinute, 1);
  game.BeAway(2 * kDay);  // so long that the game asks the server
  EXPECT_TRUE(The<Chronometer::TimeModule>().IsValid());
  EXPECT_NEAR(passed() - start, kMinute + 2 * kDay, 2);
  game.Restart(3 * kDay);
  game.WaitForHome();
  // Both absences add up, 2 days from BeAway and 3 from Restart, because everything is measured
  // from the one start value.
  EXPECT_NEAR(passed() - start, kMinute + 5 * kDay, 10);
  EXPECT_NEAR(double(The<Game::TimeManager>().OfflineTime()), 3 * kDay, 10);
}

TEST(PlayedGameTest, BeginsAsANamedPlayerAndKeepsWhatHeEarns) {
  PlayedGame game({.player = TestPlayer::Late, .language = "ru", .width = 1600, .height = 900});
  game.WaitForHome();
  EXPECT_EQ(The<engine::Translations>().Current().code, "ru");
  // Looks the manager up on each call, so the reading after Restart doesn't go through a reference
  // taken before it.
  auto crystals = [] { return The<Game::MetaCurrencyManager>().GetCurrency(Game::CurrencyType::Hard); };
  const double before = crystals();
  EXPECT_GT(before, 10'000);
  The<Game::MetaCurrencyManager>().AddCurrency(Game::CurrencyType::Hard, 7);
  game.Restart();
  game.WaitForHome();
  EXPECT_EQ(crystals(), before + 7);
}

TEST(PlayedGameTest, ASecondGameCannotHaveTheSameFolder) {
  PlayedGame first;
  EXPECT_THROW(PlayedGame({.data = first.folder.Path()}), std::runtime_error);
  first.WaitForHome();
}

TEST(PlayedGameTest, FailsOnAnErrorThatWasNotAllowed) {
  // The game lives and ends inside the lambda, so its reports fall within the macro, which accepts
  // exactly one failure: the allowed error must not add a second.
  auto play = [] {
    PlayedGame game;
    game.AllowError("meant");
    engine::LogError("This one is meant");
    engine::LogError("A surprise");
  };
  EXPECT_NONFATAL_FAILURE(play(), "A surprise");
}

}  // namespace
}  // namespace app
