/*
 * Plays the game's own quests screen from the home page: taking rewards, going to where a task is
 * done, resets, timers, and the badge on the button. The tests bring quests into the state they
 * need through the managers, by upgrades, forced resets or days away, and then act through the
 * driver as a player would. Rewards are checked twice, in the wallet and in what the screen shows,
 * because the bar follows later. Quests are partly drawn by chance, so some tests reset them until
 * the one they need is there.
 */
#include <gmock/gmock.h>

#include "app/testing/changed_content.h"
#include "app/testing/played_game.h"
#include "foundation/base/amounts.h"
#include "framework/router/router.h"
#include "framework/time/time_module.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/core/asset_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/view_config/ui_config.h"
#include "game/quests/quests_state.h"
#include "game/ui/progression/quests/quests_canvas.h"

namespace Tovaru::Game::Quests {
namespace {

struct QuestsScreenTest : testing::Test {
  QuestsScreenTest() { game.WaitForHome(); }

  // Opens the screen from the home page and then the tab. The pause lets the screen settle before
  // the tap, and the steps give the new page some frames to build its rows.
  void Open(const std::string& tab) {
    driver.Tap("QuestButton");
    driver.WaitFor("Quests/Top");
    driver.Wait(0.4f);
    driver.Tap("Buttons/" + tab);
    driver.Step(3);
  }
  // Enough for the first phase of an achievement, which pays 5 crystals.
  static void UpgradeTheCastle() {
    for (int i = 0; i < 11; ++i) The<MetaUpgradeManager>().GiveUpgrades(i % 2 ? "health" : "damage", 1);
  }
  // A reference to the live list of the page, so it changes whenever the page sorts its quests
  // anew.
  const std::vector<Quest*>& Listed(const std::string& period) const {
    return driver.Get(period + "Page").Get<QuestsTabItem>().ActiveQuests();
  }
  // Turns a task into the path of its row by its place in the list, "Row[0]" for the first. Ask
  // again after anything that may reorder the rows. A task that isn't listed gives the index just
  // past the end, where there is no row.
  std::string RowOf(const std::string& task) const {
    const auto& quests = Listed("OneTime");
    const auto at =
        std::ranges::find(quests, task + "_progress", [](Quest* quest) { return quest->Tasks().Id(); });
    return engine::Format("Row[{0}]", at - quests.begin());
  }
  // What the bar on the screen shows, which can lag behind the wallet.
  std::string Crystals() const {
    return driver.Text("Top/TopBar/Currencies/CurrenciesParent/CurrencyItemTemplate[1]");
  }
  // With nothing to take there may be no counter at all, which counts as 0.
  int Badge() const {
    return driver.Find("QuestButton/Counter") ? std::stoi(driver.Text("QuestButton/Counter")) : 0;
  }

