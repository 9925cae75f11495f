// exchanges [--jobs N] [--all] [NAME]
//
// Tries all exchanges with NAME in theirs, and all for which the player waits, like "waiting for the mine".
// The pictures of the device from which something went wrong stay in build/exchanges: ./play --data PICTURE
// goes on from one. The ways on which the player comes back to his game take turns; with --all each picture
// meets each of them, which takes three times as long.
#include <cstdio>
#include <filesystem>

#include "tests/exchanges/trial.h"

int main(int count, char** arguments) try {
  constexpr const char* kFolder = "build/exchanges";
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  std::string wanted;
  app::Plan plan{.folder = kFolder};
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    if (argument == "--all") {
      plan.isWhole = true;
    } else if (argument == "--jobs" && i + 1 < count) {
      plan.jobs = std::max(1, std::stoi(arguments[++i]));
    } else {
      wanted = argument;
    }
  }
  const auto isWanted = [&](const std::string& name) { return name.find(wanted) != std::string::npos; };
  for (const app::Exchange& each : app::AllExchanges()) {
    if (isWanted(each.name)) plan.exchanges.push_back(&each);
  }
  for (const app::Wait& each : app::AllWaits()) {
    if (isWanted("waiting for " + std::string(each.name))) plan.waits.push_back(&each);
  }
  if (plan.exchanges.empty() && plan.waits.empty()) throw std::runtime_error("Nothing has such a name");
  for (const auto& [name, trouble] : EnumNames(app::Trouble())) plan.troubles.insert(trouble);
  plan.ways = {app::Way::Straight, app::Way::Elsewhere, app::Way::Unheard};

  std::filesystem::remove_all(kFolder);
  const app::Verdict verdict = app::TryAll(plan);
  std::printf("%zu exchanges and %zu waits in %d runs, %d failed\n", plan.exchanges.size(), plan.waits.size(),
              verdict.tried, verdict.failed);
  return verdict.failed > 0;
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
