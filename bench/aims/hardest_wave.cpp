// The last wave of the story at double speed, on four processors. Nobody falls until the whole wave has stood
// around the castle for a while; then it is fought out. The main loop includes making the list of triangles.
#include <sched.h>

#include "bench/aims/measures.h"
#include "bench/aims/veteran.h"
#include "engine/render/painter.h"
#include "engine/render/window.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"

using namespace bench;
using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Game::Components;

namespace {

constexpr int kProcessors = 4, kFramesOfSiege = 20 * 60, kMostFrames = 40 * 60;
constexpr float kEndless = 1e9f;

// Threads take over the mask of the thread that starts them, so this has to run before the game
// starts any.
void KeepToFourProcessors() {
  cpu_set_t allowed;
  sched_getaffinity(0, sizeof allowed, &allowed);
  // Takes processors away from the highest number down. With 0 to 7 allowed it stops at 0 to 3; a
  // process that has four or fewer keeps them all.
  for (int each = CPU_SETSIZE - 1; CPU_COUNT(&allowed) > kProcessors; --each) CPU_CLR(each, &allowed);
  sched_setaffinity(0, sizeof allowed, &allowed);
}

// The work of all threads is shared out among the processors.
Time TimeToPaint(engine::Painting& picture) {
  auto now = [] {
    // 8 ms of processor time over all threads count as 2 ms worked, as if the four shared them
    // evenly.
    return Time{Milliseconds(CLOCK_PROCESS_CPUTIME_ID) / kProcessors, Milliseconds(CLOCK_MONOTONIC)};
  };
  const Time start = now();
  picture.Paint(The<engine::Window>().LastFrame());
  return now() - start;
}

}  // namespace

int main() {
  KeepToFourProcessors();
  const engine::TemporaryFolder data;
  Veteran().CopyTo(data);
  app::PlayedGame game({.data = data.Path()});
  game.WaitForHome();
  std::vector<WaveData>& waves = The<MapsDataConfig>().locations.back().waves;
  // Done before the battle starts, so that this wave is the first as well as the last. It needs a
  // location with at least one wave.
  waves.erase(waves.begin(), waves.end() - 1);
  StartLastLocation(game);

  const BattleInfo& battle = *The<BattleState>().Info();
  const Filter<UnitTag, Health> units(The<Systems::IGameController>().GetWorld(), Exclude<DeadTag>());
  engine::Painting picture(720, 1280);
  std::vector<Time> loops, painted;
  size_t mostUnits = 0;
  for (int frame = 0; frame < kMostFrames && !battle.HasResult(); ++frame) {
    for (auto unit : units) {
      Health& health = unit.Get<Health>();
      // Set again before each step of the siege, so that newcomers get it too and no damage adds
      // up.
      if (frame < kFramesOfSiege) health.totalValue = health.currentValue = kEndless;
      // Only in frame 1200: those with the AITag fall at the next blow, while the others keep
      // their 1e9. Units that come later have their own health.
      if (frame == kFramesOfSiege && unit.Has<AITag>()) health.currentValue = 1;
    }
    mostUnits = std::max(mostUnits, size_t(units.Count()));
    const Time start = Time::Now();
    game.program->Step();
    loops.push_back(Time::Now() - start);
    // Painting follows the step and is timed apart, so the sum is the main thread's work plus a
    // quarter of the processor time for painting.
    painted.push_back(loops.back() + TimeToPaint(picture));
  }
  std::printf("The last wave at double speed: %zu frames, up to %zu units\n", loops.size(), mostUnits);
  Say("  main loop, mean", Mean(loops), 3);
  Say("  main loop, 99 frames of 100", Within(0.99, loops), 3);
  Say("  main loop, the longest frame", Within(1, loops), 16);
  Say("  with painting at 720 x 1280, mean", Mean(painted), 16.6);
  Say("  with painting at 720 x 1280, 95 frames of 100", Within(0.95, painted), 16.6);
}
