// exchanges [--jobs N] [--all] [NAME]
// exchanges --from PICTURE
//
// Tries all exchanges with NAME in theirs, and all for which the player waits, like "waiting for the mine".
// The ways on which he comes back to his game take turns; with --all each picture of his device meets each of
// them, which takes four times as long. The pictures from which something went wrong stay in
// build/exchanges: --from goes on from one again, on all ways, and so does ./play --data PICTURE.
#include <cstdio>
#include <filesystem>

#include "tests/exchanges/trial.h"

int main(int count, char** arguments) try {
  constexpr const char* kFolder = "build/exchanges";
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  std::string wanted;
  app::Plan plan{.ways = {}, .folder = kFolder};
  for (const auto& [name, trouble] : EnumNames(app::Trouble())) plan.troubles.insert(trouble);
  for (const auto& [name, way] : EnumNames(app::Way())) plan.ways.push_back(way);
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    if (argument == "--all") {
      plan.isWhole = true;
    } else if (argument == "--jobs") {
      plan.jobs = std::max(1, std::stoi(value)), ++i;
    } else if (argument == "--from") {
      plan.picture = value, ++i;
    } else {
      wanted = argument;
    }
  }
  plan.isWhole |= !plan.picture.empty();

  // Pictures lie in a folder with the name of what was tried.
  const auto isWanted = [&](const std::string& name, const std::string& folder) {
    return plan.picture.empty() ? name.find(wanted) != name.npos
                                : plan.picture.find("/" + folder + "/") != std::string::npos;
  };
  for (const app::Exchange& each : app::AllExchanges()) {
    if (isWanted(each.name, each.name)) plan.exchanges.push_back(&each);
  }
  for (const app::Wait& each : app::AllWaits()) {
    if (isWanted("waiting for " + std::string(each.name), "waits")) plan.waits.push_back(&each);
  }
  if (plan.exchanges.empty() && plan.waits.empty()) throw std::runtime_error("Nothing has such a name");

  if (plan.picture.empty()) std::filesystem::remove_all(kFolder);
  const app::Verdict verdict = app::TryAll(plan);
  std::printf("%zu exchanges and %zu waits in %d runs, %d failed\n", plan.exchanges.size(), plan.waits.size(),
              verdict.tried, verdict.failed);
  return verdict.failed > 0;
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
