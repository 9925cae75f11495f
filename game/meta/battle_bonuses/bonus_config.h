#pragma once
#include "engine/core/event.h"
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/configs_provider.h"
#include "game/meta/open_actions/command.h"

// Bonuses that a battle could offer the player to choose from: content/config/meta/battle_bonuses.json.
namespace Tovaru::Game {

enum class TypeReward : int32_t {
  SoftCurrency = 1,
  HardCurrency = 2,
  BattleCurrency = 3,
  Heal = 4,
  MultiShot = 5,
  Power = 6,
  HP = 7,
  DoubleAttack = 8,
  ExplosionEnemy = 9,
  LifestealForKill = 10
};
enum class TypeRewardData : int32_t { Procent = 0, HP = 1, Damage = 2, Delay = 3, Radius = 4 };
engine::NameTable<TypeReward> EnumNames(TypeReward);
engine::NameTable<TypeRewardData> EnumNames(TypeRewardData);

struct RewardBonus {
  struct RewardData {
    TypeRewardData kind = TypeRewardData::Procent;
    float value = 0;

    static void Fields(auto& self, auto& field) {
      field("kind", self.kind, {.required = true});
      field("value", self.value);
    }
  };
  TypeReward typeReward = TypeReward::Heal;
  AddressableSprites::AddressableSprite img;
  std::string title, desc;  // text keys
  std::vector<RewardData> data;

  const RewardData* GetRewardData(TypeRewardData kind) const;          // or none
  float ValueOf(TypeRewardData kind) const;                            // 0 without one
  float GetRadius() const { return ValueOf(TypeRewardData::Radius); }  // of an explosion
  float GetProcentDamage() const { return ValueOf(TypeRewardData::Damage); }
  float GetProcentHeal() const { return ValueOf(TypeRewardData::HP); }  // of life stolen

  static void Fields(auto& self, auto& field) {
    field("typeReward", self.typeReward, {.required = true});
    field("img", self.img);
    field("title", self.title);
    field("desc", self.desc);
    field("data", self.data);
  }
};

// When a battle offers its bonuses.
class BonusOfferCondition {
 public:
  virtual ~BonusOfferCondition() = default;
  virtual void Init() = 0;  // begins to count
  virtual bool CheckCondition() = 0;
  virtual void ResetCondition() = 0;
};

// Holds once the battle has brought in so much of its currency, however much was spent.
class ConditionCheckBattleCurrency final : public BonusOfferCondition {
 public:
  void Init() override;
  bool CheckCondition() override;
  void ResetCondition() override { counting = nullptr; }

  static void Fields(auto& self, auto& field) { field("targetCount", self.targetCount, {.min = 0}); }

 private:
  int32_t targetCount = 0;
  double currentValue = 0;
  std::shared_ptr<engine::Subscription> counting;
};

// One offer: it is made once, when all its conditions hold.
struct BonusItem {
  std::vector<RewardBonus> rewards;
  std::vector<std::shared_ptr<const Maker<BonusOfferCondition>>> conditions;

  static void Fields(auto& self, auto& field) {
    field("rewards", self.rewards);
    field("conditions", self.conditions);
  }
};

// The bonuses among which a player chooses in a battle.
struct BonusConfig : Providers::Configs::BaseConfig {
  std::vector<BonusItem> bonusItems;

  static void Fields(auto& self, auto& field) { field("bonusItems", self.bonusItems); }
};

void DeclareBattleBonuses();

}  // namespace Tovaru::Game
