#include "app/testing/played_game.h"

#include "engine/data/content.h"

namespace app {

using engine::The;

PlayedGame::PlayedGame(const Options& wanted) {
  app::Options options;
  options.program.headless = true;
  options.data = wanted.data.empty() ? folder.Path() : wanted.data;
  The<engine::Log>().SilenceConsole();
  if (!wanted.content.empty()) The<engine::Content>().SetRoot(wanted.content);
  Prepare(options);
  program.emplace(options.program);
  driver.emplace(*program);
  Start();
}

void PlayedGame::WaitForHome() {
  driver->WaitFor("Home");
  driver->WaitUntil([this] { return !driver->Find("Root/Start"); }, "the end of the loading screen");
}

void PlayedGame::Leave() {
  driver->Key("Escape");
  driver->WaitForText("LEAVING ALREADY?");
  driver->Tap("Alert/Content/Panel/Answers/Accept");
  driver->WaitUntil([this] { return program->IsOver(); }, "the end");
}

}  // namespace app
