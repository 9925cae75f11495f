#pragma once
#include "game/api/names.h"
#include "game/meta/battle_bonuses/bonus_config.h"

namespace Tovaru::Game {

namespace Components {

struct BonusExplosionEnemyData {
  Vec2 positionExplosion;
};
struct BonusLifestealKillData {
  float healthUnit = 0;  // the full health of who was killed
};
struct TakeBonusExplosionDamageTag {};  // killed by such an explosion, so it sets off no other

}  // namespace Components

// Which offers of bonuses are due in a battle, and what the chosen ones add up to. Nothing of it is saved.
class BonusManager {
 public:
  static constexpr size_t kChoices = 3;
  explicit BonusManager(const BonusConfig& config);

  void InitBonuses();
  void ResetBonuses();  // an explosion stays enabled

  // The choices of the first offer that is due, which is made only this once. None when none is due.
  std::optional<std::vector<const RewardBonus*>> CheckBonuses();
  void AddExcludedBonuses(TypeReward type);

  void AddPowerBonus(float power) { powerAdded.Raise(power); }
  void AddHPBonus(float power) { healthAdded.Raise(power); }
  const engine::Event<float>& OnAddPower() const { return powerAdded; }
  const engine::Event<float>& OnAddHP() const { return healthAdded; }

  void EnableBonusExplosionEnemy(const RewardBonus& bonus) { explosion = &bonus; }
  const RewardBonus* ExplosionEnemyData() const { return explosion; }  // or none
  void EnableBonusLifestealForKill(const RewardBonus& bonus) { lifestealPercent += bonus.GetProcentHeal(); }
  float BonusLifestealPercentStack() const { return lifestealPercent; }

  void BonusHandler(Entity killed, World& world) const;

 private:
  struct Offer {
    const BonusItem* item = nullptr;
    std::vector<std::shared_ptr<BonusOfferCondition>> conditions;
    bool wasMade = false;
  };
  std::vector<const RewardBonus*> Draw(const BonusItem& item) const;

  std::vector<Offer> offers;
  std::vector<TypeReward> excluded;
  const RewardBonus* explosion = nullptr;
  float lifestealPercent = 0;
  engine::EventSource<float> powerAdded, healthAdded;
};

}  // namespace Tovaru::Game
