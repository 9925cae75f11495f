/*
 * Plays one save of a far advanced player in a forked child, and brings running games to a known
 * place for the benchmarks. The constructor waits until the child has filled the folder and left;
 * after that CopyTo can hand out as many copies as there are games. In the child the game is
 * raised through its own managers and then restarted, so that the news of it is gone through
 * before the save is used. GoHome serves the child as well as the benchmarks: it closes what it
 * knows, then presses Escape until the home page is seen.
 */
#include "bench/aims/veteran.h"

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/core/configs/heroes_config.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace bench {

using namespace Tovaru;
using namespace Tovaru::Game;

namespace {

constexpr int32_t kHeroLevel = 12, kSlotLevels = 20, kLevelsInBattle = 10;
constexpr double kDearestLevel = 300'000;  // gold

int32_t LastLocation() { return int32_t(The<MapsDataConfig>().locations.size()) - 1; }

void RaiseCastle() {
  auto& castle = The<MetaUpgradeManager>();
  for (const auto& [key, category] : castle.State().CategoriesInfo().Categories()) {
    while (castle.CheckUpgradeCategory(key, true)) castle.UpgradeCategory(key, true);
  }
  // The price only bounds the loop: a level for 300,000 is still given, one for 300,001 ends it.
  auto isCheap = [](const PurchaseCheck& check) { return check && check.price.value <= kDearestLevel; };
  for (const auto& [key, property] : castle.State().PropertiesInfo()->Properties()) {
    while (isCheap(castle.CheckUpgrade(key))) castle.GiveUpgrades(key, 1);
  }
}

void RaiseArmy() {
  auto& heroes = The<HeroesManager>();
  auto& slots = The<SlotManager>();
  for (const HeroData* hero : heroes.State().HeroesAvailable()) {
    heroes.SetCards(hero->key, 1);
    heroes.State().SetHeroLevel(hero->key, kHeroLevel);
  }
  // The number of slots is asked anew on each turn, as the body buys slots.
  for (int32_t slot = 0; slot < std::ssize(slots.GetSelectHeroesId()); ++slot) {
    if (slots.CheckBuySlot(slot)) slots.BuySlot(slot);
    for (const HeroData* hero : heroes.State().HeroesAvailable()) {
      // SelectHero is not told a slot. The first hero who is not chosen yet fills this one, and
      // the test then passes over the rest.
      if (!slots.GetSelectHeroByIndex(slot) && !heroes.HeroIsSelect(hero->key)) slots.SelectHero(hero->key);
    }
    for (int32_t i = 0; i < kSlotLevels && slots.CheckUpgradeSlot(slot); ++i) slots.UpgradeSlot(slot);
  }
}

void CollectCards() {
  auto& cards = The<CardsManager>();
  while (cards.CheckBuySlot()) cards.BuySlot();
  while (cards.CheckBuyRandomCard()) cards.BuyRandomCard();
  int32_t slot = 0;
  for (CardInfo& card : cards.State().CardsCollection()) {
    while (cards.CheckLevelUp(card)) cards.LevelUpCard(card);
    // The first cards of the collection fill the slots in order; slot moves on only when a card is
    // put in. Cards after them are raised but not equipped.
    if (slot < cards.State().EquippedCount()) cards.EquipCard(card, slot++);
  }
}

void PlayToTheEnd(const std::string& data) {
  app::PlayedGame game({.data = data, .player = TestPlayer::Late});
  game.WaitForHome();
  // With ten locations the last has index 9, and 8 is set as passed.
  The<ActivitiesState>().Storyline().SetPassedLocation(LastLocation() - 1, true);
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 1e6);
  RaiseCastle();
  RaiseArmy();
  CollectCards();
  game.Restart();  // he sees what all this has brought
  game.driver->WaitForNo("Root/Start");
  for (int news = 0; news < 3; ++news) {
    game.driver->Skip(3);
    GoHome(game);
  }
  The<engine::Loop>().Quit();
}

}  // namespace

