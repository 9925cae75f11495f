/*
 * Builds a save by merging the JSON files of the player's folders onto an object that already has
 * empty "game" and "features" members.
 */
#include "game/testing/players.h"

#include "engine/data/content.h"
#include "engine/data/merge.h"

namespace Tovaru::Game {

using engine::Json;

Json SavedBy(TestPlayer player) {
  engine::Content files;
  files.SetRoot(files.Root() + "/../game/testing/players");
  Json saved = Json::Object({{"game", Json::Object()}, {"features", Json::Object()}});
  auto add = [&](const char* folder) {
    for (const std::string& path : files.List(folder, ".json"))
      saved = Merge(std::move(saved), files.ReadJson(path));
  };
  // The order matters: "late" is merged second, so its values win.
  if (player == TestPlayer::PastTutorial || player == TestPlayer::Late) add("past_tutorial");
  if (player == TestPlayer::Late) add("late");
  return saved;
}

}  // namespace Tovaru::Game
