/*
 * Does one of four jobs by its arguments: plays a seed's life, plays one that is killed again and
 * again, repeats a script, or sums up the scripts that were left. Lives are played in child
 * processes, so the parent outlives a crash and can print the command that repeats it. The script
 * links the jobs: Live has it written, Repeat plays it back, and Report reads the player's notes
 * in it. The exit code is 0 for success, 1 for a failure and 2 for arguments that fit no job.
 */
#include <chrono>
#include <cstdio>
#include <filesystem>

#include "app/testing/screen_kinds.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/scene/templates.h"
#include "tests/screens/sample.h"
#include "tests/soak/child.h"
#include "tests/soak/kills.h"
#include "tests/soak/restless_player.h"

namespace {

using namespace app;
using namespace engine;

const std::string kScripts = "build/soak/";

// A text that ends in a line break gives an empty last piece, which Live leaves out of its count.
std::vector<std::string> LinesOf(const std::string& path) {
  const std::optional<std::string> text = ReadFile(path);
  if (!text) throw std::runtime_error("There is no script " + path);
  return Split(*text, "\n");
}

bool Live(uint64_t seed, int32_t steps) {
  const std::string script = Format("{0}seed_{1}.txt", kScripts, seed), kind = RestlessPlayer::KindOf(seed);
  const TemporaryFolder data;  // a child that crashes would leave its own behind
  const int status = RunInChild([&] {
    ScriptedGame game({.script = script, .data = data.Path()});
    game.Play(Format("begin {0} {1}", kind, seed));
    RestlessPlayer(game, seed).Play(steps);
  });
  // printf returns how many characters it has printed, which counts as true.
  if (status == 0) return std::printf("ok seed %d, a %s player\n", int(seed), kind.c_str());
  // The script ends with the line that the child was playing when it died.
  const std::vector<std::string> lines = LinesOf(script);
  std::printf("FAILED seed %d. This repeats it: ./check soak --script %s\nIts %zu lines end in\n", int(seed),
              script.c_str(), lines.size() - 1);
  for (const std::string& line : std::span(lines).last(std::min<size_t>(lines.size(), 12)))
    std::printf("  %.200s\n", line.c_str());
  return false;
}

bool Repeat(const std::string& script) {
  const TemporaryFolder data;
  return 0 == RunInChild([&] {
           // Read in the child, so that a missing script is printed and counted as a failure like
           // whatever else is thrown there.
           const std::vector<std::string> lines = LinesOf(script);
           // Pictures are loaded just for scripts that take a screenshot; the rest get blank
           // sprites.
           auto looks = [](const std::string& line) { return line.starts_with("screenshot"); };
           ScriptedGame game({.data = data.Path(),
                              .hasPictures = std::ranges::any_of(lines, looks),
                              .beforeStart = [] { The<Log>().ShowOnConsole(LogLevel::Warning); }});
           for (const std::string& line : lines) game.Play(line);
         });
}

// Those that have a sample, by what the restless player notes of them.
std::map<std::string, std::string> AllScreens() {
  PlayedGame game;
  std::map<std::string, std::string> screens;
  for (const auto& [name, sample] : AllSamples()) {
    const auto source = The<Assets<Template>>().LoadNow(sample.screen);
    for (const Json& component : source->tree["components"].AsList()) {
      // The key has to be spelt as Look notes a screen, the object's name and then the type's, or
      // Report would not find it among the lives.
      const std::string& type = component["type"].Text();
      if (MakesAScreen(*The<ComponentTypes>().Find(type)->make()))
        screens[source->tree["name"].Text() + " " + type] = sample.screen;
    }
  }
  return screens;
}

// Of all scripts that were left.
void Report() {
  std::map<std::string, int32_t> lives;  // in which a screen was seen
  int32_t seeds = 0, steps = 0;
  for (const std::string& name : ListFiles(kScripts)) {
    if (!name.starts_with("seed_")) continue;
    int32_t taken = 0;
    for (const std::string& line : LinesOf(kScripts + name)) {
      // The player notes a screen once in a life, so this counts lives and not visits.
      if (line.starts_with(RestlessPlayer::kSees)) ++lives[line.substr(RestlessPlayer::kSees.size())];
      // The notes hold running totals, so the last one stands: 400 and then 750 make 750.
      if (line.starts_with(RestlessPlayer::kSteps))
        taken = std::stoi(line.substr(RestlessPlayer::kSteps.size()));
    }
    ++seeds;
    steps += taken;
  }
  std::vector<std::string> seen, unseen;
  for (const auto& [note, screen] : AllScreens())
    lives.contains(note) ? seen.push_back(Format("{0} ({1})", screen, lives[note]))
                         : unseen.push_back(screen);
  std::printf("\n%zu screens seen, in so many lives: %s\n\n%zu not seen: %s\n\n%d steps on %d seeds\n",
              seen.size(), Join(seen, ", ").c_str(), unseen.size(), Join(unseen, ", ").c_str(), steps, seeds);
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  std::filesystem::create_directories(kScripts);
  if (words.size() == 4 && words[0] == "--seed") {
    const uint64_t seed = std::strtoull(words[1].c_str(), nullptr, 10);
    const int32_t number = std::atoi(words[3].c_str());
    if (words[2] == "--steps") return Live(seed, number) ? 0 : 1;
    if (words[2] == "--kills") return SurvivesKills(seed, number, kScripts) ? 0 : 1;
  }
  if (words.size() == 2 && words[0] == "--script") return Repeat(words[1]) ? 0 : 1;
  if (words.size() == 1 && words[0] == "--report") return Report(), 0;
  std::puts("soak --seed N --steps N | --seed N --kills N | --script FILE | --report");
  return 2;
}
