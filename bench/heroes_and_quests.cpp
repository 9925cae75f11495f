// Opening the page of 30 heroes, and the screen of 40 quests, once their pictures are loaded: the call and
// the frames until all is shown. Each is to stay under 16 ms.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "engine/render/window.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/ui/kit/basics/ui_button.h"

namespace {

using namespace Tovaru;
using namespace Tovaru::Managers::Router;

// Changes the first occurrence only. If old is not in the text, find() gives npos and replace()
// throws, so content whose layout has changed stops the benchmark instead of going in unaltered.
std::string Replaced(std::string text, std::string_view old, const std::string& next) {
  return text.replace(text.find(old), old.size(), next);
}

// The game's own content, with 24 more heroes and 27 more achievements.
struct CrowdedContent {
  CrowdedContent() {
    // The additions are written to a copy in a temporary folder, so the real content stays as it
    // is.
    std::filesystem::copy(engine::Content().Root(), folder.Path(), std::filesystem::copy_options::recursive);
    for (int i = 0; i < 24; ++i) AddHero("hero" + std::to_string(i), 100 + i);
    for (int i = 0; i < 27; ++i) {
      const std::string id = R"("id": "feat)" + std::to_string(i) + '"';
      // The same id serves the quest and its only task, from "feat0" to "feat26".
      Prepend(
          "config/remote/quests_config.json", "achievements_quests",
          "{" + id + R"(, "available_triggers": {"tasks": [{)" + id +
              R"(, "quest_type": 2, "count": [50], "rewards": [{"reward_type": 0, "currency": 1, "amount": 5}]}]}})");
    }
  }

  // A hero needs an entry in four places under the same key: a unit file made from the knight's,
  // the list of blueprints, the list of heroes and the list of their upgrades.
  void AddHero(const std::string& key, int id) {
    const std::string quoted = '"' + key + '"';
    engine::WriteFileSafely(folder.Path("assets/battle/units/" + key + ".json"),
                            Replaced(Read("assets/battle/units/knight.json"), R"("knight")", quoted));
    Prepend("config/battle/units.json", "unitBlueprints", "\"units/" + key + '"');
    Prepend("config/remote/heroes_config.json", "heroes",
            R"({"isAvailable": true, "id": )" + std::to_string(id) + R"(, "key": )" + quoted + "}");
    Prepend("config/remote/upgrade_heroes_config.json", "upgrade_heroes",
            R"({"levels": [{"lvl": 1}, {"lvl": 2}], "id_hero": )" + quoted + "}");
  }

  // Puts the entry right after the opening bracket, with a comma behind it: [a] becomes [entry,a].
  // The list must therefore have an element already, and be written exactly as "name": [ with one
  // space.
  void Prepend(const std::string& file, const std::string& list, const std::string& entry) {
    const std::string start = '"' + list + "\": [";
    engine::WriteFileSafely(folder.Path(file), Replaced(Read(file), start, start + entry + ","));
  }

  std::string Read(const std::string& file) const { return engine::ReadFile(folder.Path(file)).value(); }

  engine::TemporaryFolder folder;
};

void Open(benchmark::State& state, RoutKey screen, std::string tab) {
  // Declared before the game, so that the folder outlives the game that reads from it.
  const CrowdedContent content;
  app::PlayedGame game({.content = content.folder.Path(), .player = app::TestPlayer::Late});
  game.WaitForHome();
  auto& router = The<IRouter>();
  // The first visit is not timed: it loads the pictures.
  router.GoTo(screen);
  game.driver->Wait(2);
  The<engine::Window>().SetDrawing(false);
  for (auto _ : state) {
    state.PauseTiming();
    // Each iteration has to start from another page; going there and settling is kept out of the
    // time.
    router.GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
    game.driver->Wait(0.5f);
    state.ResumeTiming();
    router.GoTo(screen);
    while (router.IsOrderLoading()) game.program->Step();
    // Calls the button's handler directly, so no tap is part of the time. Heroes passes no tab and
    // skips this.
    if (!tab.empty()) game.driver->Get(tab).Get<Game::UIButton>().OnClickCallback();
    game.driver->Step(2);
  }
}
BENCHMARK_CAPTURE(Open, Heroes, RoutKeys::Hub::hubHeroesPage, "")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);
BENCHMARK_CAPTURE(Open, Quests, RoutKeys::Hub::quests, "Buttons/OneTime")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);

}  // namespace