  // Initialized before driver, which refers into it.
  app::PlayedGame game{{.player = TestPlayer::Late}};
  engine::Driver& driver = *game.driver;
};

TEST(QuestsScreen, IsLockedForANewPlayer) {
  app::PlayedGame game;
  game.WaitForHome();
  game.driver->TapAt(game.driver->Center("QuestButton"));
  game.driver->Wait(0.5f);
  EXPECT_TRUE(game.driver->Find("QuestButton/Shut"));
  EXPECT_FALSE(game.driver->Find("Quests/Top"));
}

TEST_F(QuestsScreenTest, ARewardComesFirstIsTakenAndCountsUpInTheBar) {
  UpgradeTheCastle();
  for (Quest* quest : The<QuestsState>().QuestsByPeriod(QuestPeriodType::OneTime)) {
    // Takes every phase that waits for the other achievements, so that the one for upgrades is
    // left alone at the top of the list. The call itself does the work, which is why the loop has
    // no body.
    while (quest->Tasks().Id() != "armourer_upgrade_progress" && quest->TryTakeRewards()) {
    }
  }
  driver.Wait(3);
  const int waiting = Badge();
  Open("OneTime");

  auto& wallet = The<MetaCurrencyManager>();
  const double before = wallet.GetCurrency(CurrencyType::Hard);
  const std::string shown = Crystals();
  ASSERT_EQ(RowOf("armourer_upgrade"), "Row[0]");  // before those that he still works on
  driver.TapTwice("Row[0]/TakeButton");            // what leads away comes below his finger
  // Two taps, one payment: the second tap falls on a row that has already changed and must neither
  // pay again nor lead away.
  EXPECT_EQ(wallet.GetCurrency(CurrencyType::Hard), before + 5);
  // The wallet has the 5 crystals at once, but the bar waits for the five items that are still
  // flying to it.
  driver.Wait(0.5f);
  EXPECT_EQ(Crystals(), shown);
  EXPECT_EQ(Drops::FindDropSystem()->AmountItems(), 5);
  driver.Wait(2);
  EXPECT_EQ(Crystals(), Utils::AmountUtils::ToPrettyString(before + 5));
  driver.ScrollTo(RowOf("armourer_upgrade"));
  // Of the 11 upgrades the first phase used up 10, so the next one starts at 1 of 30.
  EXPECT_EQ(driver.Text(RowOf("armourer_upgrade") + "/Progress"), "1/30");

  // Crystals from elsewhere don't move the bar while the screen is open: the wallet now holds
  // before + 105 and the bar still shows before + 5.
  wallet.AddCurrency(CurrencyType::Hard, 100);
  EXPECT_EQ(Crystals(), Utils::AmountUtils::ToPrettyString(before + 5));
  driver.Tap("Top/Close");
  driver.WaitForNo("Quests/Top");
  EXPECT_EQ(Badge(), waiting - 1);
}

TEST_F(QuestsScreenTest, GoLeadsToWhereTheTaskIsDone) {
  auto& heroes = The<HeroesState>();
  // The levels go down before the quests are reset, so that the hero quest is unfinished and its
  // button leads away instead of paying.
  for (const HeroSaveData& hero : heroes.HeroesOpen()) heroes.SetHeroLevel(hero.keyHero, 1);
  The<QuestsManager>().ForceResetAllQuests();
  Open("OneTime");
  driver.ScrollTo(RowOf("teacher_hero"));
  driver.Tap(RowOf("teacher_hero") + "/TakeButton");
  driver.WaitFor("Heroes/Page/InfoButton");
  EXPECT_FALSE(driver.Find("Quests/Top"));
}

TEST_F(QuestsScreenTest, GoOpensTheRightTabOrScreenAndTheWayBackLeadsHome) {
  using Managers::Router::RoutKeys::Hub::hubBattlePage;
  auto& tabs = const_cast<UiConfig&>(AssetConfig<UiConfig>()).tabsConfig.tabs;
  std::swap(tabs[0], tabs[1]);  // they need not stand in the order of their categories
  const auto& navigation = The<INavigation>();
  // Finds a quest in the state and not on the screen, so it works for one that isn't listed too.
  // The result is dereferenced unchecked: the task has to exist in that period.
  const auto questOf = [](QuestPeriodType period, const std::string& task) {
    const QuestList quests = The<QuestsState>().QuestsByPeriod(period);
    return *std::ranges::find(quests, task + "_progress", [](Quest* quest) { return quest->Tasks().Id(); });
  };
  // Waits for the goal, makes sure the quests are out of sight, and goes home again. Escape is
  // pressed only when the trip left the battle page, since "slayer_kill" ends on that page itself.
  const auto arriveAndReturn = [&](const std::string& goal) {
    driver.WaitFor(goal);
    driver.Wait(1.2f);
    EXPECT_FALSE(driver.Sees("Quests/Top"));
    if (navigation.CurrentRout() != hubBattlePage) driver.Key("Escape");
    driver.Wait(1.2f);
    EXPECT_EQ(navigation.CurrentRout(), hubBattlePage);
    EXPECT_TRUE(driver.Sees("QuestButton"));
  };
  const std::pair<std::string, std::string> trips[] = {
      {"armourer_health", "DefenceTab/On"}, {"scholar_research", "LabTab/On"}, {"slayer_kill", "Home/Page"}};
  for (const auto& [task, goal] : trips) {
    SCOPED_TRACE(task);
    // A reward that waits would turn the button into one that pays, so all phases are taken first.
    while (questOf(QuestPeriodType::OneTime, task)->TryTakeRewards()) {
    }
    Open("OneTime");
    driver.ScrollTo(RowOf(task));
    driver.Tap(RowOf(task) + "/TakeButton");
    arriveAndReturn(goal);
  }

  Open("Weekly");  // whether this quest is listed is a matter of luck
  // Runs the action behind the button directly, as the row may not be there to tap.
  questOf(QuestPeriodType::Weekly, "quartermaster_mine")->GetSourceAction()->ExecuteAction();
  arriveAndReturn("Mining");
}

TEST_F(QuestsScreenTest, TheListStaysWhereItIsUntilItIsSentToTheTop) {
  Open("OneTime");
  EXPECT_FALSE(driver.Find("ToTop"));
  driver.Wheel("OneTimePage/Body/List", -30);
  driver.WaitFor("ToTop");
  driver.Wait(1);
  const auto& list = driver.Get("OneTimePage/Body/List").Get<engine::ui::RecyclingList>();
  const float position = list.Position();
  // Ten seconds of the running screen must not shift the list by the smallest amount, hence the
  // exact comparison.
  driver.Skip(10);
  EXPECT_EQ(list.Position(), position);
  driver.Tap("ToTop");
  driver.WaitForNo("ToTop");

  // He left on the OneTime tab, yet the screen opens on the daily page the next time.
  driver.Key("Escape");
  driver.WaitForNo("Quests/Top");
  driver.Tap("QuestButton");
  driver.WaitFor("DailyPage");
}

TEST_F(QuestsScreenTest, ALongDragOverTheListClosesItInAWindowOfAnySize) {
  // In a window 360 wide, a drag of 190 (from 40 to 230) springs back to the place it came from,
  // and one of 210 closes the screen. The limit lies between the two.
  driver.Resize(360, 640);
  Open("Daily");
  const engine::Vec2 rest = driver.Center("DailyPage");
  driver.Drag(engine::Vec2{40, 320}, {230, 320});
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Center("DailyPage"), rest);
  driver.Drag(engine::Vec2{40, 320}, {250, 320});
  driver.WaitForNo("Quests/Top", 1);
}

TEST_F(QuestsScreenTest, AResetIsOfferedAgainAfterItsPauseAndAPeriodEndsWhileItIsOpen) {
  Open("Daily");
  int resets = 0;
  const auto listening =
      The<QuestsManager>().OnResetAdsQuests().Subscribe([&](QuestPeriodType) { ++resets; });
  driver.Tap("DailyPage/ResetContainer/Reset");
  EXPECT_EQ(resets, 1);
  EXPECT_TRUE(driver.Find("DailyPage/ResetContainer/Used"));

  // One minute more than four hours, by which time the pause after a reset is over.
  game.BeAway(4 * app::kHour + app::kMinute);
  driver.WaitFor("DailyPage/ResetContainer/Reset", 3);
  driver.Tap("DailyPage/ResetContainer/Reset");
  EXPECT_EQ(resets, 2);

  // The day ends while the screen is open. The new period brings its own reset, and its timer
  // starts close to a full day, so either side of 24 hours is accepted: "1 d 0 h" or 23:5x.
  game.BeAway(app::kDay + app::kMinute);
  driver.WaitFor("DailyPage/ResetContainer/Reset", 3);
  EXPECT_THAT(driver.Text("DailyPage/ResetContainer/Timer/Text"),
              testing::AnyOf("1 d 0 h", testing::StartsWith("23:5")));
  driver.Tap("DailyPage/ResetContainer/Reset");
  EXPECT_EQ(resets, 3);

  driver.Tap("Buttons/OneTime");
  EXPECT_FALSE(driver.Find("OneTimePage/ResetContainer"));
  EXPECT_FALSE(driver.Find("Buttons/OneTime/Words/Timer"));
}

TEST_F(QuestsScreenTest, WhatAFailedQuestHasPaidBeforeIsNotPromisedAgain) {
  const auto isStreak = [](Quest* quest) { return quest->Tasks().Id() == "builder_streak_progress"; };
  Quest* const streak =
      *std::ranges::find_if(The<QuestsState>().QuestsByPeriod(QuestPeriodType::Monthly), isStreak);
  while (!streak->IsActiveQuest()) The<QuestsManager>().ForceResetAllQuests();
  Open("Monthly");
  // One day at a time, because the quest counts days in a row; a single jump of four days would be
  // a gap.
  for (int day = 0; day < 4; ++day) {
    game.BeAway(app::kDay);
    driver.Wait(1.5f);
  }
  EXPECT_FALSE(driver.Find("Reward/Shade"));
  ASSERT_TRUE(streak->TryTakeRewards());
  // Two days at once break the streak. The quest starts again, and its reward is shaded because it
  // was already paid for the first run.
  game.BeAway(2 * app::kDay);
  driver.WaitForText("Come back 3 days in a row");
  EXPECT_TRUE(driver.Find("Reward/Shade"));
}

TEST_F(QuestsScreenTest, AResetPaysWhatWaits) {
  const auto countWaiting = [] {
    return std::ranges::count_if(The<QuestsState>().QuestsByPeriod(QuestPeriodType::Daily),
                                 &Quest::IsAvailableTakeRewards);
  };
  // Each round draws new daily quests and reports a large amount of gold from the mine, until one
  // of them is finished. The 50 rounds keep bad luck from looping forever, and the assertion below
  // then stops the test.
  for (int i = 0; i < 50 && countWaiting() == 0; ++i) {  // until he has drawn one for gold
    The<QuestsManager>().ForceResetAllQuests();
    TakeCurrencyMineEventModule::OnEvent(CurrencyType::Soft, 1e6);
  }
  // Counted before the reset, which takes these rewards and puts new quests in their place.
  const auto waiting = countWaiting();
  ASSERT_GT(waiting, 0);
  Open("Daily");
  int taken = 0;
  const auto listening =
      The<QuestsManager>().OnTakeReward().Subscribe([&](QuestPeriodType, Quest&) { ++taken; });
  driver.Tap("DailyPage/ResetContainer/Reset");
  EXPECT_GE(taken, waiting) << "with what was left over for further phases";
}

TEST(QuestsScreen, AChestOpensWhenItIsTakenAndAfterAResetOnceThePlayerHasBeenTold) {
  const char* file = "config/remote/quests_config.json";
  // Changed before the game is built, since the game gets this folder as its content when it
  // starts.
  app::ChangedContent content;
  engine::Json quests = content.Read(file);
  // One daily quest with two phases of one upgrade each, and a chest for each phase. It makes sure
  // that after the first is taken by hand a second is left for the reset to pay.
  quests.Set("daily_quests", engine::Json::Parse(R"([{ "id": "chests", "available_triggers": {
      "triggers": [{ "id": "reached", "main_trigger_type": 1, "count": [0] }],
      "tasks": [{ "id": "upgrades", "quest_type": 9, "count": [1, 1],
                  "rewards": [{ "reward_type": 1, "chest_tire": 3 }, { "reward_type": 1, "chest_tire": 4 }] }] } }])"));
  content.Replace(file, quests.Write());
  app::PlayedGame game({.content = content.folder.Path(), .player = TestPlayer::Late});
  engine::Driver& driver = *game.driver;
  // Waits for the opened chest and leaves it through the router, so that the next one is seen as a
  // new screen.
  const auto seeChest = [&driver] {
    driver.WaitFor("ChestRewards/Continue");
    The<Managers::Router::IRouter>().GoBack();
    driver.WaitForNo("ChestRewards");
  };
  game.WaitForHome();
  // Two upgrades, enough to finish both phases.
  for (const char* property : {"damage", "health"}) The<MetaUpgradeManager>().GiveUpgrades(property, 1);
  driver.Tap("QuestButton");
  driver.Tap("Row[0]/TakeButton");
  seeChest();

  // Pays the second phase. Its chest must not burst in on the open quests: the player is told of
  // it by an alert after he closes the screen, and the chest opens only when he taps Take.
  driver.Tap("DailyPage/ResetContainer/Reset");
  driver.Wait(1);
  EXPECT_FALSE(driver.Find("ChestRewards"));
  driver.Tap("Top/Close");
  driver.WaitForText("Your rewards");
  driver.Wait(1);
  EXPECT_FALSE(driver.Find("ChestRewards"));
  driver.Tap("Alert/Panel/Answers/Take");
  seeChest();
}

