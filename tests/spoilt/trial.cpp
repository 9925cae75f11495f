/*
 * Finds out what can be spoilt, packs it into trials and plays these in processes of their own.
 * The constructor of Trials prepares one device folder and the progress made on it, and each game
 * of a late player runs on a copy of that folder. FindAllDamage derives damage from the files and
 * from the answers overheard on errands, Packed groups it, and Run has Play go through each trial.
 * What comes back from a process is a failure text and a Json, from which Run decides what to
 * queue again in smaller pieces.
 */
#include "tests/spoilt/trial.h"

#include <filesystem>

#include "app/testing/apart.h"
#include "app/testing/other_games.h"
#include "clans/testing/clan_driver.h"
#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/net/answers.h"
#include "engine/render/window.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "services/commands.h"
#include "tests/spoilt/spoiler.h"

namespace app {

using engine::Json;
using engine::The;
namespace fs = std::filesystem;

namespace {

constexpr size_t kFieldsOfSave = 16;  // at once
constexpr int32_t kTriesToMeet = 3;   // chance fills some lists, and a short one cannot be cut

// What a player has reached never becomes less.
Json Progress() {
  const auto& story = The<Tovaru::Game::ActivitiesState>().Storyline();
  int32_t levels = 0, heroes = 0;
  for (const auto& [key, property] : The<Tovaru::Game::MetaState>().PropertiesInfo()->Properties())
    levels += property->ReactiveLevel().Get();
  for (const auto& hero : The<Tovaru::Game::HeroesState>().HeroesOpen()) heroes += hero.level;
  return Json::Object({{"story", story.LastPassedLocation()},
                       {"hard mode", story.LastPassedHardLocationIndex()},
                       {"levels", levels},
                       {"levels of heroes", heroes}});
}

void ExpectProgress(const Json& before) {
  const Json now = Progress();
  for (const auto& [name, value] : before.AsObject()) {
    // More is fine, since the battles of a trial can add to it: levels going from 40 to 41 pass,
    // 39 throws.
    if (now[name].AsInt() >= value.AsInt()) continue;
    throw std::runtime_error("The player has lost progress: " + before.Write() + " became " + now.Write());
  }
}

struct CopyOf : engine::TemporaryFolder {
  // Games write to their folder, so each gets a copy, and the device of Trials stays sound for the
  // next trial.
  explicit CopyOf(const std::string& device) { fs::copy(device, Path(), fs::copy_options::recursive); }
};

// Errors may tell of what is spoilt.
class Sitting {
 public:
  Sitting(const std::string& device, const std::function<void()>& beforeStart)  // a new one is empty
      : game({.data = device,
              .player = engine::ListFiles(device).empty() ? TestPlayer::New : TestPlayer::Late,
              .width = 180,
              .height = 320,
              .beforeStart = [beforeStart] {
                SkipPictures();
                SwitchOn("tq_games");
                // The lambda holds a copy of this function, since it is called again on a restart,
                // long after the constructor has returned.
                beforeStart();
              }}) {
    game.AllowError("");
    tourist.AwaitStart();
  }

  void Play(const Errand& errand) {
    // The errand or battle before may have ended on another page.
    tourist.GoHome();
    errand.run(tourist);
    // The errand alone proves little: the battle after it shows that the game can still be played.
    tourist.PlayBattle();
    game.CheckWealth();
  }

  void Restart() { tourist.Restart(); }

  void PlayFirstBattle() {
    game.driver->WaitFor("Lesson/PopUp/Answers/Skip");
    tourist.Tap("Lesson/PopUp/Answers/Skip");
    tourist.WatchBattle();
    game.CheckWealth();
  }

  ~Sitting() {
    // The log is printed just when an exception is on its way out, as errors are expected in a
    // trial that goes well. The game is still there, since members are destroyed after this body.
    if (std::uncaught_exceptions() == 0) return;
    const std::vector<std::string> errors = game.log.Errors();
    for (const std::string& error : std::set(errors.begin(), errors.end()))
      std::fprintf(stderr, "Logged: %s\n", error.c_str());
  }

