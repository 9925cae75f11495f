#pragma once
#include "game/battle/flow/records/battle_state.h"

namespace Tovaru::Game {

class IGBonusUpgradeManager;
class ITakeBattleCurrencyEvents;

// All that is earned in a battle comes in here. Found in "core".
class CurrencyMultiplyManager {
 public:
  CurrencyMultiplyManager(BattleCurrencyManager& wallet, BattleState& state, const IBattleManager& battle)
      : wallet(wallet), state(state), battle(battle) {}

  // The battle's own currency can be spent at once; all others wait in the record for the end screen. Outside
  // of battles nothing is earned.
  void SetCurrency(CurrencyType type, double amount);

  // What the player's bonuses and a property of his make of a reward. The key may be empty.
  // This one includes the location's, and is 1 at least.
  float GetUpgradeFactor(const UnitPropertyKey& key, CurrencyType type) const;
  float GetUpgradeValue(const UnitPropertyKey& key, CurrencyType type) const;
  float GBonusFactor(CurrencyType type) const;
  float LocationFactor() const;

  // The battle's properties that raise what kills and waves pay. None where it does not have one.
  using Property = std::shared_ptr<IUpgradeProperty>;
  Property BattleProperty() const { return Find(UnitPropertyKeys::rewardUnitBattle); }
  Property BattleReward() const { return Find(UnitPropertyKeys::rewardWaveBattle); }
  Property SoftProperty() const { return Find(UnitPropertyKeys::rewardUnitSoft); }
  Property SoftReward() const { return Find(UnitPropertyKeys::rewardWaveSoft); }

 private:
  Property Find(const UnitPropertyKey& key) const;
  float LevelValue(const UnitPropertyKey& key) const;

  BattleCurrencyManager& wallet;
  BattleState& state;
  const IBattleManager& battle;
  LazyInject<IGBonusUpgradeManager> bonuses;
  LazyInject<ITakeBattleCurrencyEvents> quests;
};

}  // namespace Tovaru::Game
