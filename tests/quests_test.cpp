/*
 * Plays a whole game and checks its quests from outside: counted progress, payouts, draws, the end
 * of a day or week, and the texts and reward cells that show them. Most tests share a fixture that
 * starts a late player and waits for the home page. They look a quest up by its task, cause an
 * event through the mine, the upgrades, the heroes or a battle, and read back a label, an end time
 * or the currency held. Time passes either through a restart or through being away while the same
 * game keeps running. The helpers ask the current QuestsState at each call, so they also serve
 * after a restart.
 */
#include <gmock/gmock.h>

#include "app/testing/other_passes.h"
#include "app/testing/played_game.h"
#include "engine/data/assets.h"
#include "engine/data/translations.h"
#include "framework/time/time_module.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/time_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/quests/periods/period_names.h"
#include "game/quests/quests_manager.h"
#include "game/quests/quests_state.h"
#include "game/quests/tasks/task_kinds.h"
#include "game/quests/view/events_config.h"
#include "game/quests/view/quest_view_model.h"

namespace Tovaru::Game::Quests {
namespace {

using app::PlayedGame;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// The member game is declared last, but it is still built before the constructor's body runs, so
// each test that uses the fixture begins on the home page.
struct QuestsInTheGame : testing::Test {
  QuestsInTheGame() { game.WaitForHome(); }

  // Includes quests that are not drawn at the moment; callers that care ask IsActiveQuest
  // themselves.
  static std::vector<Quest*> All() {
    std::vector<Quest*> all;
    for (QuestPeriodType period : kPeriods) {
      for (Quest* quest : The<QuestsState>().QuestsByPeriod(period)) all.push_back(quest);
    }
    return all;
  }
  // Takes the task id without its ending: "pass_kill" finds the quest whose tasks are called
  // "pass_kill_progress". The first match wins, drawn or not. An unknown id throws, so a misspelt
  // task fails the test at once.
  static Quest& Find(const std::string& task) {
    for (Quest* quest : All()) {
      if (quest->Tasks().Id() == task + "_progress") return *quest;
    }
    throw std::logic_error("No quest has the task " + task);
  }
  // Reads the first trigger only, as text such as "1/30".
  static std::string Label(const std::string& task) {
    return Find(task).Tasks().Triggers()[0]->GetProgressText();
  }
  // Keeps the order of QuestsByPeriod, so comparing two results also compares the order of the
  // draw.
  static std::vector<std::string> Running(QuestPeriodType period) {
    std::vector<std::string> ids;
    for (const Quest* quest : The<QuestsState>().QuestsByPeriod(period)) {
      if (quest->IsActiveQuest()) ids.push_back(quest->Id());
    }
    return ids;
  }
  // Draws again and again, until the player has this one.
  static void Get(const std::string& task) {
    // Each round draws for all quests, not just this one, so call Get before making the progress a
    // test wants to measure. The limit of 200 turns a quest that is never drawn into a failure
    // instead of an endless loop.
    for (int i = 0; i < 200 && !Find(task).IsActiveQuest(); ++i) The<QuestsManager>().ForceResetAllQuests();
    ASSERT_TRUE(Find(task).IsActiveQuest()) << task;
  }
  static double Held(CurrencyType currency) { return The<MetaCurrencyManager>().GetCurrency(currency); }
  void Restart(double secondsAway) {
    game.Restart(secondsAway);
    game.WaitForHome();
  }

