#pragma once
#include <set>

#include "app/testing/played_game.h"
#include "game/core/configs/quests_config.h"

namespace app {

// The simple player's way through the story, from a new save: three sittings of a quarter of an hour a day.
// After a defeat he earns elsewhere until his castle has grown, and tries again. Once a day he fights for his
// clan. After the story he goes on until hard mode is won too.
class Campaign {
 public:
  struct Options {
    uint64_t seed = 1;
    int32_t days = 30;  // then he gives up
    bool shops = true;  // in the hub
    bool tellsBattles = false;
    std::string content;  // instead of the game's own
  };
  // From the day on which a location is next, until it is won.
  struct Stage {
    int32_t dayWon = 0;                // 0: never
    double minutesPlayed = 0;          // since the new save, when it was won
    int32_t battles = 0, defeats = 0;  // the defeats at this location, which are all in a row
    double winSeconds = 0, longestDefeat = 0;
    double goldIn = 0, goldOut = 0, crystalsIn = 0, crystalsOut = 0;
  };
  struct Sitting {
    int32_t purchases = 0;
    std::vector<std::string> opened;
    bool couldBuy = false;     // something useful, also when he has saved up instead
    int32_t wavesInHell = -1;  // beaten there; -1: he has not been there
  };
  struct Conquest {  // of a hard location, or of a point of the clans' war
    int32_t dayWon = 0, defeats = 0;
  };
  struct QuestCount {
    int32_t offered = 0, finished = 0;
  };
  struct Record {
    std::vector<Stage> stages;
    std::vector<Conquest> hard, war;
    std::vector<Sitting> sittings;
    std::map<int32_t, int32_t> daysOfFinishedPasses;  // by their ids
    std::map<Tovaru::Game::QuestPeriodType, std::map<std::string, QuestCount>> quests;
  };

  explicit Campaign(Options options);
  Record Play();

 private:
  enum class Kind : int32_t { Story, Hard, Hell, Replay, War };
  void Sit();
  void WatchMoney();
  void WatchQuests();
  void VisitHub();
  Kind ChooseBattle() const;
  bool WantsWar() const;
  void Start(Kind kind, int32_t location);
  void Fight(Kind kind);
  Stage& CurrentStage();
  int32_t Day() const { return int32_t(record.sittings.size() + 2) / 3; }
  bool IsStoryWon() const { return record.stages.back().dayWon > 0; }
  bool IsOver() const { return IsStoryWon() && record.hard.back().dayWon > 0; }

  Options options;
  PlayedGame game;
  Record record;
  double secondsPlayed = 0;
  double goldSpent = 0, spentAtDefeat = 0, spentAtHardDefeat = 0;
  int32_t battlesSinceDefeat = 0;
  bool isWarFought = false;          // today
  std::set<std::string> questsSeen;  // each with the end of its period, and whether it was finished
  engine::Subscription money;
};

}  // namespace app
