// What a frame costs without a graphics card, at 720 x 1280: the main loop and painting, the work of all
// threads added up, as that is what drains a battery.
#include "bench/aims/measures.h"
#include "bench/aims/veteran.h"
#include "engine/render/painter.h"
#include "engine/render/window.h"
#include "engine/ui/scroll_view.h"

using namespace bench;

namespace {

constexpr int kFrames = 600;

// Gives the mean cost of a frame over kFrames, with the shares of main loop and painting in
// brackets. Preparing a frame stays outside the measured time.
void Measure(app::PlayedGame& game, const char* what, double aim, std::function<void(int)> prepare = {}) {
  engine::Painting picture(720, 1280);
  double looped = 0, painted = 0;
  auto now = [] { return Milliseconds(CLOCK_PROCESS_CPUTIME_ID); };
  for (int frame = 0; frame < kFrames; ++frame) {
    if (prepare) prepare(frame);
    const double start = now();
    game.program->Step();
    // This one reading ends the step and begins the painting, so nothing between the two is lost.
    const double drawn = now();
    picture.Paint(engine::The<engine::Window>().LastFrame());
    looped += drawn - start;
    painted += now() - drawn;
  }
  char parts[32];
  std::snprintf(parts, sizeof parts, "(%.2f+%.2f)", looped / kFrames, painted / kFrames);
  Say(what, (looped + painted) / kFrames, aim, "ms", parts);
}

}  // namespace

int main() {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  game.WaitForHome();
  GoHome(game);
  // Lets the page settle, so that the first figure is of an idle one.
  game.driver->Wait(2);
  std::printf("A frame without a graphics card, in time of all processors (main loop + painting)\n");
  Measure(game, "  the idle home page", 2);
  game.driver->Tap("ShopTab");
  game.driver->WaitFor("Shop/Page/Scroll");
  game.driver->Wait(2);
  auto& list = game.driver->Get("Shop/Page/Scroll").Get<engine::ui::ScrollView>();
  Measure(game, "  a list that scrolls", 8, [&](int frame) {
    // Moves evenly from 1 towards 0: frame 300 of 600 stands at 0.5, so every frame has something
    // new to draw.
    list.SetNormalizedPosition({0, 1 - float(frame) / kFrames});
  });
  GoHome(game);
  // Returns when the waves begin, so that loading is not measured.
  game.StartBattle(0);
  Measure(game, "  a quiet battle", 2.5);
}
