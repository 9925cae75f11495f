/*
 * Plays the quests screen of the framework, which is put in the place of the game's own by
 * UseFrameworkQuests. The tests set progress through QuestsFeature, tap the rows, tabs, drawer and
 * reset sheet through the driver, and read the crystals back through the game adapter. Rows are
 * found by quest id, and blocks are compared by pointer to tell a fresh one from the old. Time is
 * moved with BeAway where a new day has to bring a new block.
 */
#include <gtest/gtest.h>

#include "app/testing/other_games.h"
#include "app/testing/played_game.h"
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/di.h"
#include "framework/meta_ui/quests/quests_screen.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameCore::Features::Quests {
namespace {

class QuestBlocksScreen : public testing::Test {
 protected:
  QuestBlocksScreen() { game.WaitForHome(); }
  void Open() {
    Screens::CoreScreens()->OpenFragment(Screens::CoreFragmentKind::Quests);
    driver.Wait(3);
  }
  static QuestsFeature& Quests() { return The<QuestsFeature>(); }
  static int Crystals() { return std::stoi(The<Adapters::IGameAdapter>().CurrencyAmount()); }
  // Finds the row that shows the quest and gives it a name of its own, "Row_first" for instance,
  // which the driver can then use in its paths. Without a match it returns a text that names the
  // missing id, so the failing path tells what was looked for.
  std::string RowOf(const std::string& id) const {
    for (auto* row : driver.Get("QuestBlocks").AllBelow<ActiveQuestController>()) {
      if (row->Quest()->Id() == id) return row->GetObject().SetName("Row_" + id), "Row_" + id;
    }
    return "no row of " + id;
  }
  bool IsDrawerOpen() const { return driver.Get("Chest/Drawer").Get<QuestsArrowViewController>().IsOpen(); }

