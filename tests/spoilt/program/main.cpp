// spoilt [--coarse] [--rounds N] [--list] [--jobs N] [PATTERN]
//
// Spoils every downloaded file, every answer of the servers and what the device keeps in turn, and plays the
// game each time.
//   --coarse    only as a whole, not also field by field
//   --rounds N  so many fields of every source in one life of the player, one after the other
//   PATTERN     a regular expression for the names of the damage, as --list and failures print them
#include <cstdio>
#include <regex>

#include "engine/core/text.h"
#include "tests/spoilt/trial.h"

namespace {

struct Options {
  bool isCoarse = false, onlyLists = false;
  int32_t jobs = 1, rounds = 8;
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
    } else if ((argument == "--jobs" || argument == "--rounds") && i + 1 < count) {
      (argument == "--jobs" ? options.jobs : options.rounds) = std::max(1, std::stoi(arguments[++i]));
    } else {
      options.wanted = argument;
    }
  }
  return options;
}

// Returns how many have failed.
int Run(const app::Trials& trials, const std::vector<app::Trial>& all) {
  int played = 0, failed = 0;
  trials.Run(all, [&](const app::Trial& trial, const std::string& failure) {
    if (++played % 50 == 0) std::printf("%d trials played\n", played);
    if (failure.empty()) return;
    ++failed;
    const app::Damage &first = trial[0][0], &last = trial.back().back();
    std::printf("FAILED %s (%s)", first.Name().c_str(), first.errand->name);
    if (&first != &last) std::printf(" to %s", last.Name().c_str());
    std::printf("\n  %s\n", engine::Replace(failure, "\n", "\n  ").c_str());
  });
  std::printf("%d trials played, %d failed\n", played, failed);
  return failed;
}

}  // namespace

int main(int count, char** arguments) try {
  const Options options = Parse(count, arguments);
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  const app::Trials trials(options.jobs);
  const std::vector<std::string> unasked = trials.UnaskedCommands();
  for (const std::string& command : unasked) std::printf("No errand asks for %s\n", command.c_str());
  std::vector<app::Damage> all = trials.FindAllDamage(!options.isCoarse);
  std::erase_if(all,
                [&](const app::Damage& each) { return !std::regex_search(each.Name(), options.wanted); });
  if (all.empty()) throw std::runtime_error("No damage has such a name");
  if (options.onlyLists) {
    for (const app::Damage& each : all) std::printf("%s (%s)\n", each.Name().c_str(), each.errand->name);
    return 0;
  }
  const std::vector<app::Trial> packs = app::Packed(all, size_t(options.rounds));
  std::printf("%zu kinds of damage in %zu trials\n", all.size(), packs.size());
  return Run(trials, packs) > 0 || !unasked.empty();
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
