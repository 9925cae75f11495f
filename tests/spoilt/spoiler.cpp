/*
 * Applies the damage of the current round where the game gets its data: its folder on the device,
 * its save, the served files and the answers of the server. Spoil changes a text in place and
 * names what changed it; the other methods bring texts to it and put them back. Damage to the
 * device or an answer counts as arrived once it changes the text, a served file once LookAtFiles
 * finds the game holding that very text. Without a round from Begin nothing is spoilt.
 */
#include "tests/spoilt/spoiler.h"

#include <filesystem>

#include "engine/core/format.h"
#include "engine/data/content.h"
#include "engine/net/answers.h"
#include "framework/core/remote_files.h"
#include "framework/core/tqgc.h"
#include "framework/save/local_save.h"
#include "services/commands.h"

namespace app {

using engine::The;
namespace fs = std::filesystem;

namespace {

constexpr const char* kServedFolder = "config/remote";
constexpr const char* kClocks = "last_run.json";   // of the test
constexpr const char* kDownloads = "/Resources/";  // the game checks them one by one, all in the same way

namespace saves = Tovaru::GameCore::Features::Save;

saves::SaveCodecPtr Codec() {
  const engine::Context keys;
  return saves::SaveCodec::Create(saves::SaveCodecType::Blowfish, saves::SaveCodecKeys::FromSettings());
}

std::string SavePath(const std::string& folder) { return folder + "/" + saves::LocalSaveService::kFileName; }

}  // namespace

std::map<std::string, std::string> ServedFiles(const engine::Content& content) {
  std::map<std::string, std::string> files;
  for (const std::string& path : content.List(kServedFolder, ".json"))
    files[fs::path(path).filename()] = content.Read(path);
  return files;
}

std::map<std::string, std::string> FilesOnDevice(const std::string& folder) {
  std::map<std::string, std::string> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    const std::string name = fs::relative(entry.path(), folder);
    // The slash in front asks for a parent folder: a/Resources/x.json is left out, while
    // a/Resources/wave_config.json and a Resources folder at the top are kept.
    const bool isAlikeAnother = name.find(kDownloads) != name.npos && !name.ends_with("/wave_config.json");
    if (entry.is_regular_file() && name != kClocks && !isAlikeAnother)
      files[name] = engine::ReadFile(entry.path()).value();
  }
  return files;
}

std::string SaveOnDevice(const std::string& folder) {
  const engine::Context context;
  return Codec()->Decode(engine::ReadFile(SavePath(folder)).value())->Data().Write();
}

std::string CommandOf(const std::string& url) {
  const size_t start = The<services::Server>().Address().size();
  // Without a '?' find gives npos, and npos - start is still more than what is left, so substr
  // goes to the end. With an address of 10 characters and '?' at 18, the command is the 8 from
  // index 10.
  return url.substr(start, url.find('?') - start);
}

void Spoiler::SpoilDevice(const std::string& folder) {
  for (auto& [name, text] : FilesOnDevice(folder)) {
    const std::vector<std::string> damage = Spoil(text, Damage::kDevice + name, nullptr);
    if (damage.empty()) continue;
    engine::WriteFileSafely(folder + "/" + name, text, {.flush = false});
    arrived.insert(damage.begin(), damage.end());
  }
  // The first damage speaks for the whole round, so damage to the save cannot stand behind that of
  // another source.
  if (!round || round->front().source != Damage::kSave) return;
  std::string text = SaveOnDevice(folder);
  for (std::string& name : Spoil(text, Damage::kSave, nullptr)) arrived.insert(std::move(name));
  engine::WriteFileSafely(SavePath(folder), Codec()->EncodeState(text), {.flush = false});
}

void Spoiler::Serve() {
  served.clear();
  if (!round || round->front().IsToDevice()) return;
  if (round->front().IsToFiles()) return ServeFiles();
  // The handler looks at round with each answer, so Begin and End take effect in a running game
  // without another Serve. It keeps this, so the Spoiler has to outlive the game.
  The<engine::Answers>().Tamper([this](const std::string& url, std::string& body) {
    for (std::string& name : Spoil(body, CommandOf(url), Damage::kAnswers)) arrived.insert(std::move(name));
  });
}

void Spoiler::LookAtFiles() {
  const auto* files = FindThe<Tovaru::GameCore::IRemoteFiles>();
  for (const auto& [file, spoilt] : served) {
    if (files && files->TextByName(file == "main_config.json" ? "main_config" : file) == spoilt.text)
      arrived.insert(spoilt.damage.begin(), spoilt.damage.end());
  }
}

// Returns the names of what has changed it.
std::vector<std::string> Spoiler::Spoil(std::string& text, const std::string& source,
                                        const char* family) const {
  std::vector<std::string> done;
  if (!round) return done;
  for (const Damage& damage : *round) {
    if (damage.source != source && (!family || damage.source != family)) continue;
    // Damage adds up: each works on what the one before it has left, and is named only if it still
    // changes something.
    std::string spoilt = damage.spoiling.Of(text);
    if (spoilt != text) done.push_back(damage.Name());
    text = std::move(spoilt);
  }
  return done;
}

// The back end signs and sends spoilt files, as after a slip of the makers. The game's own copies are sound.
void Spoiler::ServeFiles() {
  engine::Content& content = The<engine::Content>();
  for (auto& [name, text] : ServedFiles(content)) {
    std::vector<std::string> damage = Spoil(text, name, Damage::kFiles);
    engine::WriteFileSafely(engine::Format("{0}/{1}/{2}", root.Path(), kServedFolder, name), text,
                            {.flush = false});
    if (!damage.empty()) served[name] = {text, std::move(damage)};
  }
  const std::string own = content.Root();
  // After a restart the link is there already. The error lands here instead of being thrown, and
  // is ignored.
  std::error_code isThere;
  fs::create_directory_symlink(own + "/servers", root.Path("servers"), isThere);
  // The root points to the spoilt copy just while the commands are added. Once it is put back, the
  // next ServeFiles starts from the sound texts again.
  content.SetRoot(root.Path());
  services::AddBackendCommands(The<services::Server>());
  content.SetRoot(own);
}

}  // namespace app