  // Must stand before driver, which is bound to a part of it: members are initialized in this
  // order, and the constructor body runs after both.
  app::PlayedGame game{{.player = app::TestPlayer::PastTutorial, .beforeStart = app::UseFrameworkQuests}};
  engine::Driver& driver = *game.driver;
};

TEST_F(QuestBlocksScreen, OpensOnTheTabWithARewardWhereATakenQuestKeepsItsPlace) {
  // More than the quest needs: 12 is shown as 10/10 below, and the reward is paid once, 10
  // crystals.
  Quests().UpdateQuest("first", int64_t(12));
  const int before = Crystals();
  Open();
  std::vector<std::string> tabs;
  for (auto* tab : driver.Get("QuestBlocks").AllBelow<QuestTabButton>()) tabs.push_back(tab->BlockId());
  EXPECT_EQ(tabs, (std::vector<std::string>{"daily_pack", "main_quests", "event_quests", "week_pack"}));

  driver.Tap(RowOf("first") + "/Card/Right/Action");
  driver.Step(2);
  EXPECT_EQ(Crystals(), before + 10);
  EXPECT_EQ(driver.Text(RowOf("first") + "/Card/Right/Progress/Value"), "10/10");
  // A larger y is higher up, so the quest that was taken is still above the second one.
  EXPECT_GT(driver.Center(RowOf("first")).y, driver.Center(RowOf("second")).y);

  driver.Tap(RowOf("second") + "/Card/Right/Action");  // unfinished: it leads away
  driver.WaitForNo("QuestBlocks");
}

TEST_F(QuestBlocksScreen, KeysOpenTheDrawerWhichStaysOnlyForAFullChest) {
  // The list is copied before any reward is taken, so daily[1] still means the same quest after
  // the first is gone.
  const auto daily = Quests().FindBlock("daily_pack")->ActiveQuests();
  for (const QuestPtr& quest : daily) Quests().UpdateQuest(quest->Id(), int64_t(5));
  Open();
  EXPECT_FALSE(IsDrawerOpen());
  driver.Tap(RowOf(daily[0]->Id()) + "/Card/Right/Action");
  driver.WaitForText("3/5");
  // With the chest at 3/5 the drawer opens for the new keys and has shut itself again by now.
  driver.Wait(4.2f);
  EXPECT_FALSE(IsDrawerOpen());

  driver.Tap(RowOf(daily[1]->Id()) + "/Card/Right/Action");
  driver.Wait(5);
  const int before = Crystals();
  // The second quest brings the keys to 6. The chest takes 5 of them and pays 500 crystals, and
  // 1/5 remains.
  driver.Tap("Full/Take");
  driver.WaitForText("1/5");
  EXPECT_EQ(Crystals(), before + 500);

  driver.Drag("Drawer/Handle", {0, -60});
  EXPECT_FALSE(IsDrawerOpen());
  driver.Wait(1);
  driver.Drag("Drawer/Handle", {0, 30});
  EXPECT_TRUE(IsDrawerOpen());
}

TEST_F(QuestBlocksScreen, AnUnfinishedQuestShowsItsRewardsUntilTheNextTouch) {
  Open();
  const std::string card = RowOf("first") + "/Card";
  // The second round shows that the touch that hides the strip, though it lands on the Peek button
  // itself, doesn't open it again.
  for (int times = 0; times < 2; ++times) {
    EXPECT_FALSE(driver.Find(card + "/Strip"));
    driver.Tap(card + "/Peek");
    driver.Wait(2);
    EXPECT_TRUE(driver.Sees(card + "/Strip"));
    driver.TapAt(driver.Center(card + "/Peek"));
    driver.Wait(0.5f);
  }
  driver.Tap(card + "/Peek");
  driver.Wait(0.5f);
  // The strip is still open when its row goes away. Nothing is checked afterwards, as the game
  // itself fails the test on an error that was not allowed.
  driver.Tap("week_pack");  // which ends this row
  driver.Wait(0.5f);
}

TEST_F(QuestBlocksScreen, TheResetSheetSellsAFreshBlockAndGoesWhenTheTimeBringsOne) {
  The<Adapters::IGameAdapter>().AddHardCurrency(15);
  const int before = Crystals();
  const BlockPtr old = Quests().FindBlock("daily_pack");
  Open();
  driver.Tap("Tabs/daily_pack");
  driver.Tap("Running/Reset");
  driver.Tap("Answers/Buy");
  driver.WaitForNo("Answers/Buy");
  EXPECT_EQ(Crystals(), before - 15);
  EXPECT_NE(Quests().FindBlock("daily_pack"), old);

  // The sheet is open when the day ends. It has to close by itself, and the balance shows that
  // only the first reset was paid for.
  driver.Tap("Running/Reset");
  driver.WaitFor("Answers/Buy");
  game.BeAway(app::kDay);
  driver.WaitForNo("Answers/Buy");
  EXPECT_EQ(Crystals(), before - 15);
}

TEST_F(QuestBlocksScreen, AResetIsNotChargedWhenTheTimeBringsOneWhileCrystalsAreBought) {
  auto& wallet = The<Adapters::IGameAdapter>();
  // With an empty wallet, Buy leads to the offer of crystals instead of the reset, and the
  // purchase is left waiting there.
  wallet.SpendHardCurrency(Crystals(), Adapters::PlaceOfSpendResources::Quests);
  Open();
  driver.Tap("Tabs/daily_pack");
  driver.Tap("Running/Reset");
  driver.Tap("Answers/Buy");
  driver.WaitFor("ExtraMoney/Panel");
  game.BeAway(app::kDay);
  driver.Wait(2);
  const BlockPtr fresh = Quests().FindBlock("daily_pack");

  // Now he could pay for the reset he asked for, but the new day has already brought a fresh
  // block. The waiting purchase must lapse: all 15 crystals stay and the block is not replaced.
  wallet.AddHardCurrency(15);
  driver.Key("Escape");
  driver.WaitFor("Running/Reset");
  driver.Wait(1);
  EXPECT_EQ(Crystals(), 15);
  EXPECT_EQ(Quests().FindBlock("daily_pack"), fresh);
  EXPECT_FALSE(driver.Find("Answers/Buy"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Quests
