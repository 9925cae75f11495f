/*
 * Plays a script line by line against a game, and throws once the game logs an error that the
 * script does not account for. Play writes a line down, hands it to Run and then checks; touches
 * and waits go through Frame, which steps the program, adds to the game's seconds and checks
 * again. Prepare is run before a start and sets up what has to hold in the new game, such as the
 * listener to the log and the state of the servers. "begin" has to be the first step, as it is
 * what makes the game.
 */
#include "tests/soak/scripted_game.h"

#include <unistd.h>

#include <sstream>

#include "clans/testing/clan_driver.h"
#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/net/answers.h"
#include "engine/render/blank_sprites.h"
#include "engine/render/window.h"
#include "engine/testing/sight.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/rout_container.h"
#include "game/api/routes.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "tests/screens/sample.h"
#include "tests/soak/chance.h"

namespace app {

using namespace engine;
using namespace Tovaru;

namespace {

constexpr unsigned kLongestLine = 600;  // real seconds, after which the game counts as hanging
constexpr float kShortFrame = 1.0f / 30;

template <class T>
T Next(std::istream& words) {
  T value{};
  if (!(words >> value)) throw std::runtime_error("The line ends too early");
  return value;
}

// Braces evaluate from left to right, so x is read before y. The arguments of a call have no such
// order, which is why Run reads one value into a variable before it passes the next.
Vec2 NextPoint(std::istream& words) { return {Next<float>(words), Next<float>(words)}; }

std::string Rest(std::istream& words) {
  std::string rest;
  std::getline(words >> std::ws, rest);
  return rest;
}

// None also while the game starts.
template <class T>
T* Find() {
  return LazyInject<T>().Value();
}

bool IsOpeningAScreen() {
  const auto* router = Find<Managers::Router::IRouter>();
  return router && router->IsOrderLoading();
}

}  // namespace

ScriptedGame::ScriptedGame(Options wanted) : options(std::move(wanted)), script(options.script) {}

void ScriptedGame::Play(const std::string& line) {
  // Written and flushed before it is played, so a crash leaves the line that was being played at
  // the script's end.
  script << line << std::endl;
  if (line.empty() || line.starts_with('#')) return;
  // Each line that is played sets the alarm anew. Where it runs out, SIGALRM ends the process, and
  // a waiting parent sees that instead of waiting for ever.
  alarm(kLongestLine);
  std::istringstream words(line);
  const auto step = Next<std::string>(words);
  if (!game && step != "begin") throw std::runtime_error("A script has to begin with \"begin\"");
  // Asked before the step runs, as the step may itself open a screen. Judge uses it to forgive an
  // error that comes from acting while a screen was still opening.
  isHasty = game && step != "wait" && IsOpeningAScreen();
  Run(step, words);
  Check();
  if (game->program->IsOver()) Restart(kMinute);  // he has left it, or it starts anew by itself
}

void ScriptedGame::Run(const std::string& step, std::istream& words) {
  if (step == "begin") {
    const auto player = Next<std::string>(words);
    Begin(player, Next<uint64_t>(words));
  } else if (step == "tap" || step == "hold") {
    const Vec2 point = NextPoint(words);
    Touch(point, point, step == "hold" ? Next<float>(words) : 0);
  } else if (step == "drag") {
    const Vec2 from = NextPoint(words);
    Touch(from, NextPoint(words), 0);
  } else if (step == "wheel") {
    The<Window>().Send({InputKind::Wheel, 0, NextPoint(words), {0, Next<float>(words)}});
    Frame(kShortFrame);
  } else if (step == "key") {
    Driver().Key(Rest(words));
  } else if (step == "write") {
    Driver().Type(Json::Parse(Rest(words)).Text());
  } else if (step == "wait") {
    Wait(Next<float>(words));
  } else if (step == "away") {
    game->BeAway(Next<double>(words));
  } else if (step == "restart") {
    Restart(Next<double>(words));
  } else if (step == "resize") {
    const Vec2 size = NextPoint(words);
    Driver().Resize(int(size.x), int(size.y));
  } else if (step == "language") {
    The<GameCore::Features::Localization::LocalizationFeature>().SetCurrentLanguageCode(Rest(words));
  } else if (step == "servers") {
    servers = Rest(words);
    SetServers();
  } else if (step == "answer") {
    The<Answers>().Release("", Next<size_t>(words));
  } else if (step == "open") {
    Open(Rest(words));
  } else if (step == "expect") {
    ExpectHome();
  } else if (step == "list") {
    Driver().RunScript("list");
  } else if (step == "screenshot") {
    The<Window>().SetDrawing(true);
    Frame(kShortFrame);
    Driver().SaveScreenshot(Rest(words));
    The<Window>().SetDrawing(false);
  } else {
    throw std::runtime_error("There is no step \"" + step + "\"");
  }
}

void ScriptedGame::Begin(const std::string& player, uint64_t seed) {
  SeedSystemsChance(seed);
  // Files in the data folder are from a life before this one: the game goes on with them after an
  // hour away, and no clan is joined a second time.
  const bool goesOn = !options.data.empty() && !ListFiles(options.data).empty();
  game.emplace(PlayedGame::Options{.data = options.data,
                                   .secondsAway = goesOn ? kHour : 0,
                                   .player = player == "new"        ? TestPlayer::New
                                             : player == "middling" ? TestPlayer::PastTutorial
                                                                    : TestPlayer::Late,
                                   .seed = seed,
                                   .beforeStart = [this] { Prepare(); }});
  game->AllowError("");  // they are judged here, line by line
  The<Window>().SetDrawing(false);
  if (!goesOn && (player == "member" || player == "warrior")) JoinClan(player == "warrior", seed % 2 == 0);
}

void ScriptedGame::JoinClan(bool isAtWar, bool isOpen) {
  game->WaitForHome();
  Clans::ClanDriver clans(Driver());
  if (isAtWar) return clans.Join();
  clans.Found("Restless Ones", isOpen);
  for (const char* nick : {"Ann", "Bob", "Cid"}) clans.AddMember(nick);
}

void ScriptedGame::Open(const std::string& name) {
  const Sample& sample = AllSamples().at(name);
  if (sample.beforeStart) {
    otherGame = sample.beforeStart;
    Restart(kMinute);
  }
  try {
    game->WaitForHome();
    sample.open(*game);
  } catch (const std::exception& problem) {  // it is made for a certain player, who has just begun
    // Without its line breaks the message stays one comment, or a replay would take its second
    // line for a step. An error that the game has logged meanwhile still fails in Check.
    script << "# not opened: " << Replace(problem.what(), "\n", " ").substr(0, 300) << std::endl;
  }
}

void ScriptedGame::Prepare() {
  // Errors are gathered and thrown later by Check, rather than out of the game's own call that
  // logs them.
  listening = The<Log>().OnLine().Subscribe([this](const LogLine& line) {
    if (line.level == LogLevel::Error) Judge(line.text);
  });
  if (!options.hasPictures) LoadSpritesAsBlanks();
  SetServers();
  if (otherGame) otherGame();
  if (options.beforeStart) options.beforeStart();
}

void ScriptedGame::Judge(const std::string& error) {
  auto says = [&](const char* part) { return error.find(part) != error.npos; };
  // Taken as a state and not as an error: GoHome asks for it and brings the servers back.
  if (hasBeenCutOff && says("Offline time exceeded")) {
    waitsForServers = true;
    return;
  }
  // hasBeenCutOff stays set after the servers are well again, since what they failed to give can
  // show later.
  const bool isMeant = (isHasty && says("двойной переход")) ||
                       (hasBeenCutOff && says("no ZIP archive")) ||  // a refusal, where he wanted a save
                       (otherGame && says("This game does not support"));  // but that other one would
  if (!isMeant) errors.push_back(error);
}

void ScriptedGame::Restart(double secondsAway) {
  ++restarts;
  game->Restart(secondsAway);
  The<Window>().SetDrawing(false);
}

void ScriptedGame::SetServers() {
  Answers& answers = The<Answers>();
  // Taken back first, so that one state does not lie on top of another, and "well" has nothing
  // more to do.
  answers.Restore("");
  waitsForServers = false;
  if (servers == "well") return;
  hasBeenCutOff = true;
  if (servers == "slow") return answers.Hold("");
  if (servers == "down") return answers.Replace("", Answers::NoConnection());
  if (servers == "broken") return answers.Replace("", Answers::Status(500));
  if (servers != "refusing") throw std::runtime_error("Servers cannot be " + servers);
  answers.Replace("", Answers::Text(R"({"error_code": 1, "error_msg": "Not now"})"));
}

void ScriptedGame::Touch(Vec2 from, Vec2 to, float length) {
  The<Window>().Send({InputKind::PointerDown, 0, from});
  // A tap has length 0 and so no frame here: press and release reach the game in the same frame. A
  // drag then moves in thirds, from 0 to 300 by way of 100 and 200, with a frame for each.
  Wait(length);
  for (int32_t third = 1; third <= 3 && from != to; ++third) {
    The<Window>().Send({InputKind::PointerMove, 0, Lerp(from, to, float(third) / 3)});
    Frame(kShortFrame);
  }
  The<Window>().Send({InputKind::PointerUp, 0, to});
  Frame(kShortFrame);
}

void ScriptedGame::Wait(float length) {
  // Equal frames, none longer than the longest allowed: were that 0.1, a wait of 0.33 would take 4
  // frames of 0.0825. Length 0 takes none, so nothing is divided by 0.
  const auto frames = int32_t(std::ceil(length / Clock::kLongestFrame));
  for (int32_t i = 0; i < frames; ++i) Frame(length / float(frames));
}

void ScriptedGame::Frame(float length) {
  if (game->program->IsOver()) return;
  game->program->Step(length);
  seconds += length;
  Check();
}

bool ScriptedGame::IsAtHome() {
  const auto* router = Find<Managers::Router::IRouter>();
  if (!router || router->IsOrderLoading() || !router->CurrentRout().Get()) return false;
  if (router->CurrentRout().Get()->Data()->identifier !=
      Managers::Router::RoutKeys::Hub::hubBattlePage.Text())
    return false;
  // The page may be the current one and still lie under a window, so something on it has to be
  // within reach too.
  auto canTap = [this](const char* name) {
    return std::ranges::any_of(Driver().FindAll(name),
                               [](Object* each) { return sight::PointToTap(*each).has_value(); });
  };
  // A lesson leaves him only the target.
  return canTap("Home/Page/TabBar/Tabs/CastleTab") || canTap("TargetRoot/Target");
}

bool ScriptedGame::IsInTutorial() {
  const auto* tutorial = Find<Game::TutorialState>();
  return tutorial && !tutorial->IsComplete();
}

void ScriptedGame::ExpectHome() {
  if (IsAtHome()) return;
  throw std::runtime_error("The player does not get home. On the screen: " + Join(Driver().Texts(), " | ") +
                           "\nTo tap: " + Join(Driver().Tappable(), " | "));
}

// Also called after each frame, so a long wait ends at the frame that went wrong.
void ScriptedGame::Check() const {
  if (!errors.empty()) throw std::runtime_error("The game has logged an error: " + errors.front());
  game->CheckWealth();
}

}  // namespace app
