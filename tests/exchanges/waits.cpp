/*
 * Pairs ways to set something going with ways to read how many seconds it still needs, in one
 * table that AllWaits hands out. The functions keep nothing themselves: they look the game's
 * managers up through The at each call, so they need a running game. A caller takes a row, calls
 * begin, and then follows secondsLeft down towards zero.
 */
#include "framework/time/time_module.h"
#include "game/bonuses/global/bonus_conditions.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/shop/shop_state.h"
#include "tests/exchanges/trader.h"
#include "tests/exchanges/wait.h"

namespace app {

using namespace Tovaru::Game;
using engine::The;

namespace {

// ---- In a laboratory ----

const auto& Lab() { return *The<LabsUpgradeManager>().Labs().Find("bolts"); }

// The lab has to be one level short of its last before the research starts, so ReachLastResearch
// comes first.
void BeginResearch(Trader& trader) {
  ReachLastResearch(trader);
  if (!The<LabsUpgradeManager>().BeginResearch(Lab().entity))
    throw std::runtime_error("The research cannot begin");
}

// The component is on the lab's entity while a research runs; without it nothing is left to wait
// for, hence 0.
double ResearchLeft() {
  const auto* running = Lab().entity.TryGet<Components::LabPayAcceleration>();
  return running ? double(running->research->TimeLeft()) : 0;
}

// ---- Bonuses ----

const auto& Bounty() { return *The<GBonusUpgradeManager>().Bonuses().Find("royal_bounty"); }

void BuyBounty(Trader&) {
  if (!The<GBonusUpgradeManager>().Pay(Bounty().entity))
    throw std::runtime_error("The bonus cannot be bought");
}

// A bonus that is not running has no timer, and counts as over.
double BountyLeft() {
  const auto& timer = *Bounty().info->GetCancelCondition<Blueprints::TimerBonusConditionTask>();
  return timer.TimerIsExist() ? double(timer.TimeLeft()) : 0;
}

// ---- What fills ----

void SpendEnergy(Trader&) {
  while (The<HellModeState>().SpendEnergy()) {
  }
}

// The unit being restored has its own remaining time, and the others take a full period each. With
// 3 missing, 10 seconds to the next and a rate of 60, that is 10 + 2 * 60 = 130.
double EnergyLeft() {
  const auto& state = The<HellModeState>();
  const int32_t missing = state.Config().maxEnergy - state.EnergyCount();
  return missing > 0 ? state.EnergyRestoreTime() + (missing - 1) * state.Config().energyRegenRate : 0;
}

// Ticks that still fit, times the length of a tick: room for 100 at 5 a tick of 2 seconds gives 40
// seconds.
double MineLeft() {
  const auto& mine = The<IMineManager>();
  const double room = mine.SoftCurrentMaxCapacity() - mine.SoftCurrent();
  return room * mine.SoftCurrentTickTime() / mine.SoftCurrentTickSize();
}

// ---- The shop ----

// Nothing begins this one any more, but older saves have it.
void CountKeys(Trader&) {
  The<ShopState>().KeysStorage().ReadSave(engine::Json::Object({{"ks_dl_tmr", 20 * kHour}}));
}

constexpr double kLongGame = 1000 * kDay;

// Wait holds plain function pointers, so the lambdas here cannot capture anything.
const Wait kWaits[] = {
    {"a research", BeginResearch, ResearchLeft},
    {"the status reward", [](Trader&) { The<ShopState>().Status().OnTakeReward(); },
     [] { return The<ShopState>().Status().RewardTimer(); }},
    {"the gold bonus", [](Trader&) { The<GoldBonusManager>().AddGoldBonusTime(20 * kHour); },
     [] { return The<GoldBonusManager>().State().time; }},
    {"a bonus that ends", BuyBounty, BountyLeft},
    {"energy for hell", SpendEnergy, EnergyLeft},
    {"the mine", [](Trader&) { The<IMineManager>().TakeReward(false); }, MineLeft},
    {"the day of keys", CountKeys, [] { return The<ShopState>().KeysStorage().DailyTimer(); }},
    // Chests, gifts, lent heroes, offers and spins wait for a time of this clock.
    {"the game's clock", [](Trader&) {},
     [] { return kLongGame - double(The<Tovaru::Chronometer::TimeModule>().TotalTime()); }}};

}  // namespace

// The level is set before the conditions start, so that they start for the last research and not
// for an earlier one.
void ReachLastResearch(Trader&) {
  const auto& [lab, entity] = Lab();
  lab->SetLevelGlobalUpgrade(lab->MaxLevelUpgrades() - 1);
  entity.Get<Components::LabContainer>().StartExecutionConditionsLevelProcess(entity);
}

std::span<const Wait> AllWaits() { return kWaits; }

}  // namespace app
