/*
 * Runs the whole program without a window, inside the test process and on a temporary data folder.
 * Game prepares and starts one run, and Live plays it from the hub through a pause to the
 * confirmed exit. What Live returns lets a test compare runs that share a folder, which is how
 * saving and a second start in the same process are checked.
 */
#include "app/application.h"

#include <gtest/gtest.h>

#include "app/game.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "engine/testing/driver.h"
#include "framework/features/sessions_feature.h"
#include "framework/features/start_services.h"
#include "framework/features/tqgc.h"

using namespace engine;

namespace app {
namespace {

// One run of the program.
struct Game {
  explicit Game(const std::string& data) {
    options.program.headless = true;
    options.data = data;
    The<Log>().ShowOnConsole(LogLevel::Warning);
    Prepare(options);
    program.emplace(options.program);
    driver.emplace(*program);
    Start();
  }
  void Leave() {
    driver->Key("Escape");
    driver->WaitForText("LEAVING ALREADY?");
    driver->Tap("Panel/Answers/Accept");
    driver->WaitUntil([&] { return program->IsOver(); }, "the end");
    EXPECT_EQ(driver->Errors(), std::vector<std::string>());
  }

  // Has to stay the first member: the constructor's body already uses its services, and members
  // are destroyed in reverse order, so the driver goes before the program it drives and both go
  // before the context.
  Context context;
  Options options;
  std::optional<Program> program;
  std::optional<Driver> driver;
};

struct Life {
  std::string session;
  bool isFirst = false;
};

// It starts, is left and comes back, and ends.
Life Live(const std::string& data) {
  Game game(data);
  game.driver->WaitFor("Hub/Page/Battle");
  game.driver->Wait(1);
  game.driver->Tap("Hub/Page/Battle");
  The<Loop>().Pause();
  // One step is made while the loop is paused, so that the pause covers a frame and not just two
  // calls in a row.
  game.program->Step();
  The<Loop>().Resume();
  game.driver->Tap("Hub/Page/Battle");

  using namespace Tovaru::GameCore;
  // Read before Leave, which ends the program that these features belong to.
  const Life life{TQGC::GetFeature<Features::Sessions::SessionsFeature>()->SessionId(),
                  TQGC::GetFeature<ISaving>()->IsFirstLaunch()};
  game.Leave();
  return life;
}

TEST(ApplicationTest, StartsPausesResumesQuitsAndStartsAgainInOneProcess) {
  TemporaryFolder data;
  // The two are initialised from left to right, so the second run finds the folder as the first
  // one left it.
  const Life first = Live(data.Path()), second = Live(data.Path());
  EXPECT_NE(first.session, second.session);
  EXPECT_TRUE(first.isFirst);
  EXPECT_FALSE(second.isFirst);  // it has read what the first one saved
}

TEST(ApplicationTest, QuestionsOfTheStartCanBeAnswered) {
  TemporaryFolder data;
  Live(data.Path());
  for (const char* file : {"main.state", "main.state.lastvalidated"}) DeleteFile(data.Path(file));
  Game game(data.Path());  // the cloud still has the save
  game.driver->WaitFor("Panel/Answers/Restore");
  game.driver->Wait(1);
  game.driver->Tap("Panel/Answers/Restore");
  game.driver->WaitFor("Hub/Page/Battle");
  EXPECT_FALSE(Tovaru::GameCore::TQGC::GetFeature<Tovaru::GameCore::ISaving>()->IsFirstLaunch());
  game.driver->Wait(1);
  game.Leave();
}

}  // namespace
}  // namespace app
