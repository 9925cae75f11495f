/*
 * Enters the configs, tasks, views and systems of bonuses and laboratories in their tables, with
 * DeclareBonuses() as the single way in. Tasks are entered under short names, apart from their
 * class names. Views and systems are left to functions of their own, as their types are not
 * visible here.
 */
#include "game/bonuses/declare.h"

#include "game/bonuses/global/bonus_conditions.h"
#include "game/bonuses/global/bonus_rewards.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/lab_rewards.h"
#include "game/bonuses/labs/random_upgrade_timers.h"

namespace Tovaru::Game {

using namespace Blueprints;

namespace {

// Conditions come first, then the rewards of a level.
void DeclareBonusTasks() {
  AddTask<AdsViewConditionBonusTask>("AdsView");
  AddTask<PurchaseBonusConditionTask>("PayCurrency");
  AddTask<GoldBonusConditionTask>("GoldBonus");
  AddTask<GoldMadnessConditionTask>("GoldMadness");
  AddTask<BenefitBonusConditionTask>("Benefit");
  AddTask<InstantBonusConditionTask>("Instant");
  AddTask<BattleCountBonusConditionTask>("BattleCount");
  AddTask<LocationBonusConditionTask>("Location");
  AddTask<TimerBonusConditionTask>("Timer");
  AddTask<UnitPropertyBonusConditionTask>("UnitProperty");

  AddTask<AllCurrencyGBonusTask>("AllCurrency");
  AddTask<ShopCurrencyGBonusTask>("ShopCurrency");
  AddTask<BattlePassGBonusTask>("BattlePass");
  AddTask<UnitPropertyUpgradeBonusTask>("UnitUpgrade");
}

// PayCurrency, Timer, UnitProperty and UnitUpgrade also stand in the list for bonuses, but with
// other types. Whoever changes one of them has to look at both lists.
void DeclareLabTasks() {
  AddTask<PurchaseLabConditionTask>("PayCurrency");
  AddTask<TimerLabConditionTask>("Timer");
  AddTask<LocationWaveLabConditionTask>("LocationWave");
  AddTask<UnitPropertyLabConditionTask>("UnitProperty");

  // The content rules demand this trigger in every level that has PropertyRandomUpgrade as a
  // reward.
  AddTask<TimerLabRandomUpgradesTrigger>("TimerLabRandomUpgrades");
  AddTask<UnitPropertyUpgradeLabTask>("UnitUpgrade");
  AddTask<UnitPropertyUpgradeRandomLabTask>("PropertyRandomUpgrade");
}

}  // namespace

void DeclareBonuses() {
  auto& configs = The<engine::TypeTable<Providers::Configs::BaseConfig>>();
  configs.Add<BonusPropertiesConfig>("BonusPropertiesConfig");
  configs.Add<LabPropertiesConfig>("LabPropertiesConfig");
  DeclareBonusTasks();
  DeclareLabTasks();
  DeclareBonusViews();
  DeclareLabViews();
  Systems::DeclareBonusSystems();
  Systems::DeclareLabSystems();
}

}  // namespace Tovaru::Game
