#pragma once
#include "game/bonuses/global/bonus_blueprint.h"
#include "game/bonuses/global/bonus_components.h"
#include "game/bonuses/levels/property_tasks.h"

namespace Tovaru::GameCore::Features::BattlePass {
class IBattlePasses;
}
namespace Tovaru::Game {
class GoldBonusState;
}

// None of these is saved: after a restart the rewards of a bonus in force simply run again.
namespace Tovaru::Game::Blueprints {

// Adds a percent to one of the entity's tables, once, until it is cancelled.
class CurrencyGBonusTask : public BonusUpgradeLevelTask {
 public:
  CurrencyType CurrencyApply() const { return currencyType; }
  int32_t PercentApply() const { return percentApply; }
  bool TryRun(Entity bonus) final;
  void Cancel(Entity bonus) final;

  static void Fields(auto& self, auto& field) {
    field("currencyType", self.currencyType);
    field("percentApply", self.percentApply, {.required = true, .min = -300, .max = 300});
  }

 protected:
  using Table = GBonusUpgradeValues::ByCurrency GBonusUpgradeValues::*;
  explicit CurrencyGBonusTask(Table table) : table(table) {}

 private:
  void Add(Entity bonus, int32_t percent) const;

  CurrencyType currencyType = CurrencyType::Soft;
  int32_t percentApply = 0;
  Table table;
  Entity appliedTo;
};

// More money of every kind from battles.
struct AllCurrencyGBonusTask final : CurrencyGBonusTask {
  AllCurrencyGBonusTask() : CurrencyGBonusTask(&GBonusUpgradeValues::currency) {}
};

// More money for the same price in the shop.
struct ShopCurrencyGBonusTask final : CurrencyGBonusTask {
  ShopCurrencyGBonusTask() : CurrencyGBonusTask(&GBonusUpgradeValues::shopCurrency) {}
};

// Starts a battle pass. One of gold madness is started once, until an instant condition allows the next.
class BattlePassGBonusTask final : public BonusUpgradeLevelTask {
 public:
  void OnCreated(const OverridesContainer&);
  int32_t BattlePassId() const { return battlePassId; }
  bool TryRun(Entity bonus) override;

  static void Fields(auto& self, auto& field) {
    field("battlePassId", self.battlePassId, {.required = true});
  }

 private:
  int32_t battlePassId = 0;
  bool isGoldMadness = false;
  const GameCore::Features::BattlePass::IBattlePasses* passes = nullptr;
  LazyInject<GoldBonusState> goldBonus;
};

// A property is better by some percent while the bonus runs.
class UnitPropertyUpgradeBonusTask final : public BonusUpgradeLevelTask, public PropertyPercentReward {
 public:
  bool TryRun(Entity bonus) override;

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true, .key = ""});
    field("percent", self.percent, {.min = -100, .max = 100});
  }
};

}  // namespace Tovaru::Game::Blueprints
