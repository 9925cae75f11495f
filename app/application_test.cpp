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

struct Life {
  std::string session;
  bool isFirst = false;
};

// One run of the program: it starts, is left and comes back, and ends.
Life Live(const std::string& data) {
  Options options;
  options.program.headless = true;
  options.data = data;
  Context context;
  The<Log>().ShowOnConsole(LogLevel::Warning);
  Prepare(options);
  Program program(options.program);
  Driver driver(program);
  Start(options);
  driver.WaitFor("Hub/Page/Battle");
  driver.Wait(1);
  driver.Tap("Hub/Page/Battle");
  The<Loop>().Pause();
  program.Step();
  The<Loop>().Resume();
  driver.Tap("Hub/Page/Battle");

  using namespace Tovaru::GameCore;
  const Life life{TQGC::GetFeature<Features::Sessions::SessionsFeature>()->SessionId(),
                  TQGC::GetFeature<ISaving>()->IsFirstLaunch()};
  driver.Key("Escape");
  driver.WaitForText("Leaving already?");
  driver.Tap("Alert/Panel/Answers/Accept");
  driver.WaitUntil([&] { return program.IsOver(); }, "the end");
  EXPECT_EQ(driver.Errors(), std::vector<std::string>());
  return life;
}

TEST(ApplicationTest, StartsPausesResumesQuitsAndStartsAgainInOneProcess) {
  TemporaryFolder data;
  const Life first = Live(data.Path()), second = Live(data.Path());
  EXPECT_NE(first.session, second.session);
  EXPECT_TRUE(first.isFirst);
  EXPECT_FALSE(second.isFirst);  // it has read what the first one saved
}

}  // namespace
}  // namespace app
