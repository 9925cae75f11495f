#pragma once
#include "foundation/base/di.h"
#include "game/api/global_bonuses.h"
#include "game/bonuses/global/bonus_components.h"
#include "game/bonuses/global/bonus_info.h"
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

class MetaCurrencyManager;
class MetaState;

// Owns the global bonuses, keeps them in the save, sells them, and adds up what they give. All factors are
// fractions.
class GBonusUpgradeManager final : public IGBonusUpgradeManager {
 public:
  GBonusUpgradeManager(const BonusPropertiesConfig& config, MetaState& meta, World& world);

  const Models<Components::GBonusInfo>& Bonuses() const { return bonuses; }
  void CreateEntitiesCache() { bonuses.CreateEntities(world); }
  bool HasOpenAnyBonus() const { return bonuses.AnyHas<Components::GBonusOpenTag>(); }

  PurchaseCheck CheckPay(Entity bonus) const;  // for one that waits to be paid
  bool Pay(Entity bonus);                      // it opens in the next frame

  // Of the rewards that are in force.
  float GetCurrencyUpgradePercent(CurrencyType currency) const override;
  float GetShopCurrencyUpgradePercent(CurrencyType currency) const override;

  // Of the levels that have such a condition, in the bonuses that are open; the totals count closed ones too.
  float GetLocationPercentFactor(int32_t locationIndex) const;
  float GetGoldBonusPercentFactor() const;
  float GetTotalGoldBonusPercentFactor() const;
  float GetBenefitPercentFactor() const;
  float GetTotalBenefitPercentFactor() const;
  float GetGoldMadnessPercentFactor() const;  // 0 unless its pass runs
  float GetTotalGoldMadnessPercentFactor() const;
  float GetFinalAllCurrencyGBonusFactor(int32_t locationIndex) const override;  // the four together
  // The gold of all others that are in force, like the town crier: only battles are paid by them.
  float GetRunningPercentFactor() const;
  float GetBattleFactor(int32_t locationIndex) const;  // all of these

  const engine::Event<const BonusPropertyKey&>& OnUpgrade() const { return upgraded; }  // it has a new level
  void SendUpgradeEvent(const BonusPropertyKey& key) { upgraded.Raise(key); }

 private:
  World& world;
  Models<Components::GBonusInfo> bonuses;
  LazyInject<MetaCurrencyManager> money;
  engine::EventSource<const BonusPropertyKey&> upgraded;
  engine::Subscription saving;
};

}  // namespace Tovaru::Game