  PlayedGame game{{.player = TestPlayer::Late}};
};

// A plain TEST, because the fixture would start the late player. It borrows only the static All().
TEST(QuestsOfANewPlayer, AreClosed) {
  PlayedGame game;
  game.WaitForHome();
  EXPECT_FALSE(The<QuestsState>().IsOpenByLocation());
  for (const Quest* quest : QuestsInTheGame::All()) EXPECT_FALSE(quest->IsActiveQuest()) << quest->Id();
}

TEST_F(QuestsInTheGame, CountUpgradesPayAndLastOverARestart) {
  auto& upgrades = The<MetaUpgradeManager>();
  // Even rounds buy damage and odd ones health, so 11 rounds make 6 and 5. The quest counts both:
  // once its reward is taken, one upgrade is left over and shows as "1/30" toward the next goal.
  for (int i = 0; i < 11; ++i) ASSERT_TRUE(upgrades.GiveUpgrades(i % 2 ? "health" : "damage", 1));
  const double crystals = Held(CurrencyType::Hard);
  ASSERT_TRUE(Find("armourer_upgrade").TryTakeRewards());
  EXPECT_EQ(Held(CurrencyType::Hard), crystals + 5);
  const auto drawn = Running(QuestPeriodType::Daily);
  EXPECT_EQ(drawn.size(), 3u);
  const int64_t end = Find("pass_kill").GetEndTime();

  // An hour away must neither draw anew nor move the end of the day, so the ids and the end time
  // are compared with those noted before.
  Restart(app::kHour);
  EXPECT_EQ(Label("armourer_upgrade"), "1/30");
  EXPECT_EQ(Running(QuestPeriodType::Daily), drawn);
  EXPECT_EQ(Find("pass_kill").GetEndTime(), end);
}

TEST_F(QuestsInTheGame, HearOfTheMineNewGroupsAndHeroes) {
  Get("pass_mine");
  The<MineManager>().AddGold(40);
  const float gold = The<MineManager>().TakeReward(true);
  // Progress is a share of the goal of 600, so 60 gold would give 0.1. The check below that gold
  // is above 0 keeps this one from passing as 0 == 0.
  EXPECT_FLOAT_EQ(Find("pass_mine").Tasks().Triggers()[0]->GetProgress(), gold / 600);
  EXPECT_GT(gold, 0);

  The<MetaUpgradeManager>().UpgradeCategory("attack", true);
  EXPECT_TRUE(Find("architect_attack").IsAvailableTakeRewards());

  auto& heroes = The<HeroesState>();
  // Brings all open heroes down to level 1 and draws afresh before the upgrade. Holding 99 cards
  // must not complete the quest yet; only the upgrade itself does.
  for (const HeroSaveData& hero : heroes.HeroesOpen()) heroes.SetHeroLevel(hero.keyHero, 1);
  The<QuestsManager>().ForceResetAllQuests();
  heroes.SetCards("knight", 99);
  EXPECT_FALSE(Find("teacher_hero").IsAvailableTakeRewards());
  ASSERT_TRUE(The<HeroesManager>().UpgradeHero("knight"));
  EXPECT_TRUE(Find("teacher_hero").IsAvailableTakeRewards());
}

TEST_F(QuestsInTheGame, WithTwoEasyBattlesADayTheDailyOnesCompleteAPassInTime) {
  // Adds up the stages before the given level: level 1 gives 0, level 4 the first three stages.
  // Passing StageCount() + 1 therefore gives the points of the whole pass.
  const auto pointsBelow = [](const auto& pass, int32_t level) {
    int32_t sum = 0;
    for (const auto& stage : pass.GetStagesList().first(size_t(level - 1))) sum += stage.completionPoints;
    return sum;
  };
  // Points count within the current level, so the levels already passed are added. The total then
  // keeps growing over a level change, and two readings can be subtracted.
  const auto earned = [&, &pass = app::PassWithId(1)] {
    return pointsBelow(pass, pass.Level()) + pass.Points();
  };

  Get("pass_mine");
  const auto questsOfADay = int32_t(Running(QuestPeriodType::Daily).size());
  // The condition itself takes the reward, so the loop stops in the round in which the quest is
  // paid.
  for (int i = 0; i < 100 && !Find("pass_mine").TryTakeRewards(); ++i) {
    The<MineManager>().AddGold(40);
    The<MineManager>().TakeReward(true);
  }
  // The whole total is taken as the yield of one quest, which requires the pass to stand at zero
  // before it.
  const int32_t ofAQuest = earned();
  game.StartBattle(1);
  game.PlayBattle();
  // Every daily quest counts as much as the one just paid, and the battle just played counts
  // twice. With 3 quests, 10 points a quest and 5 a battle, that is 3 * 10 + 2 * 5 = 40.
  const int32_t ofADay = questsOfADay * ofAQuest + 2 * (earned() - ofAQuest);

  for (const int32_t id : {1, 3}) {
    auto& pass = app::PassWithId(id);
    pass.TriggerBattlePass();
    // A day that has begun still counts in full: 27.2 days left become 28.
    const double days = std::ceil(double(pass.GetSecondsToEnd()) / app::kDay);
    EXPECT_GE(days * ofADay, pointsBelow(pass, pass.StageCount() + 1)) << id;
  }
}

TEST_F(QuestsInTheGame, HearOfAllThatHappensInABattle) {
  // Takes the place of the quests' event receiver, notes each event and passes it on to the real
  // manager. Without passing it on, the labels checked at the end would stay where they were.
  // Events that carry no kill count add 0.
  struct Listener final : IQuestEvents {
    std::map<EventKey, int> heard;
    int kills = 0;
    void ExecuteQuests(bool isActiveQuest, const EventKey& key, const EventArgs& args) override {
      ++heard[key];
      kills += QuestEvent{key, args}.Last(EventArgsKeys::KillEnemy::count, 0);
      The<QuestsManager>().ExecuteQuests(isActiveQuest, key, args);
    }
  } listener;
  // Declared after the listener, so it is destroyed first and the offer does not outlive the
  // object it points to.
  const engine::Subscription offer = DI::Offer<IQuestEvents>(&listener);
  for (const char* property : {"damage", "health"}) The<MetaUpgradeManager>().GiveUpgrades(property, 20);
  Get("pass_gold");

  game.StartBattle(2);
  // Asking the map for a key not heard yet adds it with 0, so the condition also works before the
  // first event.
  game.driver->WaitUntil([&] { return listener.heard[EventKeys::completeWave] > 0; }, "the first wave", 300);
  game.CloseBattle();

  EXPECT_GT(listener.kills, 10);
  // The label stops at the goal: 12 kills read "12/50", 63 read "50/50".
  EXPECT_EQ(Label("slayer_kill"), std::to_string(std::min(listener.kills, 50)) + "/50");
  EXPECT_GT(Find("pass_gold").Tasks().Triggers()[0]->GetProgress(), 0);
  EXPECT_EQ(listener.heard[EventKeys::endBattle], 1);
}

TEST_F(QuestsInTheGame, ADayAwayEndsTheDailyQuestsOnly) {
  const int64_t week = Find("hunter_kill").GetEndTime();
  const auto weekly = Running(QuestPeriodType::Weekly);
  // The extra minute puts the return safely past the end of any daily period, while the weekly one
  // goes on.
  Restart(app::kDay + app::kMinute);
  // The new day is counted from the return, so its end lies a full day ahead; the margin of 10
  // allows for the time the restart takes.
  EXPECT_NEAR(double(Find("pass_kill").GetEndTime() - The<Chronometer::TimeModule>().TotalTime()), app::kDay,
              10);
  EXPECT_EQ(Running(QuestPeriodType::Daily).size(), 3u);
  EXPECT_EQ(Find("hunter_kill").GetEndTime(), week);
  EXPECT_EQ(Running(QuestPeriodType::Weekly), weekly);
  EXPECT_EQ(Label("faithful_days"), "1/3");
}

TEST_F(QuestsInTheGame, WhatADayHasEarnedIsPaidAndShownToWhoComesBackLater) {
  Get("pass_mine");
  // Raises the event directly with the full goal of 600, so the quest is complete, yet its reward
  // is not taken.
  TakeCurrencyMineEventModule::OnEvent(CurrencyType::Soft, 600);
  const double gold = Held(CurrencyType::Soft);
  Restart(3 * app::kDay);
  game.driver->WaitForText("Your rewards");
  EXPECT_EQ(game.driver->Text("Awards/Award"), "300");
  // Three days have gone by, but the reward is paid once: 300 on top of what was held.
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 300);
}

TEST_F(QuestsInTheGame, WhatADayHasEarnedIsShownAlsoToWhoStaysAtHome) {
  Get("pass_mine");
  TakeCurrencyMineEventModule::OnEvent(CurrencyType::Soft, 600);
  The<LateRewards>().TakeAll();  // of the draws before
  // No restart here: the day must end within the running game, which then shows the rewards by
  // itself.
  game.BeAway(app::kDay + app::kHour);
  game.driver->WaitForText("Your rewards");
  EXPECT_EQ(game.driver->Text("Awards/Award"), "300");
}

TEST_F(QuestsInTheGame, ADayEndsOnAnyPageButIsToldOfAtHome) {
  Get("pass_mine");
  TakeCurrencyMineEventModule::OnEvent(CurrencyType::Soft, 600);
  The<LateRewards>().TakeAll();  // of the draws before
  game.driver->Tap("CastleTab");
  game.driver->WaitFor("Castle/Page");
  game.BeAway(app::kDay + app::kHour);
  game.driver->Wait(3);
  // The end lies ahead again, so the new day has begun on the castle page, while the rewards wait
  // for the home page.
  EXPECT_GT(Find("pass_kill").GetEndTime(), The<Chronometer::TimeModule>().TotalTime());
  EXPECT_FALSE(game.driver->SeesText("Your rewards"));
  game.driver->Tap("Castle/Page/TabBar/Tabs/BattleTab");
  game.driver->WaitForText("Your rewards");
}

TEST_F(QuestsInTheGame, ADayThatIsOverDuringABattleEndsAfterIt) {
  game.StartBattle(1);
  The<BattleManager>().SetPauseState(true);
  game.BeAway(app::kDay + app::kHour);
  game.driver->Wait(3);
  // Still the old end, now in the past: the battle holds the change of day back until it is
  // closed.
  EXPECT_LT(Find("pass_kill").GetEndTime(), The<Chronometer::TimeModule>().TotalTime());
  game.CloseBattle();
  EXPECT_GT(Find("pass_kill").GetEndTime(), The<Chronometer::TimeModule>().TotalTime());
}

TEST_F(QuestsInTheGame, TheyAskForTheHardModeFromTheDayOnWhichItOpens) {
  const int32_t needed = The<HardModeConfig>().openLocation;
  // Tries both sides of the border: one location short keeps the mode closed, the exact number
  // opens it.
  for (const int32_t passed : {needed - 1, needed}) {
    The<ActivitiesState>().Storyline().SetPassedLocation(passed, true);
    EXPECT_EQ(The<QuestsState>().Host().IsAvailableBattleMode(BattleType::HardMode), passed == needed);
  }
}

TEST_F(QuestsInTheGame, EveryTypeOccursAndHasItsDescriptionInBothLanguages) {
  std::set<int> types;
  for (const Quest* quest : All()) {
    const ProgressQuestsTrigger& task = *quest->Tasks().Triggers().at(0);
    types.insert(int(task.TriggerType()));
    for (const char* language : {"en", "ru"}) {
      // At least ten characters, without underscores or braces, which would give away an
      // untranslated key or an unfilled placeholder. The double space looked for below is what an
      // empty name leaves between two words.
      EXPECT_THAT(task.GetDescription(language), testing::MatchesRegex("[^_{}]{10,}")) << quest->Id();
      EXPECT_THAT(task.GetDescription(language), Not(HasSubstr("  "))) << "a name is missing";
    }
  }
  EXPECT_EQ(types.size(), 27u);
}

TEST_F(QuestsInTheGame, DescriptionsKnowOneFromSeveral) {
  // Each case holds part of a task's JSON, a language and the expected end of the text. Russian
  // needs more than a check for 1, as 21 also takes the singular form.
  const std::tuple<const char*, const char*, const char*> cases[]{
      {R"("quest_type": 2, "count": [1])", "en", "defeat 1 enemy"},
      {R"("quest_type": 2, "count": [21])", "ru", "победите 21 врага"},
      {R"("quest_type": 3, "count": [[1, 2]])", "en", "defeat 1 enemy within 2 battles"},
      {R"("quest_type": 18, "count": [1])", "ru", "победите 1 босса"},
      {R"("quest_type": 11, "count": [[1, 3]])", "en", "defeat 1 boss within 3 battles"},
      {R"("quest_type": 10, "count": [["damage", 1]])", "en", "Damage: buy 1 upgrade"}};
  for (const auto& [task, language, end] : cases) {
    // Doubled braces stand for single ones in the format, so the first case becomes { "id":
    // "first", "quest_type": 2, "count": [1] }.
    const auto data =
        engine::Read<TriggerData>(engine::Json::Parse(engine::Format(R"({{ "id": "first", {0} }})", task)));
    EXPECT_THAT(CreateProgressTrigger(data, The<QuestsState>().Host(), QuestPeriodType::Daily)
                    ->GetDescription(language),
                testing::EndsWith(end));
  }
}

TEST_F(QuestsInTheGame, DescriptionsNumberTheLocationsAsTheHomePageDoes) {
  const size_t last = The<ActivitiesState>().Storyline().Locations().size();
  // The upper number equals the count of locations, so the numbering starts at 1 and not at 0.
  EXPECT_EQ(QuestViewModel(Find("slayer_kill")).GetDescription(),
            "Locations 3–" + std::to_string(last) + ": defeat 50 enemies\n");
  EXPECT_EQ(Find("veteran_hard").Tasks().Triggers().at(0)->GetDescription("en"),
            "Hard mode: complete location 1");
}

TEST_F(QuestsInTheGame, RewardCellsShareOneLoadTryAgainAfterAFailureAndAreUsedAgain) {
  const RewardsConfig& cells =
      The<Providers::Configs::IConfigsProvider>().GetConfig<EventsConfig>()->rewardsConfig;
  EXPECT_THAT(cells.FindFaults(), IsEmpty());
  QuestViewModel first(Find("slayer_kill")), second(Find("armourer_damage"));
  auto spawn = [](QuestViewModel& view) { return view.GetRewards(engine::CancelToken()); };

  game.AllowError("Reward item prefab is null");
  // Only the next load under "quests/" fails. The first view then gets an empty list, and asking
  // it again below must load anew.
  The<engine::AssetGate>().FailNext("quests/");
  auto failed = spawn(first);
  game.driver->Step(10);
  EXPECT_THAT(failed.Result(), IsEmpty());

  // Both are asked for before the game takes a step, so the second request arrives while the first
  // is still open.
  auto crystals = spawn(first), gold = spawn(second);
  game.driver->Step(10);
  ASSERT_EQ(crystals.Result().size(), 1u);
  ASSERT_EQ(gold.Result().size(), 1u);
  IRewardItem& cell = *gold.Result()[0];
  // Hangs the cell into the home page so that the driver can find its text.
  cell.SceneComponent().GetObject().SetParent(game.driver->Find("Home/Page"));
  game.driver->WaitForText("100");

  second.ReleaseRewards();
  // ReleaseRewards has already given the cell back, so a second release reports false. The next
  // spawn returns the same object, and without a step in between.
  EXPECT_FALSE(RewardsConfig::Release(cell));
  EXPECT_EQ(spawn(second).Result().at(0), &cell);
}

TEST_F(QuestsInTheGame, AResearchThatEndsWhileThePlayerIsAwayCounts) {
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Soft, 1000);
  // The research must outlast the single step below, where it still reads "0/1", and end within
  // the hour away.
  The<LabsUpgradeManager>().BeginResearch(The<LabsUpgradeManager>().Labs().Find("bolts")->entity);
  game.driver->Step();
  EXPECT_EQ(Label("scholar_research"), "0/1");
  Restart(app::kHour);
  EXPECT_EQ(Label("scholar_research"), "1/1");
}

}  // namespace
}  // namespace Tovaru::Game::Quests
