#include "app/game.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "app/stand_ins/local_ads.h"
#include "app/stand_ins/local_store.h"
#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/settings.h"
#include "engine/data/translations.h"
#include "engine/platform/device.h"
#include "engine/platform/processes.h"
#include "engine/program/declare.h"
#include "engine/render/fonts.h"
#include "engine/render/sprite.h"
#include "engine/scene/templates.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_sources.h"
#include "game/app/declare.h"
#include "services/commands.h"

namespace app {

using engine::The;

namespace {

constexpr const char* kFirstScene = "root";

// Two games with the same folder would undo each other's progress. It is free again when the game has ended.
class FolderLock {
 public:
  void Take() {
    file = open(The<engine::DataFolder>().Path("running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(std::exchange(file, -1));
    throw std::runtime_error(
        "The game is running already. A second one needs a folder of its own: --data DIR");
  }
  ~FolderLock() {
    if (file >= 0) close(file);
  }

 private:
  int file = -1;
};

// Started once with root's rights, the game leaves files that are closed to its player.
void CheckOwner() {
  for (const char* name : {"running", "main.state"}) {
    const std::string path = The<engine::DataFolder>().Path(name);
    if (access(path.c_str(), R_OK) != 0 && errno != ENOENT)
      throw std::runtime_error(
          "\"" + path +
          "\" belongs to somebody else: change its owner, or choose another folder with --data");
  }
}

// Before anything else: the loading screen and the errors of the start have texts too.
void InstallTexts() {
  using namespace Tovaru::Localization;
  engine::LogInfo("Localization Init: Start");
  LocalizationSourceInstaller::Install(
      The<engine::Content>().ReadRecord<LocalizationSourcesConfig>("config/localization_sources.json"));
  engine::LogInfo("Localization Init: End");
}

// Those of the first scene, with its loading screen: workers make them while the window opens.
struct FirstDrawings {
  void Begin(const engine::Json& part) {
    for (const engine::Json& item : part.AsList()) Begin(item);
    for (const auto& [name, value] : part.AsObject()) {
      const bool isDrawing = (name == "image" || name == "sprite") && value.IsText();
      if (!isDrawing) {
        Begin(value);
      } else if (The<engine::Assets<engine::Sprite>>().Exists(value.Text())) {
        begun.push_back(The<engine::Assets<engine::Sprite>>().LoadNow(value.Text()));
      }
    }
  }
  engine::Asset<engine::Template> scene;
  std::vector<engine::Asset<engine::Sprite>> begun;
};

void BeginFirstDrawings() {
  FirstDrawings& first = The<FirstDrawings>();
  first.scene = The<engine::Assets<engine::Template>>().LoadNow(kFirstScene);
  first.Begin(first.scene->tree);
}

}  // namespace

void Prepare(const Options& options) {
  The<engine::DataFolder>().Set(options.data.empty() ? engine::UserDataFolder("castle_waves") : options.data);
  CheckOwner();
  The<FolderLock>().Take();  // before the servers or anybody else opens a file there
  The<engine::Processes>().Allow(!options.program.headless);
  The<engine::Device>().launchLink = options.link;
  The<engine::Translations>().SetDeviceLocale(The<engine::Locale>().name);
  InstallTexts();

  engine::DeclareEngine();
  Tovaru::Game::DeclareGame();
  InstallLocalAds();
  InstallLocalStore();
  The<engine::Fonts>();  // without them nothing could be said, not even what is wrong with them
  if (!options.program.headless) BeginFirstDrawings();

  engine::Settings& settings = The<engine::Settings>();
  if (!options.server.empty()) return settings.Set("server_address", options.server);
  auto& server = The<services::Server>();
  services::AddAllCommands(server);
  settings.Set("server_address", server.Start());
}

void Start() {
  engine::Instantiate(kFirstScene);
  The<FirstDrawings>() = {};                             // from here on the scene holds them
  if (!Tovaru::GameCore::TQGC::IsInternalInitiated()) {  // then nobody could tell the player either
    throw std::runtime_error("The game cannot start: its features could not be built. The log says why");
  }
}

}  // namespace app
