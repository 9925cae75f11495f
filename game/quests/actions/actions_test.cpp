#include "game/api/hub_pages.h"
#include "game/api/navigation.h"
#include "game/quests/testing/quest_testing.h"

namespace Tovaru::Game::Quests {
namespace {

using testing::ElementsAre;

// The hub and the battles, as far as quests know them. Each screen takes a frame to open.
struct Surroundings final : INavigation, ICastlePage, IShopPage, IBattleFlow {
  // Pages and tabs in the order they were reached; Go clears it before each action.
  std::vector<std::string> steps;
  // Opening the page named by broken throws; current is the last page that did open.
  RoutKey current, broken;
  bool isBattle = true;
  // A real hold rather than a stub, so that tests can see whether a trip still blocks the input.
  engine::Hold input;
  BattleType type = BattleType::None;
  engine::EventSource<int32_t> starts, closes;
  engine::EventSource<BattleType, int32_t> customStarts;
  engine::EventSource<const BattleProgress&> ends;

  engine::Task<bool> Open(RoutKey rout, RoutArgs, LoadingScreenKey) override {
    // The frame comes before the failure, so the error reaches a caller that is already suspended.
    // A page that fails is neither recorded nor made current.
    co_await engine::NextFrame();
    if (rout == broken) throw std::runtime_error("It cannot be opened");
    current = rout;
    steps.push_back(rout.Text());
    co_return true;
  }
  engine::Task<> WaitUntilLeft(RoutKey) override { co_return; }
  engine::Task<> WaitForPage() override { co_return; }
  engine::Task<> Visit(RoutKey, RoutArgs) override { co_return; }
  RoutKey CurrentRout() const override { return current; }
  bool IsLoadingActive() const override { return false; }
  bool IsUncovered() const override { return true; }
  engine::Subscription HoldInput() override { return input.Take(); }

  void OpenUpgradeTab(int32_t index) override { steps.push_back("tab " + std::to_string(index)); }
  void SwitchToLabTab() override { steps.push_back("labs"); }
  void ScrollToFreeRewards(float) override { steps.push_back("gifts"); }

