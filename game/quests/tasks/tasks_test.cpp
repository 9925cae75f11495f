/*
 * Checks each kind of quest task through the real quest manager, with a made-up player behind it.
 * A test sets facts, offers tasks, raises game events and compares the progress labels. Types
 * appear as the raw numbers used in quest data, so the tests also pin the meaning of those numbers
 * and the shape of their arguments. Many tests restart the game in between to show what survives
 * in a save. A few build a single task on a bare TestHost, where the manager would only be in the
 * way.
 */
#include "game/quests/tasks/day_tasks.h"
#include "game/quests/tasks/task_kinds.h"
#include "game/quests/testing/quest_testing.h"

namespace Tovaru::Game::Quests {
namespace {

using engine::Json;
constexpr BattleType kStory = BattleType::None, kHard = BattleType::HardMode, kHell = BattleType::HellMode;

struct QuestTasks : QuestTest {
  // Asking for the quests at once makes them start with the facts as they are now; what a test
  // changes afterwards counts as happening later.
  void Start(std::vector<TriggerData> tasks) {
    Offer(OneTime, std::move(tasks));
    Quests();
  }
  // The facts change before the event goes out, so a task that asks the host and one that reads
  // the event see the same level.
  void Raise(const UnitPropertyKey& property, int32_t level,
             const UnitPropertyCategoryKey& category = "attack") {
    facts.properties[property] = {level, 100};
    UpgradeMetaPropertyEventModule::OnEvent(property, level, category);
  }
};

// Every kind hears all of one session, and has to pick out what is its own.
TEST_F(QuestTasks, EachKindCountsItsOwnAndKeepsItOverARestart) {
  // The first number in count is the target. A 9 after it is a battle limit that the three battles
  // below never use up, and a last 2 or 3 picks hard or hell mode.
  const struct {
    int type;
    const char *count, *label;
  } cases[] = {
      {1, "[3]", "0/3"},
      {2, "[900]", "63/900"},
      {3, "[[900, 9]]", "63/900"},
      {18, "[900]", "42/900"},
      {11, "[[900, 9]]", "42/900"},
      {23, "[[900, 2]]", "12/900"},
      {29, "[[900, 9, 2]]", "12/900"},
      {27, "[[900, 2]]", "8/900"},
      {28, "[[900, 9, 2]]", "8/900"},
      {24, "[[20, 3]]", "7/20"},
      {26, "[[20, 3]]", "2/20"},
      {25, "[[20, 9, 3]]", "2/20"},
      {30, "[[5, 2]]", "4/6"},
      {20, "[1500]", "100/1.5k"},
      {4, "[[1500, 9]]", "100/1.5k"},
      {19, "[900]", "30/900"},
      {5, "[[900, 9]]", "30/900"},
      {6, "[900]", "12/900"},
      {7, "[900]", "112/900"},
      {8, "[3]", "1/3"},
      {16, "[3]", "2/3"},
      {9, "[9]", "3/9"},
      {15, R"([[9, "attack"]])", "2/9"},
      {10, R"([["damage", 9]])", "5/9"},
      {14, R"([["attack", "bows"]])", "1/1"},
      {17, "[9]", "1/9"},
  };
  std::vector<TriggerData> tasks;
  // The type doubles as the task's id, by which Label finds it again, so a type can stand in the
  // table only once.
  for (const auto& each : cases) tasks.push_back(Task(std::to_string(each.type), each.type, each.count));
  Start(tasks);

  int32_t kills = 1;
  // Each kill event is twice the one before: 1 and 2 in story, 4 and 8 in hard, 16 and 32 in hell,
  // bosses second. A sum thus shows which events were counted: 63 is all of them, 42 is the bosses
  // (2 + 8 + 32), 12 is hard mode (4 + 8) and 8 is its bosses alone.
  for (BattleType mode : {kStory, kHard, kHell}) {
    for (bool bosses : {false, true}) Kill(std::exchange(kills, kills * 2), bosses, mode);
  }
  // Waves are numbered from zero, so wave 6 makes the best result 7, while the total counts the
  // two events and gives 2. The hard mode wave after them must change neither.
  for (int32_t wave : {6, 2}) CompleteWaveEventModule::OnEvent(wave, kHell);
  CompleteWaveEventModule::OnEvent(15, kHard);
  // Only the first of these moves type 30: a win in hard mode at location 3 shows as 4, and the
  // target 5 as 6. The second is a defeat and the third is in another mode.
  EndBattleEventModule::OnEvent(true, kHard, 3);
  EndBattleEventModule::OnEvent(false, kHard, 4);
  EndBattleEventModule::OnEvent(true, kStory, 5);
  // Outside a battle the kills and the wave below are ignored, while currency still counts.
  facts.isBattle = false;
  Kill(100, true, kHard);
  CompleteWaveEventModule::OnEvent(18, kHell);
  TakeBattleAdsCurrencyEventModule::OnEvent(CurrencyType::Soft, 100);
  TakeBattleAdsCurrencyEventModule::OnEvent(CurrencyType::Battle, 30);
  TakeBattleAdsCurrencyEventModule::OnEvent(CurrencyType::Hard, 5);
  // The fraction is kept while adding and cut for display: the mine alone shows 12, and with the
  // 100 from battles 112.5 shows as 112.
  TakeCurrencyMineEventModule::OnEvent(CurrencyType::Soft, 12.5);
  ViewAdsEventModule::OnEvent();
  for (int i = 0; i < 2; ++i) UpgradeLabPropertyEventModule::OnEvent();
  Raise("damage", 5);
  Raise("range", 8);
  Raise("health", 7, "defence");
  UpgradeMetaCategoryEventModule::OnEvent("bows", {}, 1, "attack");
  UpgradeHeroEventModule::OnEvent(6);

  // The first pass reads the live tasks, the second the same tasks after they were saved and
  // loaded.
  for (int run = 0; run < 2; ++run) {
    for (const auto& each : cases) EXPECT_EQ(Label(std::to_string(each.type)), each.label) << each.type;
    Restart();
  }
}

TEST_F(QuestTasks, ALimitFailsAtTheEndOfTheBattleThatItsKindNames) {
  // At 2 kills a battle none of the targets of 10 is met within the limit. The task "reached" gets
  // its 2 kills in the first battle, so it must stay out of the failures.
  Start({Task("story", 3, "[[10, 3]]"), Task("hard", 29, "[[10, 3, 2]]"), Task("gold", 4, "[[10, 3]]"),
         Task("reached", 3, "[[2, 1]]")});
  std::map<std::string, int> failedAt;
  int battle = 0;
  // The subscription has to be held for as long as failures are to be heard. The handler reads
  // battle by reference, which is why the counter is declared outside the loop.
  const auto listening = Quests().OnFailPhase().Subscribe(
      [&](QuestPeriodType, Quest& quest) { failedAt[quest.Tasks().Triggers()[0]->Id()] = battle; });
  for (battle = 1; battle <= 4; ++battle) {
    Kill(2, false, kHard);
    EndBattleEventModule::OnEvent(false, kHard, 9);
  }
  // With the same limit of 3, types 3 and 4 fail when a fourth battle ends, but type 29 already at
  // the end of the third.
  EXPECT_EQ(failedAt, (std::map<std::string, int>{{"story", 4}, {"gold", 4}, {"hard", 3}}));
  // A failed task starts again from zero. "story" failed in battle 4 and has this one kill; "hard"
  // failed in battle 3 and has the 2 kills of battle 4 as well.
  Kill(1, false, kHard);
  EXPECT_EQ(Label("story") + " " + Label("hard"), "1/10 3/10");
}

TEST_F(QuestTasks, EarlierLocationsCountNeitherKillsNorBattles) {
  // The location at the start of the task sets the bound, and moving on to 6 does not raise it. A
  // kill at 4 counts, the two at 3 do not. With a limit of 0 a counted battle end would fail the
  // task and clear the label, so 1/10 also shows that the battle at 3 was passed over.
  facts.nextLocation = 4;
  Start({Task("a", 3, "[[10, 0]]")});
  facts.nextLocation = 6;
  facts.battleLocation = 4;
  Kill(1);
  facts.battleLocation = 3;
  Kill(2);
  EndBattleEventModule::OnEvent(true, kStory, 3);
  EXPECT_EQ(Label("a"), "1/10");
}

TEST_F(QuestTasks, ArgumentsOfAnotherShapeAreSkipped) {
  using namespace EventArgsKeys;
  Start({Task("kill", 23, "[[90, 2]]"), Task("gold", 20, "[900]")});
  // Of the counts, 4 replaces 9 and the 64-bit 7 is passed over for its type. The hard mode
  // argument is enough for a match although hell follows it.
  Quests().ExecuteQuests(true, EventKeys::killEnemy,
                         {{KillEnemy::count, 9},
                          {KillEnemy::count, 4},
                          {KillEnemy::count, int64_t(7)},
                          {KillEnemy::battleMode, kHard},
                          {KillEnemy::battleMode, kHell}});
  auto gold = [](double amount) { return CurrencyTaken{CurrencyType::Soft, amount}; };
  const EventArgsKey& money = TakeBattleCurrency::currencyValue;
  // Amounts under the same key add up, 50 + 25 = 75. A bare number, a NaN and a value under a
  // foreign key add nothing.
  Quests().ExecuteQuests(
      true, EventKeys::takeBattleCurrency,
      {{money, gold(50)}, {money, gold(25)}, {money, 3}, {money, gold(NAN)}, {"x", gold(1)}});
  EXPECT_EQ(Label("kill") + " " + Label("gold"), "4/90 75/900");
}

TEST_F(QuestTasks, RecordsAreClimbedBackToButAddedOnlyOnce) {
  facts.hellRecord = 7;
  facts.lastHardLocation = 1;
  facts.bestHero = 3;
  Start({Task("best", 24, "[[9, 3]]"), Task("total", 26, "[[10, 3]]"), Task("hard", 30, "[[5, 2]]"),
         Task("hero", 17, "[5]")});
  auto labels = [&] {
    return Label("best") + " " + Label("total") + " " + Label("hard") + " " + Label("hero");
  };
  Restart();
  // The total took over the record of 7 when it started, and the restart must not add it again and
  // make 14. Location 1 shows as 2 because locations count from zero.
  EXPECT_EQ(labels(), "7/9 7/10 2/6 3/5");
  // A reset clears the total for good, since its 7 came from a single addition. The other three
  // read their record anew and climb straight back.
  Quests().ForceResetAllQuests();
  EXPECT_EQ(labels(), "7/9 0/10 2/6 3/5");
}

TEST_F(QuestTasks, ATaskForADayIsNotDoneByAnOlderRecord) {
  facts.hellRecord = 7;
  // The same record would complete both tasks if they were feats; for a daily quest it must not
  // count at all.
  Offer(Daily, {Task("best", 24, "[[5, 3]]"), Task("total", 26, "[[6, 3]]")});
  EXPECT_EQ(Label("best") + " " + Label("total"), "0/5 0/6");
}

// A player who has everything could not cause another event.
TEST_F(QuestTasks, WhatThePlayerHadBeforeCountsAtOnceAndInEveryPhase) {
  facts.properties["P"] = {6, 100};
  facts.openGroups = {"bows"};
  Start({Task("level", 10, R"([["P", 5], ["P", 8]])"),
         Task("group", 14, R"([["attack", "bows"], ["attack", "aim"]])", {1, 2})});
  auto labels = [&] { return Label("level") + " " + Label("group"); };
  // Level 6 is shown as no more than the target, 5/5. The next phase asks for 8 and shows the full
  // 6.
  EXPECT_EQ(labels(), "5/5 1/1");
  Take("level");
  Take("group");
  Quests().ExecuteAllQuests();
  EXPECT_EQ(labels(), "6/8 0/1");
  EXPECT_FALSE(IsDone("group"));
  Quests().ForceResetAllQuests();
  EXPECT_EQ(labels(), "5/5 1/1");
}

TEST_F(QuestTasks, WithoutAReadableTargetNothingIsPaid) {
  const std::vector<std::pair<int, const char*>> cases{
      {2, "[]"},     {2, "[-1]"},  {2, R"(["x"])"}, {2, "[null]"},      {2, "[[1, 2]]"}, {3, "[1]"},
      {8, "[1e19]"}, {12, "[-2]"}, {13, "[[]]"},    {10, "[[null,0]]"}, {14, "[1]"},     {30, "[[-1, 2]]"}};
  // "zero" takes index 0, so each case below gets its own index as its id. A target of 0 is
  // readable and complete at once, unlike the malformed ones.
  std::vector<TriggerData> tasks{Task("zero", 2, "[0]")};
  for (const auto& [type, count] : cases) tasks.push_back(Task(std::to_string(tasks.size()), type, count));
  Start(tasks);
  Kill(5);
  for (size_t i = 1; i < tasks.size(); ++i) {
    EXPECT_FALSE(IsDone(tasks[i].id)) << i;
    EXPECT_EQ(TaskOf(tasks[i].id).GetProgress(), 0) << i;
  }
  EXPECT_TRUE(IsDone("zero"));
  EXPECT_EQ(TaskOf("zero").GetProgress(), 1);
}

TEST(QuestParameters, WholeNumbersRoundHalvesToEven) {
  // Numbers round, with halves going to the even neighbour: 2.5 gives 2 and 3.5 gives 4. Text must
  // hold a whole number, so " -12 " is read and "1.5" gives 0. 3e9 does not fit 32 bits and gives
  // 0 too.
  const Json values = Json::Parse(R"([2.5, 3.5, "x", null, true, " -12 ", "1.5", 3e9, [1]])");
  std::vector<int32_t> read;
  for (const Json& value : values.AsList()) read.push_back(ConvertItem<int32_t>(value));
  EXPECT_THAT(read, testing::ElementsAre(2, 4, 0, 0, 1, -12, 0, 0, 0));
}

TEST_F(QuestTasks, OnlyWhatThePlayerCanStillDoIsPossible) {
  facts.properties = {{"a", {3, 5}}, {"b", {2, 5}}, {"top", {5, 5}}};
  facts.labLevels = 4;
  facts.openGroups = {"open"};
  const struct {
    int type;
    const char* count;
    bool isPossible;
  } inTurn[] = {{15, R"([[3, "attack"]])", true},
                {15, R"([[4, "attack"]])", false},
                {15, R"([[1, "magic"]])", false},
                {9, "[5]", true},
                {9, "[5]", true},
                {9, "[6]", false},
                {16, "[3]", true},
                {16, "[3]", true},
                {16, "[7]", false},
                {10, R"([["a", 4]])", true},
                {10, R"([["a", 3]])", false},
                {10, R"([["top", 9]])", false},
                {14, R"([["attack", "shut"]])", true},
                {14, R"([["attack", "open"]])", false},
                {23, "[[5, 1]]", false},
                {2, "[-1]", false}};
  TestHost host(facts);
  // Shared by all rows, so their order matters. "attack" has 2 + 3 + 0 = 5 levels left; the first
  // row claims 3 of them, and the 4 of the second no longer fit. Types 9 and 16 make no such
  // claim, so the same demand passes twice.
  TaskDemands demands;
  for (const auto& each : inTurn) {
    EXPECT_EQ(CreateProgressTrigger(Task("a", each.type, each.count), host, Daily)->IsPossible(demands),
              each.isPossible)
        << each.type << " " << each.count;
  }
}

TEST_F(QuestTasks, AReturnAfterMoreThanTwelveHoursIsOneDay) {
  Start({Task("a", 12, "[3, 5]")});
  for (const auto& [time, label] :
       {std::pair(1000, "0/3"), {44200, "0/3"}, {44201, "1/3"}, {649001, "2/3"}, {692202, "3/3"}}) {
    // The restart comes before the clock moves, so the game is left at the old time and entered
    // again at the new one. From 1000 to 44200 is exactly 43200 seconds and not enough; one second
    // more counts. The 604800 seconds to 649001 are a week, yet add a single day.
    Restart();
    facts.now = time;
    EXPECT_EQ(Label("a"), label) << time;
  }
  Take("a");
  // The days go on counting across phases; only the reset takes them back to zero.
  EXPECT_EQ(Label("a"), "3/5");
  Quests().ForceResetAllQuests();
  EXPECT_EQ(Label("a"), "0/3");
}

TEST_F(QuestTasks, AnAbsenceFailsARunOfDaysUnlessItsPhaseIsComplete) {
  facts.now = 5'000'000;
  Start({Task("a", 13, "[4, 6]")});  // two days, then three
  auto comeBackAfter = [&](int64_t seconds) {
    Restart();
    facts.now += seconds;
    return Label("a");
  };
  EXPECT_EQ(Label("a"), "0/2");
  // 129600 seconds, or 36 hours, is the longest absence a run survives; one second more and it
  // starts over. A return after exactly 12 hours counts here, unlike for type 12.
  EXPECT_EQ(comeBackAfter(129601), "0/2");
  EXPECT_EQ(comeBackAfter(129600), "1/2");
  EXPECT_EQ(comeBackAfter(43200), "2/2");
  // The phase is complete and waits for its reward, so even ten days away do not fail it.
  EXPECT_EQ(comeBackAfter(900000), "2/2");
  EXPECT_EQ(Take("a").size(), 1u);
  // The second phase counts from zero. When it fails, the task falls back to the first phase and
  // its target of 2.
  EXPECT_EQ(comeBackAfter(100000), "1/3");
  EXPECT_EQ(comeBackAfter(900000), "0/2");
  EXPECT_FALSE(IsDone("a"));
}

TEST_F(QuestTasks, OlderSavesOfDayTasksAreRead) {
  TestHost host(facts);
  facts.now = 1'000'000;
  const auto days = CreateProgressTrigger(Task("a", 12, "[9]"), host, OneTime);
  days->LoadSave(Json::Parse(R"({ "level": 0, "start_time": 900000 })"));
  EXPECT_EQ(days->GetProgressText(), "2/9");
  const auto run = CreateProgressTrigger(Task("a", 13, "[9]"), host, OneTime);
  run->LoadSave(Json::Parse(R"({ "level": 0, "start_time": 700000, "last_login": 700000 })"));
  EXPECT_EQ(run->Check(), TriggerTaskResult::Skip);
}

TEST_F(QuestTasks, MissedLoginDaysAreClaimedInARowOrFailTheEveryDayKind) {
  TestHost host(facts);
  const auto days = ProgressQuestsTrigger::Make<LoginIntoGameDayQuestTrigger>(Task("a", 0, "[5]"), host);
  const auto daily =
      ProgressQuestsTrigger::Make<LoginIntoGameEveryDayQuestTrigger>(Task("a", 0, "[5]"), host);
  int failures = 0;
  const auto listening = daily->OnFail().Subscribe([&] { ++failures; });
  for (auto* task : {days.get(), daily.get()}) {
    task->TryStart();
    task->OnEventTrigger({EventKeys::startApp, {}});
  }
  facts.now += 3 * 86400;
  EXPECT_TRUE(days->OnEventTrigger({}));
  EXPECT_FALSE(daily->OnEventTrigger({}));
  EXPECT_EQ(failures, 1);
  // Three days passed without a single login, and each can be claimed in turn. The fourth check
  // finds nothing left, and the save keeps the original start time.
  for (int claim = 0; claim < 3; ++claim) {
    EXPECT_EQ(days->Check(), TriggerTaskResult::Success);
    days->TryNextPhaseTask();
  }
  EXPECT_EQ(days->Check(), TriggerTaskResult::Skip);
  EXPECT_EQ(days->CreateSave(true), Json::Parse(R"({ "start_time": 1000, "takeReward": 3, "level": 3 })"));
}

}  // namespace
}  // namespace Tovaru::Game::Quests
