/*
 * Builds the economy's states and managers for tests, each helper asking others for what it needs.
 * Manager and State return what already exists, so helpers can call each other freely and still
 * share one set of objects. Bare calls such as Money() fix the order of creation, which also
 * counts at the end, when the newest goes first. Saved values must be set before the state that
 * reads them is made.
 */
#include "game/testing/economy_testing.h"

#include "framework/time/time_module.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/status/status_manager.h"

namespace Tovaru::Game {

EconomyTest::EconomyTest() {
  Start();
  The<PELX::Purchases>().Open();  // the player buys whatever the test does not script otherwise
  DI::Add<INavigation>(&screens);
}

void EconomyTest::Hold(double gold, double crystals) {
  // Format turns doubled braces into single ones: Hold(100, 5) saves 100 under type 0 and 5 under
  // type 1.
  HaveSaved("cur_stt_sk", engine::Format(R"({{"cur_stt_arr": [{{"cur_stt_tp": 0, "cur_stt_vl": {0} }},
                                                             {{"cur_stt_tp": 1, "cur_stt_vl": {1} }}] }})",
                                         gold, crystals));
}

void EconomyTest::SetTotalTime(int64_t seconds) {
  auto& clock = The<Chronometer::TimeModule>();
  clock.FromJson(engine::Json::Object({{"tt", seconds}}));
}

ShopState& EconomyTest::UnreadShop() {
  return State<ShopState>(Config<ShopConfig>(), Config<HubConfig>(), Config<HeroesConfig>(), &liveOps,
                          &liveOps);
}

HeroesState& EconomyTest::OpenHeroes() {
  return State<HeroesState>(Config<HeroesConfig>(), Config<UpgradeHeroesConfig>(), Shop().TemporaryHeroes());
}

// Goes through the manager, so that tests get the state only once ShoppingManager has been built
// on it.
ShopState& EconomyTest::Shop() { return Shopping().Shop(); }

ShoppingManager& EconomyTest::Shopping() {
  // Must be UnreadShop, because Shop() calls this method and the two would recurse without end.
  ShopState& shop = UnreadShop();
  Analytics();
  return Manager<ShoppingManager>(shop, Time(), "player");
}

MetaCurrencyManager& EconomyTest::Money() {
  return Manager<MetaCurrencyManager>(State<CurrenciesState>(), Shopping(), Storyline(),
                                      Config<MainConfig>());
}

AnalyticsManager& EconomyTest::Analytics() { return Manager<AnalyticsManager>(nullptr); }

NewBoardManager& EconomyTest::NewBoard() { return Manager<NewBoardManager>(State<NewBoardState>()); }

HeroesManager& EconomyTest::Heroes() {
  Money();
  // Slots() asks for the same SlotsState, so both managers work on one set of slots.
  return Manager<HeroesManager>(OpenHeroes(), State<SlotsState>(Config<SlotsConfig>()), NewBoard(),
                                Analytics(), Config<MainConfig>(), nullptr);
}

SlotManager& EconomyTest::Slots() {
  Money();
  return Manager<SlotManager>(State<SlotsState>(Config<SlotsConfig>()), OpenHeroes(), Analytics());
}

ChestsManager& EconomyTest::Chests() {
  return Manager<ChestsManager>(State<ChestsState>(Config<ChestsConfig>()), Heroes().State(), Storyline());
}

GoldBonusManager& EconomyTest::GoldBonus() {
  return Manager<GoldBonusManager>(State<GoldBonusState>(), Time());
}

StatusManager& EconomyTest::Status() { return Manager<StatusManager>(Shop().Status(), Time()); }

RewardsManager& EconomyTest::Rewards() {
  // Returning early keeps PostInit and Init below from running a second time.
  if (auto* made = FindThe<RewardsManager>()) return *made;
  // The constructor below does not take these two, so they are asked for here to exist before
  // PostInit runs.
  Slots();
  Status();
  auto& rewards = Manager<RewardsManager>(Money(), Shop().TemporaryHeroes(), Heroes(), Chests(), GoldBonus(),
                                          Config<MainConfig>(), Config<BattleRewardConfig>());
  Shopping().PostInit();
  Shop().TemporaryHeroes().Init();
  return rewards;
}

}  // namespace Tovaru::Game
