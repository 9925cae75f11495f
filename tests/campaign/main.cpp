#include <cstdio>

#include "tests/campaign/campaign.h"

namespace {

using app::Campaign;

void Print(const Campaign::Record& record) {
  std::puts("location  day  battles  defeats  length   gold in  gold out  crystals in  crystals out");
  for (size_t i = 0; i < record.stages.size() && record.stages[i].battles > 0; ++i) {
    const Campaign::Stage& stage = record.stages[i];
    std::printf("%8zu %4d %8d %8d %4d:%02d %9.0f %9.0f %12.0f %13.0f\n", i + 1, stage.dayWon, stage.battles,
                stage.defeats, int(stage.winSeconds) / 60, int(stage.winSeconds) % 60, stage.goldIn,
                stage.goldOut, stage.crystalsIn, stage.crystalsOut);
  }
  for (const auto& [id, day] : record.daysOfFinishedPasses)
    std::printf("Pass %d is finished on day %d.\n", id, day);
}

// What the game is tuned for. Says each aim that is missed.
bool ReachesTheAims(const Campaign::Record& record, bool shops) {
  bool reachesAll = true;
  auto aim = [&](bool isReached, const char* what) {
    if (!isReached) std::printf("MISSED: %s\n", what);
    reachesAll &= isReached;
  };
  const auto& stages = record.stages;
  const auto& sittings = record.sittings;
  if (!shops) {
    aim(stages[2].dayWon == 0, "who buys nothing does not pass the third location");
    return reachesAll;
  }
  auto allStages = [&](auto holds) { return std::all_of(stages.begin(), stages.end(), holds); };
  aim(stages[0].dayWon == 1 && stages[0].minutesPlayed <= 10, "the first location falls within 10 minutes");
  aim(stages[1].dayWon == 1, "the second location falls on the first day");
  aim(stages[0].winSeconds >= 60 && stages[1].winSeconds <= 180, "early battles last 1 to 3 minutes");
  aim(allStages([](const auto& stage) { return stage.winSeconds <= 600; }),
      "no battle lasts over 10 minutes");
  aim(allStages([](const auto& stage) { return stage.defeats <= 5; }), "at most 5 defeats in a row");
  aim(stages.back().dayWon >= 10 && stages.back().dayWon <= 25, "the story is won between day 10 and day 25");
  for (size_t i = 0; i < sittings.size(); ++i) {
    aim(i >= 6 || sittings[i].hasOpenedSomething, "something new opens in each of the first six sittings");
    aim(sittings[i].purchases > 0, "there is something to buy in every sitting");
  }
  return reachesAll;
}

}  // namespace

int main(int count, char** words) {
  Campaign::Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view word = words[i];
    const bool hasValue = i + 1 < count;
    if (word == "--seed" && hasValue) {
      options.seed = std::strtoull(words[++i], nullptr, 10);
    } else if (word == "--days" && hasValue) {
      options.days = std::atoi(words[++i]);
    } else if (word == "--content" && hasValue) {
      options.content = words[++i];
    } else if (word == "--miser") {
      options.shops = false;
    } else if (word == "--battles") {
      options.tellsBattles = true;
    } else {
      std::puts("campaign [--seed N] [--days N] [--content FOLDER] [--miser] [--battles]");
      return 2;
    }
  }
  const Campaign::Record record = Campaign(options).Play();
  std::printf("\nSeed %d%s\n", int(options.seed), options.shops ? "" : ", buying nothing in the hub");
  Print(record);
  return ReachesTheAims(record, options.shops) ? 0 : 1;
}
