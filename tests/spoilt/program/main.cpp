// spoilt [--coarse] [--packed N] [--list] [--jobs N] [PATTERN]
//
// Spoils every downloaded file and every answer of the servers in turn, and plays the game each time.
//   --coarse    only as a whole, not also field by field
//   --packed N  N fields of every source in one trial; one that fails is halved until the culprit is alone
//   PATTERN     a regular expression for the names of the damage, as --list and failures print them
#include <cstdio>
#include <regex>

#include "engine/core/text.h"
#include "tests/spoilt/trial.h"

namespace {

struct Options {
  bool isCoarse = false, onlyLists = false;
  int32_t jobs = 1, packed = 0;
  std::regex wanted{""};
};

Options Parse(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    if (argument == "--coarse") {
      options.isCoarse = true;
    } else if (argument == "--list") {
      options.onlyLists = true;
    } else if ((argument == "--jobs" || argument == "--packed") && i + 1 < count) {
      (argument == "--jobs" ? options.jobs : options.packed) = std::max(1, std::stoi(arguments[++i]));
    } else {
      options.wanted = argument;
    }
  }
  return options;
}

void Tell(const app::Trial& trial, const std::string& failure) {
  for (const app::Damage& damage : trial)
    std::printf("FAILED %s (%s)\n", damage.Name().c_str(), damage.errand->name);
  std::printf("  %s\n", engine::Replace(failure, "\n", "\n  ").c_str());
}

// Returns how many have failed.
int Run(const app::Trials& trials, std::deque<app::Trial> waiting) {
  int played = 0, failed = 0;
  trials.Run(waiting, [&](const app::Trial& trial, const std::string& failure) {
    if (++played % 100 == 0) std::printf("%d trials played, %zu to go\n", played, waiting.size());
    if (failure.empty()) return;
    ++failed;
    if (trial.size() == 1) return Tell(trial, failure);
    std::printf("Halving %zu: %s\n", trial.size(), engine::Replace(failure, "\n", " ").c_str());
    const auto middle = trial.begin() + std::ssize(trial) / 2;
    waiting.emplace_front(middle, trial.end());
    waiting.emplace_front(trial.begin(), middle);
  });
  std::printf("%d trials played, %d failed\n", played, failed);
  return failed;
}

}  // namespace

int main(int count, char** arguments) try {
  const Options options = Parse(count, arguments);
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  app::Trials trials(options.jobs);
  std::vector<app::Damage> all = trials.FindAllDamage(!options.isCoarse);
  std::erase_if(all,
                [&](const app::Damage& each) { return !std::regex_search(each.Name(), options.wanted); });
  if (all.empty()) throw std::runtime_error("No damage has such a name");
  for (const std::string& command : trials.unasked) std::printf("No errand asks for %s\n", command.c_str());
  if (options.onlyLists) {
    for (const app::Damage& each : all) std::printf("%s (%s)\n", each.Name().c_str(), each.errand->name);
    return 0;
  }
  const std::vector<app::Trial> packs = app::Packed(all, size_t(options.packed));
  std::printf("%zu kinds of damage in %zu trials\n", all.size(), packs.size());
  return Run(trials, {packs.begin(), packs.end()}) > 0;
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