TEST_F(QuestsScreenTest, TheBadgeWaitsForTheEndOfABattle) {
  // Held from before the battle, so the same badge can be read during it without looking for it on
  // the screen.
  const engine::Ref<engine::Object> badge = driver.Get("QuestButton").Child("Counter");
  const auto count = [&] {
    return badge->IsSwitchedOn() ? badge->FindBelow<engine::ui::Label>()->Text() : "0";
  };
  const std::string before = count();
  game.StartBattle(0);
  // Finishes a phase in the middle of the battle. The badge has to keep its old number until the
  // battle is closed.
  UpgradeTheCastle();
  EXPECT_EQ(count(), before);
  game.CloseBattle();
  EXPECT_GT(std::stoi(count()), std::stoi(before));
}

TEST_F(QuestsScreenTest, ANewDayComesAlsoToWhoStaysAtHome) {
  game.BeAway(app::kDay + 60);
  driver.Wait(2);
  const Quest& daily = *The<QuestsState>().QuestsByPeriod(QuestPeriodType::Daily).front();
  // A quest from the day before would have ended by now, so an end in the future means that the
  // daily quests were renewed without the screen being opened.
  EXPECT_GT(daily.GetEndTime(), The<Chronometer::TimeModule>().TotalTime());
}

TEST_F(QuestsScreenTest, CountdownsShowDaysAndHoursOrAsMuchOfTheClockAsTheyNeed) {
  // 90030 seconds are 1 day, 1 hour and 30 seconds, and beside days only the hours are kept. 3661
  // is 1 hour, 1 minute and 1 second; below an hour the hours are left out, and 0 gives an empty
  // text.
  const std::pair<int64_t, const char*> times[] = {
      {90030, "1 d 1 h"}, {3661, "01:01:01"}, {59, "00:59"}, {172800, "2 d 0 h"}, {0, ""}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(QuestTimerContainer::GetCorrectTime(seconds), text);
}

}  // namespace
}  // namespace Tovaru::Game::Quests
