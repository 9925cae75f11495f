/*
 * Plays the game with a finger that taps one spot three or six times a second, and checks that no
 * purchase and no page comes of taps that were meant for something else. A test starts a game,
 * points the finger at a control by name, and the tapping then goes on there through whatever
 * opens or closes beneath it. Meanwhile the helper fails the test when an active control below the
 * finger takes no tap for too long. So stray taps have to be dropped and insistent ones obeyed.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/core/clock.h"
#include "engine/testing/sight.h"
#include "engine/ui/pointer.h"
#include "framework/router/rout_container.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace app {
namespace {

using namespace Tovaru::Game;
using namespace Tovaru::Managers::Router;
using engine::The;
using engine::Vec2;

// It has to stay below the two seconds after which FindTheDeaf expects a costly control to obey,
// or TapFor(kUnmeant) would demand the very purchase that the tests forbid.
constexpr float kUnmeant = 1.8f;  // so long he does not mean a price that has come below his finger

// Taps so many times a second at one place, whatever comes there. All has to hear him within a second, and
// what costs something when he has insisted on it for two.
class Tapper {
 public:
  Tapper(engine::Driver& driver, float perSecond) : driver(driver), beat(1 / perSecond) {}

  // Looks the place up once and keeps the point, not the control, so later taps land on whatever
  // has come there.
  void MoveTo(const std::string& name) { place = driver.Center(name); }
  void TapFor(float seconds) {
    const double end = Now() + seconds;
    TapUntil([&] { return Now() >= end; }, "the end of his patience", seconds + 1);
  }
  void TapUntil(const std::function<bool()>& isReached, const std::string& what, float limit) {
    const auto goOn = [&] {
      // The goal is checked before the tap, so that no further tap falls on what opened when it
      // was reached.
      if (isReached()) return true;
      if (Now() >= nextTap) Tap();
      FindTheDeaf();
      return false;
    };
    driver.WaitUntil(goOn, what, limit);
  }

 private:
  static double Now() { return The<engine::Clock>().UnscaledTime(); }
  // Null where no control lies or where it is switched off; such a place owes him no answer.
  const engine::Object* Below() const {
    const engine::Object* control = engine::sight::ControlOf(The<engine::ui::Canvases>().ObjectAt(place));
    return control && !engine::sight::IsSwitchedOff(*control) ? control : nullptr;
  }
  void Tap() {
    nextTap = Now() + beat;
    // Asked before the tap, because the tap itself can change what lies at the place. A tap that
    // would be ignored leaves since as it is, and so the silence goes on counting.
    if (!The<engine::ui::Pointers>().WouldIgnoreTap(place)) since = Now();
    driver.TapAt(place);
  }
  void FindTheDeaf() {
    const engine::Object* now = Below();
    // A control that has just arrived gets its full time, however long the one before it was
    // silent.
    if (now != there) since = Now();
    there = now;
    const auto* taker = now ? now->Find<engine::ui::IPointerClick>() : nullptr;
    const bool costs = taker && taker->Meaning().effect == engine::ui::TapEffect::Costs;
    // The part of a beat allows for the gap between taps. At 3 a second a free control has 1 +
    // 0.17 = 1.17 s and a costly one 2 + 0.33 = 2.33 s; at 6 a second it is about 1.08 s and 2.17
    // s.
    if (!taker || Now() < since + (costs ? 2 + beat : 1 + beat / 2)) return;
    ADD_FAILURE() << now->Path() << " does not hear him, with a tap in " << beat << " s";
    // Set ahead of the clock, so that the same deaf control is not reported again in each poll for
    // the next minute.
    since = Now() + 60;
  }

  engine::Driver& driver;
  float beat;
  Vec2 place;
  double nextTap = 0, since = 0;  // when it came below his finger, or heard him last
  const engine::Object* there = nullptr;
};

class WhoTapsOn : public testing::TestWithParam<float> {
 protected:
  // The game comes first, since the tapper keeps a reference to its driver. A new player is not
  // awaited at home, because he begins in the tutorial.
  void Begin(TestPlayer player) {
    game.emplace(PlayedGame::Options{.player = player});
    tapper.emplace(*game->driver, GetParam());
    if (player != TestPlayer::New) game->WaitForHome();
  }
  engine::Driver& Player() { return *game->driver; }
  static double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
  bool IsOn(const char* screen) {
    const auto& router = The<IRouter>();
    return router.CurrentRout().Get() && !router.IsOrderLoading() &&
           router.CurrentRout().Get()->Data()->identifier == screen;
  }

  // Expects the finger to lie on what opens the chest. It taps through the cards until the cross
  // exists, then moves there without a tap; the caller's next TapUntil closes the page.
  void PutAwayTheChest() {
    tapper->TapUntil([&] { return IsOn("chest_rewards"); }, "the chest", 3);
    tapper->TapUntil([&] { return Player().Find("ChestRewards/Close"); }, "its last card", 15);
    tapper->MoveTo("ChestRewards/Close");
  }

  // Members are destroyed in reverse order, so the tapper goes before the game whose driver it
  // refers to.
  std::optional<PlayedGame> game;
  std::optional<Tapper> tapper;
};
INSTANTIATE_TEST_SUITE_P(InASecond, WhoTapsOn, testing::Values(3.0f, 6.0f));

TEST_P(WhoTapsOn, PutsHisChestAway) {
  Begin(TestPlayer::PastTutorial);
  The<ActivitiesState>().Storyline().SetPassedLocation(1, true);
  The<IRouter>().GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
  Player().WaitFor("TakeReward");
  tapper->MoveTo("TakeReward");
  PutAwayTheChest();
  tapper->TapUntil([&] { return IsOn("hub_battle_page"); }, "the home page", 2);
}

TEST_P(WhoTapsOn, SpinsForNothingOnly) {
  Begin(TestPlayer::Late);
  Player().Tap("ShopTab");
  Player().WaitFor("Shop/Page");
  Player().ScrollTo("RouletteCard/Open");
  Player().Tap("RouletteCard/Open");
  Player().WaitFor("Buttons/Free");
  const double crystals = Held(CurrencyType::Hard);
  tapper->MoveTo("Buttons/Free");
  tapper->TapFor(30);
  // The wheel may add crystals, so a larger sum passes; a smaller one means that a paid spin was
  // taken.
  EXPECT_GE(Held(CurrencyType::Hard), crystals);
}

TEST_P(WhoTapsOn, BuysTheOneChestThatHeMeant) {
  Begin(TestPlayer::Late);
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Keys, 1000);
  Player().Tap("ShopTab");
  Player().WaitFor("Shop/Page");
  Player().ScrollTo("Chests/Items/Card1/Price");
  Player().Wait(1);
  tapper->MoveTo("Chests/Items/Card1/Price");
  PutAwayTheChest();
  // Counted after the first chest is paid for, so that any loss from here on is a second purchase.
  const double keys = Held(CurrencyType::Keys), crystals = Held(CurrencyType::Hard);
  tapper->TapUntil([&] { return IsOn("hub_shop_page"); }, "the shop", 2);
  tapper->TapFor(5);
  EXPECT_GE(Held(CurrencyType::Keys), keys);
  EXPECT_GE(Held(CurrencyType::Hard), crystals);
}

TEST_P(WhoTapsOn, UpgradesWhatHeMeantUntilHisGoldIsGone) {
  Begin(TestPlayer::Late);
  auto& upgrades = The<MetaUpgradeManager>();
  Player().Tap("CastleTab");
  Player().WaitFor("Castle/Page");
  Player().Wait(1);
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Soft,
                                             5 * upgrades.GetProperty("damage")->GetPrice().value);
  const int32_t health = upgrades.GetProperty("health")->Level(),
                damage = upgrades.GetProperty("damage")->Level();
  const double crystals = Held(CurrencyType::Hard);
  tapper->MoveTo("Rows/Row[0]/Line/Buy");
  tapper->TapFor(15);
  EXPECT_GT(upgrades.GetProperty("damage")->Level(), damage);
  EXPECT_EQ(upgrades.GetProperty("health")->Level(), health);
  EXPECT_EQ(Held(CurrencyType::Hard), crystals);
}

TEST_P(WhoTapsOn, PutsAwayWhatANewLevelOfHisCastleBrings) {
  Begin(TestPlayer::PastTutorial);
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Soft, 1e5);
  Player().Tap("CastleTab");
  Player().WaitFor("Castle/Page");
  Player().Wait(1);
  tapper->MoveTo("NextGroup/Open");
  tapper->TapUntil([&] { return Player().Find("PropertyAlert"); }, "the new properties", 2);
  // Read once the alert is up, so the cost of opening the group stays out of the comparison and
  // just the later taps count.
  const double gold = Held(CurrencyType::Soft);
  tapper->TapUntil([&] { return !Player().Find("PropertyAlert"); }, "the castle", 3);
  tapper->TapFor(kUnmeant);
  EXPECT_GE(Held(CurrencyType::Soft), gold);
}

// He closes a row's explanation where its price lies, and wants a level.
TEST_P(WhoTapsOn, IsHeardByThePriceThatHeInsistsOn) {
  Begin(TestPlayer::PastTutorial);
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Soft, 1e5);
  const auto insistOn = [this](const char* row, const char* price, const IUpgradeProperty& damage) {
    const int32_t level = damage.Level();
    // The point is taken while the row is in view; the explanation then opens over it, and the
    // first taps close it before the price can hear him.
    tapper->MoveTo(std::string(row) + price);
    Player().Tap(std::string(row) + "/Info");
    Player().WaitFor("PropertyAlert");
    Player().Wait(1);
    tapper->TapUntil([&] { return !Player().Find("PropertyAlert"); }, "the rows", 2);
    // Three seconds leave room for the 2.33 s that a costly control may take at the slower rate.
    tapper->TapUntil([&] { return damage.Level() > level; }, "a level", 3);
  };
  Player().Tap("CastleTab");
  Player().WaitFor("Castle/Page");
  Player().Wait(1);
  insistOn("Rows/Row[0]", "/Line/Buy", *The<MetaUpgradeManager>().GetProperty("damage"));
  Player().Tap("BattleTab");
  game->WaitForHome();
  game->StartBattle(0);
  The<BattleCurrencyManager>().AddCurrency(CurrencyType::Battle, 1e5);
  insistOn("Rows/Row[0]", "/Buy", *The<BattleState>().PropertiesInfo()->GetProperty("damage"));
}

TEST_P(WhoTapsOn, TakesTheRewardsOfHisQuestsAndIsNotSentAway) {
  Begin(TestPlayer::Late);
  for (int i = 0; i < 11; ++i) The<MetaUpgradeManager>().GiveUpgrades(i % 2 ? "health" : "damage", 1);
  Player().Tap("QuestButton");
  Player().WaitFor("Quests/Top");
  Player().Wait(0.4f);
  Player().Tap("Buttons/OneTime");
  Player().Wait(1);
  tapper->MoveTo("Row[0]/TakeButton");
  tapper->TapUntil([&] { return Player().Sees("Row[0]/TakeButton/Go"); }, "the last reward", 30);
  tapper->TapFor(kUnmeant);
  EXPECT_TRUE(IsOn("quests"));
}

TEST_P(WhoTapsOn, LeavesTheEndOfABattle) {
  Begin(TestPlayer::PastTutorial);
  game->StartBattle(0);
  auto& battles = The<BattleController>();
  battles.SetBattleResult(BattleResult::Defeat);
  battles.ShowReward(0).Forget();
  Player().WaitFor("Stage");
  tapper->MoveTo("Stage/Next");
  tapper->TapUntil([&] { return IsOn("hub_battle_page"); }, "the home page", 10);
  tapper->TapFor(0.6f);
  EXPECT_TRUE(IsOn("hub_battle_page"));
}

// Below the crosses of these the home page has buttons of its own.
TEST_P(WhoTapsOn, ClosesAPageAndOpensNoOther) {
  Begin(TestPlayer::PastTutorial);
  The<GoldBonusManager>().AddGoldBonusTime(kHour);
  for (const auto& [button, cross] : {std::pair("Home/Page/Mine", "Mining/Page/Close"),
                                      std::pair("Right/GoldBonus", "GoldBonusAlert/Panel/Close")}) {
    Player().Tap(button);
    Player().WaitFor(cross);
    Player().Wait(1);
    tapper->MoveTo(cross);
    tapper->TapUntil([&] { return IsOn("hub_battle_page"); }, "the home page", 2);
    tapper->TapFor(0.6f);
    EXPECT_TRUE(IsOn("hub_battle_page") && !Player().Find("Stack/Settings")) << cross;
    Player().Wait(1);
  }
}

// He taps where the tutorial points, and goes on there.
TEST_P(WhoTapsOn, LearnsAllThatTheTutorialTeaches) {
  Begin(TestPlayer::New);
  const auto points = [&] { return Player().Find("Target") && Player().Sees("Target"); };
  Player().WaitUntil(points, "the first lesson", 60);
  const auto& lessons = The<TutorialState>();
  for (int turns = 0; lessons.CurrentEpisode() && lessons.CurrentEpisode()->data.id == "first_battle";
       ++turns) {
    // Each turn taps for a second, so a lesson that cannot be passed fails after about 300
    // seconds.
    ASSERT_LT(turns, 300);
    if (points()) tapper->MoveTo("Target");
    tapper->TapFor(1);
  }
}

}  // namespace
}  // namespace app
