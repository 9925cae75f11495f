#pragma once
#include "app/game.h"
#include "app/testing/spending_watch.h"
#include "engine/data/files.h"
#include "engine/testing/driver.h"
#include "game/testing/players.h"

namespace Tovaru::Game {
class BattleInfo;
}

namespace app {

using Tovaru::Game::TestPlayer;

constexpr double kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

// For `beforeStart` of a game that nobody looks at: most of the time would go into them.
void SkipPictures();

// The run that goes on with a copy of a data folder, as a kill at this time has left it, begins then.
void GoOnAt(int64_t unixMilliseconds, const std::string& copy);

// The whole game, started without a window and played from code:
//
//   PlayedGame game({.player = TestPlayer::Late, .language = "ru"});
//   game.WaitForHome();
//   game.driver->Tap("HeroesTab");
//   game.Restart(3 * kDay);
//
// Every run is the same: chance is seeded, and time begins at kTestStartTime and follows the frames. An error
// in the log fails the test, unless it is allowed.
class PlayedGame {
 public:
  struct Options {
    std::string data;        // of an earlier run, whose time goes on
    double secondsAway = 0;  // since that run
    std::string content;     // instead of the game's own
    TestPlayer player = TestPlayer::Fresh;
    std::string language = "en";  // of the device
    int width = 720, height = 1280;
    uint64_t seed = 1;
    std::string server;                 // instead of local servers of its own
    std::function<void()> beforeStart;  // of every run: may declare features of the test's own
  };
  PlayedGame() : PlayedGame(Options()) {}
  explicit PlayedGame(Options wanted);
  ~PlayedGame();

  void WaitForHome();  // its buttons can be tapped
  void Leave();        // as a player does, from the home page

  // A battle with its real views, as fast as the machine can. Between these calls the frames stand still:
  //
  //   game.StartBattle(0);
  //   const BattleInfo& record = game.PlayBattle([&] { upgrades.Upgrade("damage"); });
  //   game.CloseBattle();
  void StartBattle(int32_t location);  // of the story
  void WaitForBattle();                // after any start through the BattleManager: until its waves begin
  // Until it has its result. The record lives until the battle is closed.
  Tovaru::Game::BattleInfo& PlayBattle(const std::function<void()>& eachSecond = {}, float limit = kHour);
  void CloseBattle();  // by way of its end screen; one without a result is given up

  void BeAway(double seconds);           // the game is paused meanwhile, as in the background
  void Restart(double secondsAway = 0);  // it is closed and started anew; the loading screen is next
  void CheckWealth() const;              // throws when the player has less than nothing of a currency
  void AllowError(std::string part) { log.AllowError(std::move(part)); }  // every one with this in its text

  engine::TemporaryFolder folder;
  engine::LogWatch log;  // of all runs
  std::optional<engine::Context> context;
  std::optional<engine::Program> program;
  std::optional<engine::Driver> driver;

 private:
  void Begin(double secondsAway);
  void NoteClocks() const;
  void End();
  Options options;
  int32_t runs = 0;
  engine::Subscription launch;
  std::optional<SpendingWatch> spending;
};

}  // namespace app
