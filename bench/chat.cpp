/*
 * Times the frames of a clan chat that scrolls through a long timeline. A canned answer of 1,000
 * messages stands in for the server's. The game joins a clan, shows the chat and waits for its
 * text, and only then does the timed loop move the list, step the game, collect the draw list and
 * look up the object under the pointer.
 */
#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"
#include "engine/data/preferences.h"
#include "engine/net/answers.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"

using namespace Tovaru::Clans;
using engine::Json;
using engine::The;

static void AnswerWithTexts(int64_t count) {
  Json items = Json::List();
  for (int64_t id = count; id > 0; --id) {
    const std::string text =
        "Message " + std::to_string(id) + ": everybody to the boss, and bring keys \U0001F600";
    // Ids run from count down to 1, so with 1,000 the first item is "Message 1000", the text that
    // the benchmark waits for. Ten senders take turns, 1001 to 1010.
    items.Add(Json::Object({{"id", id},
                            {"type", 311},
                            {"player_id", std::to_string(1001 + id % 10)},
                            {"date", id * 60},
                            {"info", Json::Object({{"message", text}})}}));
  }
  const Json answer = Json::Object({{"response", Json::Object({{"timeline", items}})}});
  The<engine::Answers>().Replace("clan/get-timeline", engine::Answers::Text(answer.Write()), 1);
}

// A whole frame of a moving chat with 1,000 rows and a pointer above it, without the painting. To stay under
// 2 ms.
static void ScrollALongChat(benchmark::State& state) {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  game.WaitForHome();
  ClanDriver(*game.driver).Join(SeededClan::Open);
  The<engine::Preferences>().SetInt("mention_showed", 1);
  AnswerWithTexts(1000);
  Core()->Show();
  game.driver->WaitForText("Message 1000");
  game.driver->Wait(1);
  auto& list = game.driver->Get("View/List").Get<engine::ui::ScrollView>();
  const engine::Vec2 middle = game.driver->Center("View/List");
  The<engine::Window>().SetDrawing(false);
  engine::DrawList drawn;
  float y = 0;
  for (auto _ : state) {
    list.MoveTo({0, y -= 30}, 0);
    game.program->Step();
    // The draw list is reused, so without this it would grow with every frame.
    drawn.Clear();
    The<engine::ui::Canvases>().Draw(drawn);
    benchmark::DoNotOptimize(The<engine::ui::Canvases>().ObjectAt(middle));
  }
}
BENCHMARK(ScrollALongChat)->Unit(benchmark::kMicrosecond)->Iterations(3'000);
