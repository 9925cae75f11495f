/*
 * Plays the game without a person and judges whether it still meets its aims. main turns the
 * command line into options and runs one kind of check: a year, frame rates, fights, trials or, if
 * none of these is asked for, a whole campaign. The playing is done by the classes and functions
 * called from there; the code here prints their numbers as tables and compares them with fixed
 * limits. A missed limit prints a line with MISSED and the comparison goes on, so one run shows
 * them all. The verdict becomes the exit code: 0 when all is met, 1 when not, 2 for words it does
 * not understand.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "tests/campaign/campaign.h"
#include "tests/campaign/fights.h"
#include "tests/campaign/trials.h"
#include "tests/campaign/year.h"

namespace {

using app::Campaign;
using Tovaru::Game::QuestPeriodType;
using Aim = std::function<void(bool isReached, const char* what)>;

constexpr size_t kSittingsWithNews = 6;  // in each of the first, something new opens

double SumOf(const std::vector<Campaign::Stage>& stages, double Campaign::Stage::*amount) {
  double sum = 0;
  for (const Campaign::Stage& stage : stages) sum += stage.*amount;
  return sum;
}

// A period that is not in the record gives back the fresh sum. The test is needed because at()
// throws for a missing key.
Campaign::QuestCount SumOfQuests(const Campaign::Record& record, QuestPeriodType period) {
  Campaign::QuestCount sum;
  if (!record.quests.contains(period)) return sum;
  for (const auto& [id, count] : record.quests.at(period)) {
    sum.offered += count.offered;
    sum.finished += count.finished;
  }
  return sum;
}

void PrintQuests(const Campaign::Record& record) {
  for (const auto& [period, quests] : record.quests) {
    const auto [offered, finished] = SumOfQuests(record, period);
    // The enum's value is the index, so the names must stand in the enum's order, and a further
    // period in the record needs a name here first.
    constexpr const char* kPeriods[] = {"daily", "weekly", "monthly"};
    std::printf("%d of %d %s quests are finished.", finished, offered, kPeriods[size_t(period)]);
    for (const auto& [id, count] : quests) {
      if (count.finished == 0) std::printf(" Never %s.", id.c_str());
    }
    std::puts("");
  }
}

// The fraction is cut off before the split: 125.9 becomes 125 seconds, which is minute 2 and
// second 5.
std::string Minutes(double seconds) {
  return engine::Format("{0}:{1:00}", int32_t(seconds) / 60, int32_t(seconds) % 60);
}

// Both rows follow the order of the list, so the third day and the third number of defeats belong
// to the same place.
void PrintConquests(const char* where, const std::vector<Campaign::Conquest>& all) {
  std::printf("%s is won on the days", where);
  for (const Campaign::Conquest& each : all) std::printf(" %d", each.dayWon);
  std::printf(", after defeats:");
  for (const Campaign::Conquest& each : all) std::printf(" %d", each.defeats);
  std::puts("");
}

void Print(const Campaign::Record& record) {
  std::puts("location  day  battles  defeats  length  defeat   gold in  gold out  crystals in  crystals out");
  // The table ends at the first stage without a battle. Stages are indexed from 0 but printed from
  // 1.
  for (size_t i = 0; i < record.stages.size() && record.stages[i].battles > 0; ++i) {
    const Campaign::Stage& stage = record.stages[i];
    std::printf("%8zu %4d %8d %8d %7s %7s %9.0f %9.0f %12.0f %13.0f\n", i + 1, stage.dayWon, stage.battles,
                stage.defeats, Minutes(stage.winSeconds).c_str(), Minutes(stage.longestDefeat).c_str(),
                stage.goldIn, stage.goldOut, stage.crystalsIn, stage.crystalsOut);
  }
  PrintConquests("Hard mode", record.hard);
  PrintConquests("The clans' war", record.war);
  std::printf("Waves beaten in hell:");
  for (const Campaign::Sitting& sitting : record.sittings) {
    // A negative number means that the sitting has no result from hell; 0 is a result and is
    // printed.
    if (sitting.wavesInHell >= 0) std::printf(" %d", sitting.wavesInHell);
  }
  std::printf("\nNew in each sitting:");
  for (const Campaign::Sitting& sitting : record.sittings) std::printf(" %zu", sitting.opened.size());
  // Spells out sittings 2 to 6, or fewer if the record is shorter. The first one only has its
  // count in the row above.
  for (size_t i = 1; i < std::min(kSittingsWithNews, record.sittings.size()); ++i)
    std::printf("\n  in number %zu: %s", i + 1, engine::Join(record.sittings[i].opened, ", ").c_str());
  std::printf("\nPurchases in each sitting:");
  for (const Campaign::Sitting& sitting : record.sittings) std::printf(" %d", sitting.purchases);
  std::puts("");
  for (const auto& [id, day] : record.daysOfFinishedPasses)
    std::printf("Pass %d is finished on day %d.\n", id, day);
  PrintQuests(record);
}

// Hard mode, hell and the war are there for weeks, and never a wall.
void CheckOtherModes(const Campaign::Record& record, const Aim& aim) {
  // Day 0 stands for not won. The defeats alone would not do, as a place that was never tried has
  // none.
  auto isWon = [](const Campaign::Conquest& each) { return each.dayWon > 0 && each.defeats <= 5; };
  aim(std::ranges::all_of(record.hard, isWon), "who comes back later wins each hard location");
  aim(std::ranges::all_of(record.war, isWon), "each point of the clans' war can be won");
  // Reads the first and the last point directly, so the war must have at least one; all_of above
  // would be true for an empty list. A first point won on day 2 and a last one on day 5 just pass.
  aim(record.war[0].dayWon <= 2 && record.war.back().dayWon >= 5,
      "the war has points for the new and the old");
  std::vector<int32_t> hell;
  for (const Campaign::Sitting& sitting : record.sittings) {
    if (sitting.wavesInHell >= 0) hell.push_back(sitting.wavesInHell);
  }
  aim(!hell.empty() && hell[0] >= 2, "a newcomer to hell beats some waves");
  // The first result is the yardstick: after 2 waves there, some sitting must reach 6. The test
  // for an empty list has to come first, since neither hell[0] nor ranges::max may be used on one.
  aim(!hell.empty() && std::ranges::max(hell) >= 3 * hell[0], "who has grown gets much further in hell");
}

// What the game is tuned for. Says each aim that is missed.
bool ReachesTheAims(const Campaign::Record& record, bool shops) {
  bool reachesAll = true;
  // Holds reachesAll by reference: one miss makes it false, and no later success turns it back.
  const Aim aim = [&](bool isReached, const char* what) {
    if (!isReached) std::printf("MISSED: %s\n", what);
    reachesAll &= isReached;
  };
  const auto& stages = record.stages;
  const auto& sittings = record.sittings;
  // Without shopping a single aim counts, and it is turned round: the third location must still
  // stand. The aims below presume a player who spends.
  if (!shops) {
    aim(stages[2].dayWon == 0, "who buys nothing does not pass the third location");
    return reachesAll;
  }
  auto allStages = [&](auto holds) { return std::all_of(stages.begin(), stages.end(), holds); };
  aim(stages[0].defeats == 0, "the first battle is won");
  aim(stages[0].dayWon == 1 && stages[0].minutesPlayed <= 10, "the first location falls within 10 minutes");
  aim(stages[1].dayWon == 1, "the second location falls on the first day");
  // One side of each is tested: the first battle must not be too short, the second not too long.
  aim(stages[0].winSeconds >= 60 && stages[1].winSeconds <= 180, "early battles last 1 to 3 minutes");
  aim(allStages([](const auto& stage) { return std::max(stage.winSeconds, stage.longestDefeat) <= 600; }),
      "no battle lasts over 10 minutes");
  aim(allStages([](const auto& stage) { return stage.goldIn > 0 && stage.crystalsIn > 0; }),
      "each location brings gold and crystals");
  const double goldIn = SumOf(stages, &Campaign::Stage::goldIn);
  const double goldOut = SumOf(stages, &Campaign::Stage::goldOut);
  aim(goldOut >= goldIn * 0.8, "gold is worth spending");
  aim(allStages([](const auto& stage) { return stage.defeats <= 5; }), "at most 5 defeats in a row");
  aim(stages.back().dayWon >= 10 && stages.back().dayWon <= 25, "the story is won between day 10 and day 25");
  aim(record.daysOfFinishedPasses.size() >= 2, "the first pass and the gold madness are finished");
  // He does not look at his quests, and some ask for an ad or a certain mode.
  for (const QuestPeriodType period : {QuestPeriodType::Daily, QuestPeriodType::Weekly}) {
    // Strictly more than half must be finished: 4 of 6 pass, 3 of 6 do not, and neither would 0 of
    // 0.
    const auto [offered, finished] = SumOfQuests(record, period);
    aim(finished * 2 > offered, "most quests are finished on the way");
  }
  // From the seventh sitting on, the first of these two aims holds by itself, while the second is
  // asked of every sitting. A record with fewer than six is judged by those it has.
  for (size_t i = 0; i < sittings.size(); ++i) {
    aim(i >= kSittingsWithNews || !sittings[i].opened.empty(),
        "something new opens in each of the first six sittings");
    aim(sittings[i].couldBuy, "there is something to buy in every sitting");
  }
  CheckOtherModes(record, aim);
  return reachesAll;
}

// Having no trials is a failure, so that a mistyped name cannot pass for a good result.
bool AllAreWorthHaving(const std::vector<app::Trial>& trials) {
  if (trials.empty()) {
    std::puts("No property, hero or laboratory has such a name.");
    return false;
  }
  std::puts("\nat its best                          unhurt  holds   gold   iron");
  bool areAll = true;
  for (const app::Trial& trial : trials) {
    // Uselessness is tested first, so a trial with both faults is reported as useless.
    const char* fault = trial.IsUseless() ? "MISSED: it is useless"
                        : trial.winsAlone ? "MISSED: it wins alone"
                                          : "";
    std::printf("%-37s %5.2f %6.2f %6.2f %6.2f  %s\n", trial.name.c_str(), trial.calm, trial.strength,
                trial.gold, trial.iron, fault);
    areAll &= *fault == '\0';
  }
  return areAll;
}

bool AllFlow(const app::Delays& delays) {
  if (delays.battles == 0) {
    std::puts("No battle has such a name.");
    return false;
  }
  std::printf("\n%d battles, %d of them won\n", delays.battles, delays.victories);
  bool doAll = true;
  auto aim = [&](const char* what, const app::Delay& delay, double most) {
    // The limit itself still passes. The table rounds to whole seconds, so 15.3 is shown as 15 and
    // yet missed against a limit of 15.
    const bool isReached = delay.seconds <= most;
    std::printf("%-52s %4.0f s  %s(%s)\n", what, delay.seconds,
                isReached ? "" : "MISSED: ", delay.where.c_str());
    doAll &= isReached;
  };
  aim("enemies attack, and none of them is hurt", delays.unanswered, 15);
  aim("a hero or squire runs on the spot", delays.guardOnTheSpot, 15);
  aim("an enemy runs on the spot", delays.enemyOnTheSpot, 20);
  aim("from a wave's last spawn to its end, in won battles", delays.lastOnes, 100);
  for (const auto& [what, where] : delays.breaches)
    std::printf("MISSED: %s (%s)\n", what.c_str(), where.c_str());
  return doAll && delays.breaches.empty();
}

// The first trial is the yardstick, so its shots and strength must not be zero. If it has 200
// shots, 204 are +2% and agree, while 210 are +5% and do not. Strength may differ by up to 10%
// either way.
bool AgreeAllRates(const std::vector<app::RateTrial>& trials) {
  constexpr double kShots = 0.03, kStrength = 0.1;  // by how much they may differ
  std::puts("\nframes  speed  castle's shots  holds out against");
  bool doAll = true;
  for (const app::RateTrial& trial : trials) {
    const double shots = trial.shots / trials[0].shots - 1,
                 strength = trial.strength / trials[0].strength - 1;
    const bool agrees = std::abs(shots) <= kShots && std::abs(strength) <= kStrength;
    std::printf("%6d %6d %+14.1f%% %+17.1f%%  %s\n", trial.framesASecond, trial.speed, shots * 100,
                strength * 100, agrees ? "" : "MISSED: damage depends on the frame rate");
    doAll &= agrees;
  }
  return doAll;
}

bool MissesNothing(const app::Year::Options& options) {
  const app::Year::Gaps gaps = app::Year(options).Play();
  std::printf("\n%d days, %s\n", options.days,
              options.takesBreaks ? "with long breaks" : "each of them played");
  for (const auto& [what, gap] : gaps)
    std::printf("MISSED: %s, on %d days from day %d on\n", what.c_str(), gap.days, gap.firstDay);
  return gaps.empty();
}

// A played game tells the test framework of each error in its log.
int ExitCode(bool isWell) { return isWell && !testing::Test::HasFailure() ? 0 : 1; }

}  // namespace

int main(int count, char** words) {
  Campaign::Options options;
  // The optional tells whether a check was asked for at all; the name inside cannot, as it may be
  // left out.
  std::optional<std::string> trials, fights;
  std::optional<app::Year::Options> year;
  bool comparesRates = false;
  for (int i = 1; i < count; ++i) {
    const std::string_view word = words[i];
    // Keeps the next word from being read past the end. A last word "--seed" without its number
    // thus falls through to the usage text.
    const bool hasValue = i + 1 < count;
    if (word == "--seed" && hasValue) {
      options.seed = std::strtoull(words[++i], nullptr, 10);
    } else if (word == "--days" && hasValue) {
      options.days = std::atoi(words[++i]);
    } else if (word == "--content" && hasValue) {
      options.content = words[++i];
    } else if (word == "--trials" || word == "--fights") {
      (word == "--trials" ? trials : fights) = hasValue && words[i + 1][0] != '-' ? words[++i] : "";
    } else if (word == "--year" || word == "--breaks") {
      // Replaces the options as a whole, so the later of "--year" and "--breaks" wins, and days
      // given with the earlier one are dropped.
      year = {.takesBreaks = word == "--breaks"};
      // A word that starts with a dash is the next option and not a number of days, as in "--year
      // --seed 5".
      if (hasValue && words[i + 1][0] != '-') year->days = std::atoi(words[++i]);
    } else if (word == "--rates") {
      comparesRates = true;
    } else if (word == "--miser") {
      options.shops = false;
    } else if (word == "--battles") {
      options.tellsBattles = true;
    } else {
      std::puts(
          "campaign [--seed N] [--days N] [--content FOLDER] [--miser] [--battles] [--trials [NAME]]\n"
          "         [--fights [NAME]] [--rates] [--year [DAYS]] [--breaks [DAYS]]");
      return 2;
    }
  }
  // Seed and content are copied after all words are read, so they may stand before or after
  // "--year". The days are not: "--days" is for the campaign, and a year has its own.
  if (year) {
    year->seed = options.seed;
    year->content = options.content;
    return ExitCode(MissesNothing(*year));
  }
  // From here on the order decides: if several checks are asked for, the first one in this
  // sequence runs and the others are passed over.
  if (comparesRates) return ExitCode(AgreeAllRates(app::CompareRates(options.content)));
  if (fights) return ExitCode(AllFlow(app::WatchFights(options.content, *fights, options.tellsBattles)));
  if (trials) return ExitCode(AllAreWorthHaving(app::RunTrials(options.content, *trials)));
  const Campaign::Record record = Campaign(options).Play();
  std::printf("\nSeed %d%s\n", int(options.seed), options.shops ? "" : ", buying nothing in the hub");
  Print(record);
  return ExitCode(ReachesTheAims(record, options.shops));
}
