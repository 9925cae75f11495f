/*
 * Plays the quests through a fixture that stands in for the game. Offer adds to the configuration,
 * Kill and PassAt bring events and time, and Take collects what a quest pays. Restart drops the
 * running quests, so the next access builds them again from the configuration and the save as they
 * are then. That is why a test may change either of them after a Restart. The clock, the location
 * and the payments are kept in facts, and the clock begins at 1000.
 */
#include "engine/core/random.h"
#include "game/quests/testing/quest_testing.h"
#include "game/quests/view/quest_view_model.h"

namespace Tovaru::Game::Quests {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;

using QuestRewards = QuestTest;
using QuestPeriods = QuestTest;
using QuestSaves = QuestTest;

TEST_F(QuestRewards, APhasePaysOnceAndItsSurplusGoesIntoTheNext) {
  Offer(Daily, {Task("a", 2, "[10, 25]", {100, 200})});
  // 6 and 7 kills make 13. The label stops at 10/10, and the 3 left over show as 3/25 in the next
  // phase, which 22 more fill.
  Kill(6);
  EXPECT_THAT(Take("a"), IsEmpty());
  Kill(7);
  EXPECT_EQ(Label("a"), "10/10");
  // A take from inside the payment has to be refused, or one phase could pay twice.
  facts.whilePaying = [&] { EXPECT_FALSE(Find("a").TryTakeRewards()); };
  EXPECT_THAT(Take("a"), ElementsAre(7, 100));
  EXPECT_THAT(Take("a"), IsEmpty());
  Restart();
  EXPECT_EQ(Label("a"), "3/25");
  Kill(22);
  EXPECT_THAT(Take("a"), ElementsAre(7, 200));
  Restart();
  EXPECT_FALSE(Find("a").IsActiveQuest());
  EXPECT_THAT(Take("a"), IsEmpty());
}

TEST_F(QuestRewards, TheLastPhasePaysWhatIsLeftAndAShortListRepeats) {
  Offer(Weekly, {Task("long", 2, "[1, 1, 1]", {1, 2, 3, 4}), Task("short", 2, "[1, 1, 1]", {1, 2})});
  // Three goals of 1 are met by these 3 kills alone. The first take leaves a surplus of 2 and the
  // second a surplus of 1.
  Kill(3);
  // With four rewards for three phases the last phase pays both 3 and 4. With two rewards the last
  // one is paid again.
  const std::vector<Amounts> longs{{1}, {2}, {3, 4}}, shorts{{1}, {2}, {2}};
  for (size_t phase = 0; phase < 3; ++phase) {
    EXPECT_EQ(QuestViewModel(Find("long")).GetRewards().size(), longs[phase].size());
    EXPECT_EQ(Take("long"), longs[phase]) << "the surplus fills the next phase at once";
    EXPECT_EQ(Take("short"), shorts[phase]);
  }
  EXPECT_FALSE(Find("long").IsActiveQuest());
}

TEST_F(QuestRewards, AnAchievementPaysOnceAndForAll) {
  Offer(OneTime, {Task("a", 2, "[1]", {5})});
  Kill(1);
  EXPECT_THAT(Take("a"), ElementsAre(5));
  // Even a very long time does not open an achievement again.
  PassAt(100'000'000);
  Kill(1);
  EXPECT_THAT(Take("a"), IsEmpty());
}

TEST_F(QuestRewards, AfterAFailurePaidPhasesAreWalkedThroughWithoutPay) {
  Offer(OneTime, {Task("a", 3, "[[2, 1], [5, 1]]", {10, 20})});
  Kill(2);
  Take("a");
  // The second phase allows 1 battle. Once that is used up without a kill, the quest falls back to
  // its first phase and shows 0/2.
  for (int i = 0; i < 2; ++i) EndBattleEventModule::OnEvent(true, BattleType::None, 9);
  EXPECT_EQ(Label("a"), "0/2");
  // 2 of the 3 kills pass the first phase, which was paid before, and 1 remains for the second. 4
  // more make 5, and only the 20 is paid.
  Kill(3);
  EXPECT_EQ(Label("a"), "1/5");
  Kill(4);
  EXPECT_THAT(Take("a"), ElementsAre(20));
}

TEST_F(QuestRewards, ACompletionIsToldOnceAndReportedOnlyWhenItIsNew) {
  Offer(OneTime, {Task("kill", 2, "[1]"), Task("days", 13, "[1]")});
  int told = 0;
  const auto listening = Quests().OnCompletePhase().Subscribe([&](QuestPeriodType, Quest&) { ++told; });
  Kill(1);
  PassAt(1001);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(facts.reports.size(), 1u);
  // The first restart finds the kill quest done in the save and completes the other one, which
  // makes 2 reports. The second restart finds both done and adds none.
  for (int start = 0; start < 2; ++start) {
    Restart();
    facts.now += 43200;
    EXPECT_TRUE(IsDone("kill") && IsDone("days"));
    EXPECT_EQ(facts.reports.size(), 2u);
  }
}

TEST_F(QuestPeriods, QuestsOpenWithTheirLocationAndStayOpen) {
  facts.nextLocation = 0;
  Offer(Weekly, {Task("a", 2, "[5]")});
  // This kill comes before the location is reached and is not made up for later, so the label
  // below still begins at 0.
  Kill(1);
  EXPECT_THAT(Running(Weekly), IsEmpty());
  facts.nextLocation = 1;
  PassAt(2000);
  // The week runs from the pass that found the quests open, not from the start of the game at
  // 1000.
  EXPECT_EQ(Find("a").GetEndTime(), 2000 + 604800);
  Restart();
  // The saved flag keeps the quests open, although the location alone would now close them.
  facts.nextLocation = 0;
  EXPECT_EQ(Label("a"), "0/5");
  EXPECT_THAT(Running(Weekly), ElementsAre("a"));
}

TEST_F(QuestPeriods, DailyQuestsAreThoseOfTheTwoHighestLocationsReached) {
  facts.nextLocation = 7;
  // The first one alone hears the start of the game, and must not have the draw to itself.
  Offer(Daily, {Task("six", 12, "[5]")}, 6);
  Offer(Daily, {Task("zero", 2, "[5]")}, 0);
  Offer(Daily, {Task("three", 8, "[5]")}, 3);
  Offer(Daily, {Task("nine", 18, "[5]")}, 9);
  // With location 7 reached, 6 and 3 are the two highest offered. 9 is still ahead and 0 is too
  // low.
  EXPECT_THAT(Running(Daily), ElementsAre("six", "three"));
  facts.nextLocation = 9;
  // Reaching 9 does not change the draw of the running day. Only the next day takes it in.
  Restart();
  EXPECT_THAT(Running(Daily), ElementsAre("six", "three"));
  PassAt(1000 + 86401);
  EXPECT_THAT(Running(Daily), ElementsAre("six", "nine"));
}

TEST_F(QuestPeriods, TheDailyDrawHasDifferentTypesThatCanBeDoneAndLastsOverARestart) {
  // Without this mode the task named hell cannot be done, so it must not turn up in any draw.
  facts.openModes.erase(BattleType::HellMode);
  Offer(Daily, {Task("a1", 2, "[5]"), Task("a2", 2, "[6]"), Task("b1", 7, "[5]"), Task("b2", 7, "[6]")});
  Offer(Daily, {Task("c1", 8, "[5]"), Task("c2", 8, "[6]"), Task("d", 18, "[5]"), Task("e", 6, "[5]"),
                Task("hell", 26, "[[5, 3]]")});
  std::set<std::string> seen;
  // There are five types that can be done and four places. Many seeds are tried so that each of
  // the eight possible quests is drawn at least once.
  for (int seed = 0; seed < 40; ++seed) {
    engine::The<engine::Random>().Seed(uint64_t(seed));
    Quests().ForceResetAllQuests();
    const Ids drawn = Running(Daily);
    std::set<char> types;
    // The first letter of an id stands for the type of its task, so four different letters mean
    // four different types.
    for (const std::string& id : drawn) types.insert(id[0]);
    EXPECT_EQ(drawn.size(), 4u);
    EXPECT_EQ(types.size(), 4u);
    seen.insert(drawn.begin(), drawn.end());
    Restart();
    EXPECT_EQ(Running(Daily), drawn);
  }
  EXPECT_THAT(seen, ElementsAre("a1", "a2", "b1", "b2", "c1", "c2", "d", "e"));
}

TEST_F(QuestPeriods, APeriodStartsOverAsAWholeAndItsNewQuestsCountAtOnce) {
  for (const auto& [period, length] : {std::pair(Daily, 86400), {Weekly, 604800}, {Monthly, 2592000}}) {
    Restart();
    config.dailyQuests = config.weeklyQuests = config.monthlyQuests = {};
    Offer(period, {Task("a", 2, "[5]"), Task("b", 18, "[5]")});
    const int64_t end = facts.now + length;
    Kill(2, true);
    Find("a").isProgressAlertShowed = true;
    Restart();
    // The second of the end still belongs to the old period. The new one begins with the next
    // second.
    PassAt(end);
    // These are two labels with nothing between them, 2/5 and 2/5.
    EXPECT_EQ(Label("a") + Label("b"), "2/52/5");
    EXPECT_TRUE(Find("a").isProgressAlertShowed);

    std::vector<QuestPeriodType> told;
    const auto listening =
        Quests().OnResetQuests().Subscribe([&](QuestPeriodType each) { told.push_back(each); });
    PassAt(end + 1);
    EXPECT_THAT(told, ElementsAre(period));
    // The new period is counted from the pass that noticed the end, so it does not begin at the
    // old end.
    EXPECT_EQ(Find("b").GetEndTime(), end + 1 + length);
    Kill(1, true);
    EXPECT_EQ(Label("a") + Label("b"), "1/51/5");
    EXPECT_FALSE(Find("a").isProgressAlertShowed);
  }
}

TEST_F(QuestPeriods, WhateverEndsOnePaysWhatWaitsInIt) {
  const std::pair<const char*, std::function<void()>> endings[]{
      {"the clock", [&] { PassAt(facts.now + 86401); }},
      {"the clock, heard by one of its tasks",
       [&] {
         // No pass comes between the end and the kill, so the event of the kill is what meets the
         // ended clock.
         facts.now += 86401;
         Kill(1);
       }},
      {"the clock, while the game was closed",
       [&] {
         Restart();
         // The time passes while nothing is running, and the first pass after the start has to
         // notice the end.
         facts.now += 86401;
         Quests();
       }},
      {"an ad", [&] { Quests().ResetQuestsByAds(Daily); }}};
  for (const auto& [name, end] : endings) {
    SCOPED_TRACE(name);
    Restart();
    config.dailyQuests.clear();
    Offer(Daily, {Task("a", 2, "[5, 5]", {100, 200}), Task("b", 18, "[50]", {900}),
                  Task("c", 3, "[[5, 3]]", {300})});
    // Besides the progress this clears the pause after an ad, without which the last ending could
    // be refused.
    Quests().ForceResetAllQuests();
    // 10 kills fill both phases of a, 5 each, and the goal of 5 of c. The 50 of b is not reached,
    // so its 900 must not be paid.
    Kill(10);
    facts.paid.clear();
    facts.paidLate.clear();
    end();
    EXPECT_THAT(facts.paid, ElementsAre(7, 100, 7, 200, 7, 300))
        << "with what was left over for the next phase";
    EXPECT_THAT(facts.paidLate, ElementsAre(100, 200, 300));
    EXPECT_FALSE(IsDone("a") || IsDone("c"));
  }
}

TEST_F(QuestPeriods, AReturnAfterTheEndIsNoDayOfTheOldPeriod) {
  constexpr int64_t kDay = 86400;
  for (const bool isClosed : {false, true}) {
    SCOPED_TRACE(isClosed);
    Restart();
    config.weeklyQuests.clear();
    Offer(Weekly, {Task("days", 12, "[6, 7]", {100, 200}), Task("run", 13, "[14]", {300})});
    Quests().ForceResetAllQuests();
    const int64_t end = Find("days").GetEndTime();
    // The goal of 14 of the second task is shown as 7, so six days bring it to 6/7.
    for (int day = 0; day < 6; ++day) PassAt(facts.now + kDay);
    EXPECT_EQ(Label("days") + " " + Label("run"), "6/6 6/7");
    facts.paidLate.clear();
    if (isClosed) Restart();
    // This is the seventh day, one second after the week has ended. If it still counted for the
    // old week, the second task would be full and pay 300 as well.
    PassAt(end + 1);
    EXPECT_THAT(facts.paidLate, ElementsAre(100));
    EXPECT_EQ(Label("days") + " " + Label("run"), "0/6 0/7");
  }
}

TEST_F(QuestPeriods, AnAdDrawsAgainWithinTheRunningPeriod) {
  // One quest of the twenty is drawn, so Running holds a single id before and after the ad.
  config.parameters.takeCountWeekly = 1;
  for (int i = 0; i < 20; ++i) Offer(Weekly, {Task("t" + std::to_string(i), 2, "[5]")});
  Kill(5);
  Take(Running(Weekly).at(0));
  PassAt(10000);
  EXPECT_TRUE(Quests().ResetQuestsByAds(Weekly));
  Restart();
  ASSERT_EQ(Running(Weekly).size(), 1u);
  EXPECT_EQ(Label(Running(Weekly)[0]), "0/5");
  // An ad changes the quests but not the clock, so the week still ends as counted from 1000.
  EXPECT_EQ(Find(Running(Weekly)[0]).GetEndTime(), 1000 + 604800);
  PassAt(13600);
  EXPECT_FALSE(Quests().ResetQuestsByAds(Weekly));
  // The pause of one period does not hold back another.
  EXPECT_TRUE(Quests().IsAvailableResetAds(Daily));
  EXPECT_FALSE(Quests().IsAvailableResetAds(OneTime));
  PassAt(13601);
  EXPECT_TRUE(Quests().ResetQuestsByAds(Weekly));
  Quests().ForceResetAllQuests();
  EXPECT_TRUE(Quests().IsAvailableResetAds(Weekly));
}

TEST_F(QuestPeriods, ASkipOfTimeMovesTheEndOnce) {
  Offer(Daily, {Task("a", 2, "[5]"), Task("b", 18, "[5]"), Task("c", 12, "[5]")});
  // All three quests hear this event and share one clock. The end must move by 3600 once, not
  // three times.
  Quests().ExecuteQuests(true, EventKeys::updateTotalTime,
                         {{EventArgsKeys::UpdateTotalTime::value, int64_t(3600)}});
  EXPECT_EQ(Find("a").GetEndTime(), 1000 + 86400 - 3600);
}

TEST_F(QuestSaves, AreWrittenInTheirFormat) {
  Offer(Daily, {Task("a", 3, "[[10, 3]]"), Task("b", 26, "[[5, 1]]")}, 0);
  Kill(4);
  // The ad wipes the 4 kills, so the save holds the 2 that follow. It also stores a pause up to
  // 1000 + 3600 = 4600.
  Quests().ResetQuestsByAds(Daily);
  Kill(2);
  Restart();
  const Json& main = save.root["quests_stte"]["main"];
  EXPECT_EQ(Json::Parse(main["ads_reset_info"].Text()), Json::Parse(R"({"Daily": 4600})"));
  EXPECT_TRUE(main["is_open_loc"].AsBool());
  EXPECT_EQ(main["quests"][0]["id"].Text(), "Daily_g0");
  const Json& quests = main["quests"][0]["quest"];
  EXPECT_EQ(quests["g0_a_progress"], Json::Parse(R"({
    "g0_M_available": { "at": { "sSrt": true } },
    "a_T_available": { "a_T_available_2": { "isTake": true, "array": ["g0_a_progress"] },
                       "a_T_available_1": { "isTake": true, "array": ["g0_a_progress"] } },
    "a_progress": { "a": { "kill_control": 2, "battle_control": 0, "level": 0, "loc_idx": 1 } },
    "g0_reset": { "g0_reset_1": { "end_time": 87400, "start_time": 1000 } },
    "g0_a_progress_rewCont": { "takeReward": -1 },
    "progress_alert_showed": false })"));
  // The times of the day are in the first quest of the group only, so the second has an empty
  // object.
  EXPECT_EQ(quests["g0_b_progress"]["g0_reset"], Json::Parse(R"({ "g0_reset_1": {} })"));
  EXPECT_EQ(quests["g0_b_progress"]["b_T_available"]["b_T_available_1"],
            Json::Parse(R"({ "isTake": false })"));
}

TEST_F(QuestSaves, SurviveAnOlderConfiguration) {
  Offer(OneTime, {Task("cut", 2, "[1, 2, 9]"), Task("gone", 2, "[50]")});
  Offer(OneTime, {Task("other", 2, "[50]")});
  // The first kill fills the goal of 1. Of the next 6, 2 fill the second goal and 4 go into the
  // third.
  for (int kills : {1, 6}) {
    Kill(kills);
    Take("cut");
  }
  Restart();
  const QuestsConfig whole = config;
  const Json before = save.root;

  config.achievementsQuests.clear();
  Offer(OneTime, {Task("cut", 2, "[1]")});
  // With its only phase paid, the quest is finished and the kills change nothing. The save must
  // come out the same, including the quests that are not configured.
  Kill(3);
  EXPECT_FALSE(Find("cut").IsActiveQuest());
  EXPECT_THAT(Take("cut"), IsEmpty());
  Restart();
  EXPECT_EQ(save.root, before);

  config = whole;
  EXPECT_EQ(Label("cut") + " " + Label("gone") + " " + Label("other"), "4/9 7/50 7/50");
}

TEST_F(QuestSaves, AQuestThatComesBackInALaterWeekBringsNothingOfItsOld) {
  Offer(Weekly, {Task("always", 2, "[50]")});
  Offer(Weekly, {Task("atTimes", 2, "[50]")});
  Kill(5);
  Restart();
  const QuestsConfig whole = config;
  // The second group is taken out while the week changes, so its 5 kills remain in the save only
  // until the new week is written.
  config.weeklyQuests.pop_back();
  PassAt(1000 + 604801);
  Kill(7);
  const int64_t end = Find("always").GetEndTime();
  Restart();
  config = whole;
  // The new week is still running, so 7 kills remain for the one quest, and the other begins at 0.
  PassAt(2000 + 604801);
  EXPECT_EQ(Label("always") + " " + Label("atTimes"), "7/50 0/50");
  EXPECT_EQ(Find("always").GetEndTime(), end);
}

TEST_F(QuestSaves, AFinishedQuestGoesOnWhenItGetsAnotherPhase) {
  Offer(OneTime, {Task("a", 2, "[2]")});
  // One of the 3 kills is left over. It is kept although there is no next phase, and counts once
  // the goal of 5 is added.
  Kill(3);
  Take("a");
  Restart();
  config.achievementsQuests[0].availableTriggers.tasks = {Task("a", 2, "[2, 5]")};
  EXPECT_EQ(Label("a"), "1/5");
  EXPECT_TRUE(Find("a").IsActiveQuest());
}

TEST_F(QuestSaves, ADailyDrawOfQuestsThatAreGoneIsMadeAgain) {
  Offer(Daily, {Task("old", 2, "[2]")});
  Quests();
  Restart();
  // The same quest still carries the old draw, but is not in it.
  Json& quests = save.root.At("quests_stte").At("main").At("quests").FindAt(0)->At("quest");
  // The draw is saved in both steps, so both have to name a quest that does not exist.
  for (const char* step : {"old_T_available_1", "old_T_available_2"}) {
    quests.At("g0_old_progress").At("old_T_available").At(step).Set("array", Json::List({"g0_x_progress"}));
  }
  EXPECT_THAT(Running(Daily), ElementsAre("old"));
}

TEST_F(QuestSaves, NoPeriodAndNoPauseIsLongerThanItMayBe) {
  Offer(Weekly, {Task("a", 2, "[5]")});
  Quests().ResetQuestsByAds(Weekly);
  Restart();
  Json& main = save.root.At("quests_stte").At("main");
  // Both values lie far in the future. Reading cuts the pause to 1000 + 3600 and the period to
  // 1000 + 604800.
  main.Set("ads_reset_info", R"({"Weekly": 9000000000})");
  Json& quest = main.At("quests").FindAt(0)->At("quest").At("g0_a_progress");
  quest.At("g0_reset").At("g0_reset_1").Set("end_time", 9'000'000'000);
  EXPECT_EQ(Find("a").GetEndTime(), 1000 + 604800);
  PassAt(1000 + 3601);
  EXPECT_TRUE(Quests().IsAvailableResetAds(Weekly));
}

TEST_F(QuestSaves, BadEntriesCostOnlyThemselves) {
  HaveSaved("quests_stte",
            R"({ "main": { "quests": [7, { "id": "OneTime_g0", "quest": [] }], "ads_reset_info": "{" } })");
  facts.nextLocation = 0;  // a save without the flag has its quests open
  Offer(OneTime, {Task("twin", 2, "[1]")});
  Offer(OneTime, {Task("none", 21, "[1]"), Task("good", 2, "[1]")});
  // Both groups now have the same id, so the later one replaces the first and twin is gone. The
  // task named none gets no quest, which leaves good.
  config.achievementsQuests[1].id = "g0";
  Kill(1);
  EXPECT_THAT(Running(OneTime), ElementsAre("good"));
  EXPECT_TRUE(IsDone("good"));
  EXPECT_TRUE(Quests().IsAvailableResetAds(Daily));
}

}  // namespace
}  // namespace Tovaru::Game::Quests
