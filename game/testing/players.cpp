#include "game/testing/players.h"

#include "engine/data/content.h"

namespace Tovaru::Game {

using engine::Json;

namespace {

void Merge(const Json& share, Json& whole) {
  if (!share.IsObject() || !whole.IsObject()) {
    whole = share;
    return;
  }
  for (const auto& [name, value] : share.AsObject()) Merge(value, whole.At(name));
}

}  // namespace

Json SavedBy(TestPlayer player) {
  engine::Content files;
  files.SetRoot(files.Root() + "/../game/testing/players");
  Json saved = Json::Object({{"game", Json::Object()}, {"features", Json::Object()}});
  auto add = [&](const char* folder) {
    for (const std::string& path : files.List(folder, ".json")) Merge(files.ReadJson(path), saved);
  };
  if (player == TestPlayer::PastTutorial || player == TestPlayer::Late) add("past_tutorial");
  if (player == TestPlayer::Late) add("late");
  return saved;
}

}  // namespace Tovaru::Game
