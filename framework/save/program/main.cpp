// read_save FILE: what a save holds, like main.state in the data folder
#include <cstdio>
#include <regex>

#include "engine/core/context.h"
#include "engine/data/files.h"
#include "framework/save/save_codec.h"

int main(int count, char** arguments) {
  using namespace Tovaru::GameCore::Features::Save;
  engine::Context context;
  const auto bytes = count == 2 ? engine::ReadFile(arguments[1]) : std::nullopt;
  if (!bytes) {
    std::puts("read_save FILE: there is no such file");
    return 2;
  }
  const SavePtr save =
      SaveCodec::Create(SaveCodecType::Blowfish, SaveCodecKeys::FromSettings())->Decode(*bytes);
  if (!save->IsReadable()) {
    std::puts(
        "This is no save, or it was written with other keys than those in content/config/settings.json");
    return 1;
  }
  // Whoever has the keys of the player's accounts can play as him, and this text goes into reports.
  const std::regex accountKey(R"re((privk": ")[^"]*)re");
  const std::string text = engine::Json::Parse(save->AsString()).WriteIndented();
  std::puts(std::regex_replace(text, accountKey, "$1...").c_str());
}
