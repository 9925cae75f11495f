// exchanges [--jobs N] [NAME]
//
// Tries all exchanges with NAME in theirs. The pictures of the device from which something went wrong stay in
// build/exchanges: ./play --data PICTURE goes on from one.
#include <cstdio>
#include <filesystem>

#include "tests/exchanges/trial.h"

int main(int count, char** arguments) try {
  constexpr const char* kFolder = "build/exchanges";
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  std::string wanted;
  int32_t jobs = 1;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    argument == "--jobs" && i + 1 < count ? void(jobs = std::max(1, std::stoi(arguments[++i])))
                                          : void(wanted = argument);
  }
  std::vector<const app::Exchange*> exchanges;
  for (const app::Exchange& each : app::AllExchanges()) {
    if (std::string(each.name).find(wanted) != std::string::npos) exchanges.push_back(&each);
  }
  if (exchanges.empty()) throw std::runtime_error("No exchange has such a name");
  std::set<app::Trouble> troubles;
  for (const auto& [name, trouble] : EnumNames(app::Trouble())) troubles.insert(trouble);

  std::filesystem::remove_all(kFolder);
  const app::Verdict verdict = app::TryExchanges(exchanges, troubles, jobs, kFolder);
  std::printf("%zu exchanges in %d runs, %d failed\n", exchanges.size(), verdict.tried, verdict.failed);
  return verdict.failed > 0;
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