Veteran::Veteran() {
  // The child gets a copy of the output buffer, and a line still in it could be printed twice.
  std::fflush(stdout);
  const pid_t child = fork();
  if (child == 0) {
    PlayToTheEnd(folder.Path());
    // Leaves without the exit handlers and static destructors copied from the parent, and without
    // going on into the benchmark. The game is local to PlayToTheEnd, so it has been destroyed by
    // then.
    _exit(0);
  }
  int status = 0;
  // An exception that nobody catches in the child ends it with another status, and so arrives
  // here.
  if (waitpid(child, &status, 0) != child || status != 0) throw std::runtime_error("The veteran has no save");
}

// The target folder may exist, but a file of the same name in it makes the copy throw.
void Veteran::CopyTo(const engine::TemporaryFolder& data) const {
  std::filesystem::copy(folder.Path(), data.Path(), std::filesystem::copy_options::recursive);
}

static void CloseAll(app::PlayedGame& game) {
  using namespace GameCore::Features;
  auto& router = The<Managers::Router::IRouter>();
  auto isAtRest = [&] { return !router.IsOrderLoading() && !router.IsLoadingActive(); };
  router.CancelLoadingScreen().Forget();
  for (const char* window : {"LocalStore", "LocalAd", "AdsDebugger"}) {  // the home page would take their key
    if (engine::Object* open = game.driver->Find(window)) open->Destroy();
  }
  The<Alerts::AlertsFeature>().CloseAllAlerts();
  Screens::ICoreScreensSystem& panels = *Screens::CoreScreens();
  // Panels can lie on top of each other, so one round may only uncover the next.
  for (int depth = 0; depth < 4; ++depth) {
    panels.CloseCurrentPanel();
    if (panels.IsClansShowed()) panels.CloseClans();
  }
  game.driver->WaitUntil(isAtRest, "the screen");
  auto& battles = The<BattleManager>();
  // A battle still going on is resumed and closed by the game; one that shows its end is closed
  // directly, and then the hub has to be waited for.
  if (battles.IsBattle()) {
    battles.SetPauseState(false);
    game.CloseBattle();
  } else if (game.driver->Find("EndBattle")) {
    battles.CloseBattle();
    game.driver->WaitUntil([&] { return battles.IsLocationOpen() && isAtRest(); }, "the hub");
  }
  router.GoTo(Managers::Router::RoutKeys::Hub::hubBattlePage, {}, true);
  game.driver->WaitUntil(isAtRest, "the home page");
  game.driver->Step(10);
  game.driver->Skip(1);
}

void GoHome(app::PlayedGame& game) {
  CloseAll(game);
  // Looks before each key, so a page that is already free gets no Escape. After ten covered looks
  // it gives up and names the texts on the screen.
  for (int news = 0; news < 10; ++news) {  // the home page opens them by itself, one at a time
    if (game.driver->Sees("Home")) return;
    game.driver->Key("Escape");
    game.driver->Step(10);
    game.driver->Skip(1);
  }
  throw std::runtime_error("The home page stays covered: " + engine::Join(game.driver->Texts(), " | "));
}

void StartLastLocation(app::PlayedGame& game) {
  The<BattleManager>().StartBattle(LastLocation());
  game.WaitForBattle();
  // The 1 is not the factor itself; the next line makes sure that it has led to a time scale of 2.
  The<BattleManager>().SetBattleSpeed(1);
  if (The<engine::Clock>().TimeScale() != 2) throw std::runtime_error("The speed is not double");
  auto& upgrades = The<BattleUpgradeManager>();
  for (const auto& [key, property] : The<BattleState>().PropertiesInfo()->Properties()) {
    // Given one level at a time and without asking for a price, unlike in RaiseCastle.
    for (int32_t level = 0; level < kLevelsInBattle; ++level) upgrades.GiveUpgrades(key, 1);
  }
}

}  // namespace bench
