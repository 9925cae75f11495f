// The memory over an hour of a late player's time: a round of the hub's screens, some minutes of the last
// location at double speed, and again. The first quarter fills pools and caches; growth counts from the most
// that it has held, as screens that were left stay for a while, the roulette's with 2.4 MB.
#include <malloc.h>

#include "bench/aims/measures.h"
#include "bench/aims/veteran.h"
#include "engine/core/clock.h"
#include "engine/render/window.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/battle/flow/lifecycle/battle_manager.h"

using namespace bench;
using namespace Tovaru;

namespace {

constexpr int kRounds = 12, kRoundsToWarmUp = 3, kFramesASecond = 10;
constexpr int kSecondsOnAScreen = 5, kSecondsOfRound = 300;

// Drawn once a second, for what only drawing keeps: glyphs, and pictures in other sizes.
void PlayASecond(app::PlayedGame& game) {
  for (int frame = 0; frame < kFramesASecond; ++frame) {
    The<engine::Window>().SetDrawing(frame == 0);
    game.program->Step(1.0f / kFramesASecond);
  }
}

void VisitHub(app::PlayedGame& game) {
  auto look = [&] {
    for (int second = 0; second < kSecondsOnAScreen; ++second) PlayASecond(game);
    GoHome(game);
  };
  for (const char* route : {"hub_castle_page", "cards", "hub_heroes_page", "hub_shop_page", "roulette",
                            "quests", "global_bonus"}) {
    The<Managers::Router::IRouter>().GoTo(RoutKey(route));
    look();
  }
  auto& panels = *GameCore::Features::Screens::CoreScreens();
  panels.OpenSettings();
  look();
  panels.OpenClans();
  look();
}

void PlayRound(app::PlayedGame& game) {
  auto now = [] { return The<engine::WallClock>().BootSeconds(); };
  const double end = now() + kSecondsOfRound;
  VisitHub(game);
  StartLastLocation(game);
  while (now() < end && !The<Game::BattleState>().Info()->HasResult()) PlayASecond(game);
  GoHome(game);
  while (now() < end) PlayASecond(game);
}

// Without the log, which only a played game keeps.
double AllocatedMegabytes(const app::PlayedGame& game) {
  const std::vector<engine::LogLine>& log = game.driver->Lines();
  size_t bytes = mallinfo2().uordblks + mallinfo2().hblkhd - log.capacity() * sizeof(engine::LogLine);
  for (const engine::LogLine& line : log) bytes -= line.text.capacity();
  return double(bytes) / 1e6;
}

double Growth(const std::vector<double>& rounds) {
  const auto warm = rounds.begin() + kRoundsToWarmUp;
  return *std::max_element(warm, rounds.end()) - *std::max_element(rounds.begin(), warm);
}

}  // namespace

int main() {
  const engine::TemporaryFolder data;
  Veteran().CopyTo(data);
  app::PlayedGame game({.data = data.Path()});
  game.WaitForHome();
  std::vector<double> resident, allocated;
  std::printf("An hour of play. Megabytes after each five minutes, resident/allocated:\n");
  for (int round = 0; round < kRounds; ++round) {
    PlayRound(game);
    resident.push_back(ResidentMegabytes());
    allocated.push_back(AllocatedMegabytes(game));
    std::printf("  %.0f/%.1f", resident.back(), allocated.back());
    std::fflush(stdout);
  }
  std::printf("\n");
  Say("  most resident memory", *std::max_element(resident.begin(), resident.end()), 300, "MB");
  Say("  more resident than in the first quarter", Growth(resident), 10, "MB");
  Say("  more allocated than in the first quarter", Growth(allocated), 3, "MB");
}