 private:
  PlayedGame game;
  // Declared after game, which it refers to, so it is made later and destroyed earlier.
  Tourist tourist{game};
};

// Returns the names of the damage that has reached the game.
Json Play(const Trial& trial, const std::string& device, const Json& progress) {
  // Declared before the games, because the handler that Serve installs points to it.
  Spoiler spoiler;
  const auto serve = [&] { spoiler.Serve(); };
  // Decided by the first damage for the whole trial, so damage of both kinds should not share one
  // unless a restart suits all of it.
  const bool isMetAtStart = trial[0][0].IsToFiles() || trial[0][0].errand == &ErrandNamed("start");
  // A new player has an empty folder, in which there is nothing to spoil.
  const bool isNewPlayerToo = isMetAtStart && !trial[0][0].IsToDevice();
  spoiler.Begin(trial[0]);
  {
    const CopyOf own(device);
    // Before the game starts, and for the first round alone: Packed gives damage to the device no
    // further rounds.
    spoiler.SpoilDevice(own.Path());
    Sitting late(own.Path(), serve);
    for (const Round& round : trial) {
      spoiler.Begin(round);
      // The start in the constructor has already met the first round. Begin comes before the
      // restart, since Serve runs during it and has to see the new round. Where there is no
      // restart, the handler of the answers picks up the new round by itself.
      if (isMetAtStart && &round != &trial[0]) late.Restart();
      spoiler.LookAtFiles();
      late.Play(*round[0].errand);
    }
    // With no round Serve leaves everything sound, so this last start shows whether the damage has
    // done lasting harm to what the player had reached.
    spoiler.End();
    late.Restart();
    ExpectProgress(progress);
  }
  for (const Round& round : trial) {
    if (!isNewPlayerToo) break;
    spoiler.Begin(round);
    // A new folder for each round, since after one battle he would no longer be a new player.
    const engine::TemporaryFolder empty;
    Sitting first(empty.Path(), serve);
    spoiler.LookAtFiles();
    first.PlayFirstBattle();
  }
  return engine::Write(std::vector(spoiler.Arrived().begin(), spoiler.Arrived().end()));
}

// What the servers say to a player on this errand, by command. Those that they have besides say nothing.
Json Overhear(const std::vector<const Errand*>& errands, const std::string& device) {
  Json heard = Json::Object();
  const auto listen = [&] {
    // Makes an entry for each command, so one that is not asked shows up with no answers instead
    // of being absent.
    for (const auto& [command, route] : The<services::Server>().Routes()) heard.At(command);
    The<engine::Answers>().Tamper([&](const std::string& url, const std::string& body) {
      // An answer that is no JSON still leaves an item, so its command counts as asked.
      heard.At(CommandOf(url)).Add(Json::TryParse(body) ? body : "no JSON");
    });
  };
  {
    const CopyOf own(device);
    Sitting late(own.Path(), listen);
    for (const Errand* errand : errands) late.Play(*errand);
  }
  const engine::TemporaryFolder empty;
  // A new player's start brings answers that a late one may not get, and they count towards the
  // same errand.
  if (std::ranges::count(errands, &ErrandNamed("start")) > 0) Sitting(empty.Path(), listen).PlayFirstBattle();
  return heard;
}

// With nothing spoilt, so it has to work.
Work Sound(const std::string& what, std::function<Json()> run, const std::function<void(const Json&)>& use,
           size_t rounds = 1) {
  const auto ended = [what, use](const std::string& failure, const Json& result) {
    // Damage found with a broken game would mean nothing, so this ends the whole search.
    if (!failure.empty()) throw std::runtime_error(what + " fails with nothing spoilt: " + failure);
    use(result);
  };
  return {std::move(run), ended, rounds};
}

// ---- What is tried again ----

template <class T>
std::pair<std::vector<T>, std::vector<T>> Halved(const std::vector<T>& all) {
  // Of 5 the first half gets 2 and the second 3. A single item would leave the first half empty,
  // so callers check the size before.
  const auto middle = all.begin() + std::ssize(all) / 2;
  return {{all.begin(), middle}, {middle, all.end()}};
}

std::vector<Trial> Halves(const Trial& trial) {
  // Rounds are parted first, and the damage within a round once it is the only one. A single
  // damage gives no halves, which ends the search.
  if (trial.size() > 1) {
    const auto [first, second] = Halved(trial);
    return {first, second};
  }
  if (trial[0].size() == 1) return {};
  const auto [first, second] = Halved(trial[0]);
  return {{first}, {second}};
}

// Something beside it has hidden it, or the player can do this only once.
std::vector<Trial> Missed(const Trial& trial, const std::vector<std::string>& arrived) {
  std::vector<Trial> missed;
  for (Round round : trial) {
    const size_t size = round.size();
    std::erase_if(round, [&](const Damage& each) { return std::ranges::count(arrived, each.Name()) > 0; });
    if (round.empty()) continue;
    // Nothing of the only round has arrived, so the same trial again would promise no more; with
    // half as much beside it, each may show.
    if (trial.size() == 1 && round.size() == size) return Halves(trial);
    // Of a round of 4 with 3 arrived, the last one is tried alone. Each round that is left becomes
    // a trial of its own, so its errand is run in a fresh life.
    missed.push_back({round});
  }
  return missed;
}

size_t CountDamage(const Trial& trial) {
  size_t count = 0;
  for (const Round& round : trial) count += round.size();
  return count;
}

}  // namespace

Trials::Trials(int32_t jobs) : jobs(jobs) {
  const auto join = [this] {
    PlayedGame game({.data = device.Path(), .player = TestPlayer::Late, .beforeStart = SkipPictures});
    game.WaitForHome();
    Tovaru::Clans::ClanDriver(*game.driver).Join();
    // Read while the game still runs, and returned as Json, because the memory of this process is
    // lost. The folder stays on disk for the trials.
    const Json reached = Progress();
    The<engine::Loop>().Quit();
    return reached;
  };
  std::deque<Work> waiting{
      Sound("Joining a clan", join, [this](const Json& reached) { progress = reached; })};
  RunApart(1, waiting);
}

std::vector<Damage> Trials::FindAllDamage(bool withSingleFields) const {
  // Has its full size from the start, so each job can fill its own place, in whatever order they
  // end.
  std::vector<Json> heard(AllErrands().size());
  std::deque<Work> waiting;
  for (size_t i = 0; i < heard.size(); ++i) {
    const Errand& errand = AllErrands()[i];
    waiting.push_back(Sound(
        errand.name, [this, &errand] { return Overhear({&errand}, device.Path()); },
        [&heard, i](const Json& said) { heard[i] = said; }));
  }
  RunApart(jobs, waiting);

  std::vector<Damage> all;
  for (const auto& [name, text] : ServedFiles(engine::Content())) {
    for (const Spoiling& spoiling : SpoilingsOf({text}, withSingleFields)) all.push_back({name, spoiling});
  }
  for (const auto& [name, text] : FilesOnDevice(device.Path())) {
    for (const Spoiling& spoiling : SpoilingsOf({text}, false))
      all.push_back({Damage::kDevice + name, spoiling, &ErrandNamed("start")});
  }
  // A save with a wrong digest gives way, so only the game itself can have written what is wrong: a number
  // that has grown to its end.
  for (const Spoiling& spoiling : SpoilingsOf({SaveOnDevice(device.Path())}, withSingleFields)) {
    // HarmedWhole leaves a text as it is for Vast, so without single fields the save adds nothing
    // here.
    if (spoiling.harm == Harm::Vast && spoiling.field != Spoiling::kEverywhere)
      all.push_back({Damage::kSave, spoiling, &ErrandNamed("start")});
  }
  // The game meets it at the start, or else on the errand that asks most often: others do not every time.
  struct Place {
    Damage damage;
    size_t asked = 0;
  };
  std::map<std::string, Place> places;  // by the names of the damage
  for (size_t i = 0; i < heard.size(); ++i) {
    for (const auto& [command, answers] : heard[i].AsObject()) {
      std::set<std::string> texts;
      // The same answer given many times is examined once, while answers.Size() below still counts
      // each time.
      for (const Json& answer : answers.AsList()) texts.insert(answer.Text());
      for (const Spoiling& spoiling : SpoilingsOf(texts, withSingleFields)) {
        const Damage damage{command, spoiling, &AllErrands()[i]};
        Place& place = places[damage.Name()];
        // The first errand takes the place, and a later one needs more answers: after 2, one with
        // 5 takes over, another with 5 does not. Once "start" holds it, it stays.
        if (place.asked == 0 ||
            (place.damage.errand != &ErrandNamed("start") && place.asked < answers.Size()))
          place = {damage, answers.Size()};
      }
    }
  }
  for (const auto& [name, place] : places) all.push_back(place.damage);
  return all;
}

std::vector<std::string> Trials::UnaskedCommands() const {
  std::vector<std::string> unasked;
  std::vector<const Errand*> all;
  for (const Errand& errand : AllErrands()) all.push_back(&errand);
  std::deque<Work> waiting{Sound(
      "All errands", [&] { return Overhear(all, device.Path()); },
      [&](const Json& heard) {
        for (const auto& [command, answers] : heard.AsObject()) {
          // Just the empty entry that Overhear made from the routes.
          if (answers.Size() == 0) unasked.push_back(command);
        }
      },
      all.size())};
  RunApart(1, waiting);
  return unasked;
}

void Trials::Run(const std::vector<Trial>& all, const Listener& tell) const {
  std::deque<Work> waiting;
  // A std::function, as the work has to name itself to queue more of its kind. It refers to
  // waiting and tell, which last until RunApart returns.
  const std::function<Work(const Trial&, int32_t)> workOf = [&](const Trial& trial, int32_t tries) -> Work {
    const auto ended = [&, trial, tries](const std::string& failure, const Json& arrived) {
      const std::vector<Trial> again =
          failure.empty() ? Missed(trial, engine::Read<std::vector<std::string>>(arrived)) : Halves(trial);
      // Nothing has failed and nothing is left to split, yet less has arrived than was sent: a
      // single damage that did not show. It gets up to kTriesToMeet tries, and is told of after
      // the last.
      const bool isMissed = failure.empty() && again.empty() && CountDamage(trial) > arrived.Size();
      if (isMissed && tries < kTriesToMeet) return waiting.push_front(workOf(trial, tries + 1));
      // Told for a trial that is split as well, so a listener hears of a failure in the large
      // trial and again in the pieces that still fail.
      tell(trial, isMissed ? kNotArrived : failure);
      // In front, so that a failure is narrowed down before new trials begin.
      for (const Trial& each : again) waiting.push_front(workOf(each, 1));
    };
    return {[this, trial] { return Play(trial, device.Path(), progress); }, ended, trial.size()};
  };
  for (const Trial& trial : all) waiting.push_back(workOf(trial, 1));
  RunApart(jobs, waiting);
}

std::vector<Trial> Packed(const std::vector<Damage>& all, size_t rounds) {
  std::map<const Errand*, std::map<std::string, size_t>> counts;  // of what is in rounds already, by source
  std::map<const Errand*, Trial> byErrand;
  std::vector<Trial> packed;
  for (const Damage& damage : all) {
    // Fields of the save that follow each other share one round: 20 of them make a round of 16 and
    // one of 4.
    if (damage.source == Damage::kSave && !packed.empty() && packed.back()[0][0].source == Damage::kSave &&
        packed.back()[0].size() < kFieldsOfSave) {
      packed.back()[0].push_back(damage);
      continue;
    }
    if (damage.IsToDevice()) {  // each file may have to make up for another
      packed.push_back({{damage}});
      continue;
    }
    // Play runs the errand of the first damage in a round, so all in it must have the same one.
    Trial& trial = byErrand[damage.errand];
    // The next damage of a source goes one round further, so no round has two of one source, where
    // one could hide the other. Three for one file and one for another make rounds of 2, 1 and 1.
    const size_t index = counts[damage.errand][damage.source]++;
    // The index grows by one at a time, so it is at most the size, and one new round is enough.
    if (index == trial.size()) trial.emplace_back();
    trial[index].push_back(damage);
  }
  for (const auto& [errand, trial] : byErrand) {
    for (auto next = trial.begin(); next != trial.end();) {
      // Seven rounds cut by 3 make trials of 3, 3 and 1. With rounds at 0 next would not move, so
      // it has to be at least 1.
      const auto end = next + std::min(std::ssize(trial) - (next - trial.begin()), ptrdiff_t(rounds));
      packed.emplace_back(next, end);
      next = end;
    }
  }
  return packed;
}

}  // namespace app
