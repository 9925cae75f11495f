#pragma once
#include "game/api/upgrades.h"
#include "game/core/configs/battle_reward_config.h"

namespace Tovaru::Game {

class BattleState;

// Levels of a property of the battle.
struct DogUpgrade {
  UnitPropertyKey key;
  std::shared_ptr<IUpgradeProperty> property;
  int32_t levels = 0;
};

// What the dog has brought and what else it offers. The offers are drawn anew with every question.
class DogMopsAlertViewModel {
 public:
  DogMopsAlertViewModel(const DogMopsData& config, const BattleState& state) : config(config), state(state) {}

  std::optional<DogUpgrade> GetLastFreeUpgrade() const;  // it has been given already
  bool IsAvailableGenerateRewards() const { return !Upgradable().empty(); }
  std::optional<DogUpgrade> GenerateAdsReward() const;
  static void UpgradeProperty(const DogUpgrade& upgrade);  // for nothing

  bool CanActivateCastleHealthRestore() const;
  std::string GetCastleHealthRestorePercent() const;
  void RestoreCastleHealth() const;

 private:
  std::vector<DogUpgrade> Upgradable() const;

  const DogMopsData& config;
  const BattleState& state;
};

}  // namespace Tovaru::Game
