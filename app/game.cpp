#include "app/game.h"

#include "engine/data/files.h"
#include "engine/data/settings.h"
#include "engine/data/translations.h"
#include "engine/platform/device.h"
#include "engine/platform/processes.h"
#include "engine/program/declare.h"
#include "engine/scene/templates.h"
#include "framework/core/tqgc.h"
#include "game/app/declare.h"
#include "services/commands.h"

namespace app {

using engine::The;

void Prepare(const Options& options) {
  The<engine::DataFolder>().Set(options.data.empty() ? engine::UserDataFolder("castle_waves") : options.data);
  The<engine::Processes>().Allow(!options.program.headless);
  The<engine::Translations>().SetDeviceLocale(The<engine::Locale>().name);
  The<engine::Translations>().Load({"game", "framework", "countries"});

  engine::DeclareEngine();
  Tovaru::Game::DeclareGame();

  engine::Settings& settings = The<engine::Settings>();
  if (!options.server.empty()) return settings.Set("server_address", options.server);
  auto& server = The<services::Server>();
  services::AddAllCommands(server);
  settings.Set("server_address", server.Start());
}

void Start() {
  engine::Instantiate("root");
  if (!Tovaru::GameCore::TQGC::IsInternalInitiated()) {  // then nobody could tell the player either
    throw std::runtime_error("The game cannot start: its features could not be built. The log says why");
  }
}

}  // namespace app