  bool IsBattle() const override { return isBattle; }
  bool IsDemo() const override { return false; }
  void StartBattle(int32_t location) override { starts.Raise(location); }
  // The type is assigned while the argument is evaluated, before Raise runs, so listeners that ask
  // CurrentBattleType already get the new one.
  void StartHellModeBattle() override { customStarts.Raise(type = BattleType::HellMode, 0); }
  void CloseBattle() override { closes.Raise(0); }
  void SetPauseState(bool) override {}
  const engine::Event<int32_t>& OnStartBattle() const override { return starts; }
  const engine::Event<BattleType, int32_t>& OnStartCustomBattle() const override { return customStarts; }
  const engine::Event<const BattleProgress&>& OnEndBattle() const override { return ends; }
  const engine::Event<int32_t>& OnCloseBattle() const override { return closes; }
  BattleType CurrentBattleType() const override { return type; }
  bool IsLocationOpen() const override { return false; }
  bool IsHubChanging() const override { return false; }
  void SetCastleRigId(std::string) override {}
  void SetCastleUnitRigId(std::string) override {}
};

// Registers the one object under each interface that the actions look up, so a trip across
// navigation, castle and shop leaves a single ordered list of steps.
struct QuestActions : QuestTest {
  QuestActions() {
    DI::Add<INavigation>(&game);
    DI::Add<ICastlePage>(&game);
    DI::Add<IShopPage>(&game);
    DI::Add<IBattleFlow>(&game);
    Time();
  }
  // Runs the task's action and waits half a second, time enough for the few frames of a trip.
  // Steps of a trip begun earlier are recorded too if they happen during the wait.
  Ids Go(const std::string& task) {
    game.steps.clear();
    Find(task).GetSourceAction()->ExecuteAction();
    Wait(0.5f);
    return game.steps;
  }
  Surroundings game;
};
using QuestBattleEvents = QuestActions;

TEST_F(QuestActions, LeadToWhereTheTaskIsDone) {
  facts.properties["damage"] = {};
  facts.isAdOnOffer = true;
  const std::string home = "hub_battle_page", castle = "hub_castle_page";
  // Expected steps by task type. Most trips pass through the battle page first, while the heroes
  // page opens directly. Tab -1 is what the castle page is given when the task names no category
  // or property.
  const struct {
    int type;
    const char* count;
    Ids steps;
  } cases[] = {{2, "[5]", {home}},
               {17, "[5]", {"hub_heroes_page"}},
               {16, "[5]", {home, castle, "labs"}},
               {15, R"([[5, "attack"]])", {home, castle, "tab 2"}},
               {10, R"([["damage", 5]])", {home, castle, "tab 2"}},
               {9, "[5]", {home, castle, "tab -1"}},
               {6, "[5]", {home, "mining"}},
               {8, "[5]", {home, "hub_shop_page", "gifts"}}};
  for (const auto& each : cases) Offer(OneTime, {Task(std::to_string(each.type), each.type, each.count)});
  for (const auto& each : cases) {
    EXPECT_EQ(Go(std::to_string(each.type)), each.steps) << each.type;
    // The hold has to be gone once the trip is over, or the player could no longer tap anything.
    EXPECT_FALSE(game.input.IsHeld()) << each.type;
  }
  facts.isAdOnOffer = false;
  // With the ad's gift gone, the same action stops at the battle page.
  EXPECT_THAT(Go("8"), ElementsAre(home));

  EXPECT_TRUE(Find("2").GetSourceAction()->IsAvailableAction());
  // Five kills complete the task of five, so its reward waits and the go button has nothing left
  // to offer.
  Kill(5);
  EXPECT_FALSE(Find("2").GetSourceAction()->IsAvailableAction()) << "its reward is waiting";
}

// Both tasks have the same kind of action. While the trip of the first is under way, the second
// does nothing, so the one step that Go sees belongs to the first. That trip then fails at the
// castle page and must release both the input and its kind, which the last run proves by reaching
// the labs.
TEST_F(QuestActions, RunOnceAtATimeAndGiveInputBackAfterAFailure) {
  Offer(OneTime, {Task("a", 16, "[5]"), Task("b", 16, "[5]")});
  game.broken = "hub_castle_page";
  Find("a").GetSourceAction()->ExecuteAction();
  // Checked before any frame has passed: the input is blocked within the tap itself.
  EXPECT_TRUE(game.input.IsHeld());
  EXPECT_THAT(Go("b"), ElementsAre("hub_battle_page"));
  EXPECT_FALSE(game.input.IsHeld());
  game.broken = {};
  EXPECT_EQ(Go("a").back(), "labs");
}

TEST_F(QuestActions, ABattleThatOneStartsIsCountedByWhoeverListens) {
  Offer(OneTime, {Task("a", 1, "[3]")});
  Quests();
  int32_t location = -1;
  const auto listening = game.starts.Subscribe([&](int32_t started) { location = started; });
  game.StartHellModeBattle();
  EXPECT_EQ(Label("a"), "0/3") << "the quests themselves do not listen";
  // From here on battle starts are counted. The hell mode battle before it stays uncounted, so one
  // storyline and one hell mode battle make 2 of 3.
  const StartBattleEventModule starts(game);
  StartBattleExternalAction(Saved().Host()).ExecuteAction();
  game.StartHellModeBattle();
  EXPECT_EQ(location, facts.nextLocation);
  EXPECT_EQ(Label("a"), "2/3");
}

TEST_F(QuestBattleEvents, KillsComeInSixesAndTheRestEachSecond) {
  Offer(OneTime, {Task("a", 2, "[99]")});
  Ids seen;
  const auto listening = Quests().OnUpdateProgress().Subscribe([&](Quest&) { seen.push_back(Label("a")); });
  // Thirteen kills are two full sixes, reported at once, and one left over. The wait brings that
  // one, and later seconds add no further update because nothing new has come.
  for (int i = 0; i < 13; ++i) The<IKillEnemyEvents>().OnEvent(false);
  EXPECT_THAT(seen, ElementsAre("6/99", "12/99"));
  Wait(2.5f);
  EXPECT_THAT(seen, ElementsAre("6/99", "12/99", "13/99"));
}

TEST_F(QuestBattleEvents, AFirstBattleHasItsTypeAndItsLastSecondCounts) {
  Offer(OneTime, {Task("boss", 27, "[[9, 3]]"), Task("gold", 20, "[99]")});
  Quests();
  game.StartHellModeBattle();
  The<IKillEnemyEvents>().OnEvent(true);
  game.ends.Raise({});
  facts.isBattle = game.isBattle = false;
  // This currency arrives after the battle has ended but before it is closed. It stays at 0 of 99
  // through the wait, and closing the battle adds 4 and 5 together.
  for (double amount : {4.0, 5.0}) The<ITakeBattleCurrencyEvents>().OnEvent(CurrencyType::Soft, amount);
  Wait(1.5f);
  EXPECT_EQ(Label("boss") + " " + Label("gold"), "1/9 0/99");
  game.CloseBattle();
  EXPECT_EQ(Label("gold"), "9/99");
}

}  // namespace
}  // namespace Tovaru::Game::Quests
