// The longest frame of the main loop while a screen opens, the first time in a run and the second. It plays
// the samples of tests/screens, so it knows every screen; the screens on the way to one count with it. What
// misses its aim is tried again, as other programs slow a frame down too. The time in brackets is longer than
// a player's: without a window a frame begins when the workers have made all pictures. Words after the
// program's name choose the samples, and have each of them said.
#include "bench/aims/measures.h"
#include "bench/aims/veteran.h"
#include "clans/core/clan_core.h"
#include "engine/core/text.h"
#include "tests/screens/on_top.h"
#include "tests/screens/sample.h"

using namespace bench;

namespace {

constexpr double kFirstAim = 50, kSecondAim = 16;
constexpr int kFramesToArrive = 40, kMostWaits = 8;

struct Screen {
  std::string name;
  app::Sample sample;
  void (*open)(app::PlayedGame&);
  std::optional<Time> first, second;
  bool isOfVeteran = false, isTold = false;
};

std::vector<Screen>& Screens() {
  static std::vector<Screen> screens;
  return screens;
}

// None when the sample cannot be played from here.
std::optional<Time> Open(const Screen& screen, app::PlayedGame& game) try {
  FrameTimes frames;
  screen.open(game);
  int waits = 0;
  do {
    if (++waits > kMostWaits) return std::nullopt;
    game.driver->Step(kFramesToArrive);
  } while (!frames.Without([&] { return app::IsOnTop(*game.driver, screen.sample.screen); }));
  return Within(1, frames.Times());
} catch (const std::exception& error) {
  if (screen.isTold) std::printf("%s: %s\n", screen.name.c_str(), error.what());
  return std::nullopt;
}

// Some samples begin with founding or joining a clan.
void LeaveClan(app::PlayedGame& game) {
  auto* clans = Tovaru::Clans::Core();
  if (!clans || !clans->State().IsUserInClan()) return;
  const auto leaving = clans->LeaveClan();
  game.driver->WaitUntil([&] { return leaving.IsDone(); }, "the end of the membership");
}

void OpenTwice(Screen& screen, app::PlayedGame::Options options) {
  options.beforeStart = screen.sample.beforeStart;
  if (screen.sample.isLandscape) std::tie(options.width, options.height) = std::pair(1600, 900);
  app::PlayedGame game(options);
  game.AllowError("");  // samples are not made to be played twice
  game.driver->WaitUntil([&] { return !game.driver->Find("Root/Start"); }, "the end of the loading screen");
  if (!options.data.empty()) {
    game.driver->Step(10);
    if (!game.driver->Sees("Home")) GoHome(game);  // past his news
  }
  screen.first = Open(screen, game);
  if (!screen.first || options.player == app::TestPlayer::New) return;
  try {
    GoHome(game);
    LeaveClan(game);
    GoHome(game);
    screen.second = Open(screen, game);
  } catch (const std::exception& error) {  // a loading screen, for one, stays
    if (screen.isTold) std::printf("%s, again: %s\n", screen.name.c_str(), error.what());
  }
}

// With the veteran, unless the sample needs something that he has behind him.
void MeasureOnce(Screen& screen, const Veteran& veteran) {
  const app::TestPlayer player = screen.sample.players.back();
  if (player == app::TestPlayer::Late) {
    const engine::TemporaryFolder data;
    veteran.CopyTo(data);
    OpenTwice(screen, {.data = data.Path()});
    screen.isOfVeteran = screen.first.has_value();
  }
  if (!screen.first) OpenTwice(screen, {.player = player});
}

void Measure(Screen& screen, const Veteran& veteran) {
  constexpr int kTries = 4;
  auto keepLess = [](std::optional<Time>& best, std::optional<Time> time) {
    if (time && (!best || *time < *best)) best = time;
  };
  MeasureOnce(screen, veteran);
  auto misses = [&] {
    return (screen.first && screen.first->worked > kFirstAim) ||
           (screen.second && screen.second->worked > kSecondAim);
  };
  for (int i = 1; i < kTries && misses(); ++i) {
    Screen again{screen.name, screen.sample, screen.open};
    MeasureOnce(again, veteran);
    keepLess(screen.first, again.first);
    keepLess(screen.second, again.second);
  }
}

void SaySlowest(const char* title, std::optional<Time> Screen::*time, double aim, size_t least) {
  std::vector<Screen> screens = Screens();
  std::sort(screens.begin(), screens.end(), [&](auto& a, auto& b) { return a.*time > b.*time; });
  std::printf("%s\n", title);
  std::vector<std::string> unopened;
  // Some samples use up what they need, such as a gift: then others of the same screen count. And a lesson is
  // given only once.
  auto isOpenedByOthers = [&](const Screen& screen) {
    if (time == &Screen::second && screen.sample.players.back() == app::TestPlayer::New) return true;
    return std::ranges::any_of(
        screens, [&](auto& each) { return each.*time && each.sample.screen == screen.sample.screen; });
  };
  for (size_t i = 0; const Screen& screen : screens) {
    if (!(screen.*time)) {
      if (!isOpenedByOthers(screen)) unopened.push_back(screen.name);
    } else if (i++ < least || (screen.*time)->worked > aim) {
      Say("  " + screen.name, *(screen.*time), aim);
    }
  }
  if (!unopened.empty()) std::printf("  Cannot be played: %s\n", engine::Join(unopened, ", ").c_str());
}

}  // namespace

bool app::AddSample(const char* name, const char*, int, Sample sample, void (*open)(PlayedGame&)) {
  Screens().push_back({name, std::move(sample), open});
  return true;
}

int main(int count, char** words) {
  std::vector<std::string> wanted(words + 1, words + count);
  std::erase_if(wanted, [](const std::string& word) { return word.starts_with("--"); });
  std::erase_if(Screens(), [&](const Screen& screen) {
    return !wanted.empty() && std::find(wanted.begin(), wanted.end(), screen.name) == wanted.end();
  });
  for (Screen& screen : Screens()) screen.isTold = !wanted.empty();
  const Veteran veteran;
  for (Screen& screen : Screens()) Measure(screen, veteran);
  std::printf("%zu samples, %td of them with the latest save\n", Screens().size(),
              std::count_if(Screens().begin(), Screens().end(), [](auto& each) { return each.isOfVeteran; }));
  const size_t least = std::max<size_t>(5, wanted.size());
  SaySlowest("The longest frames at the first opening:", &Screen::first, kFirstAim, least);
  SaySlowest("At the second:", &Screen::second, kSecondAim, least);
}
