#pragma once
#include "game/api/upgrades.h"
#include "game/core/configs/upgrade_properties_config.h"
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

// Level, price and buffs, for properties and categories alike. It takes its start level as it comes.
template <class Interface>
class BaseUpgradeable : public Interface {
 public:
  const engine::Observable<int32_t>& ReactiveLevel() const final { return level; }
  const Price& GetPrice() const final { return price; }
  CurrencyType Currency() const { return price.currency; }
  const engine::Event<>& OnUpgrade() const final { return upgraded; }
  void NotifyUpgrade() const { upgraded.Raise(); }  // its listeners only, not the world

  bool Upgrade(int32_t levels) final {
    if (levels < 0) throw std::out_of_range("Amount of level upgrate can not be below zero!");
    if (levels > 0 && this->IsMaxLevel()) return false;
    SetLevel(level.Get() + std::min(levels, this->MaxLevel() - level.Get()));
    return true;
  }
  void SetLevel(int32_t next) final {
    level = std::max(0, std::min(next, this->MaxLevel()));
    UpdatePrice();
    SendUpgradeEvent();
  }

  float AbsBuffSum() const final { return absBuffSkin; }
  float PercentBuffSum() const final { return percentBuffHero + percentBuffSkin; }
  float PercentBuffHero() const { return percentBuffHero; }
  float PercentBuffSkin() const { return percentBuffSkin; }
  const std::string& KeyHeroBuff() const final { return keyHeroBuff; }
  void SetBuff(float fraction, const std::string& hero) final {
    keyHeroBuff = hero;
    AddTo(percentBuffHero, fraction);
  }
  void RemoveBuff(float fraction) final { SetBuff(-fraction, {}); }
  void SetBuffWithoutHero(float fraction) final { AddTo(percentBuffSkin, fraction); }
  void SetAbsBuffWithoutHero(float value) final { AddTo(absBuffSkin, value); }

 protected:
  BaseUpgradeable(CurrencyType currency, int32_t startLevel) : level(startLevel), price{currency, 0} {}
  virtual void UpdatePrice() = 0;
  virtual void SendUpgradeEvent() { NotifyUpgrade(); }

  engine::Property<int32_t> level;
  Price price;

 private:
  void AddTo(float& buff, float value) {
    buff += value;
    SendUpgradeEvent();
  }

  float percentBuffHero = 0, percentBuffSkin = 0, absBuffSkin = 0;
  std::string keyHeroBuff;
  engine::EventSource<> upgraded;
};

// Every change is also told to the units of the world.
class BaseUpgradeProperty : public BaseUpgradeable<IUpgradeProperty> {
 public:
  const UnitPropertyKey& Key() const { return key; }
  const UpgradePropertyLevelData* GetLevel(int32_t index) const final;
  std::optional<float> CurrentValue() const final;
  float GetCalculatedValue(float levelValue) const final;

 protected:
  BaseUpgradeProperty(UnitPropertyKey key, CurrencyType currency, int32_t startLevel)
      : BaseUpgradeable(currency, startLevel), key(std::move(key)) {}
  virtual const UpgradePropertyLevelData* GetLevelSafe(int32_t index) const = 0;
  void SendUpgradeEvent() final;

 private:
  UnitPropertyKey key;
};

// A property as the player keeps it between battles.
class MetaUpgradeProperty final : public BaseUpgradeProperty {
 public:
  using Levels = std::span<const UpgradePropertyLevelData>;  // they outlive the property
  MetaUpgradeProperty(UnitPropertyKey key, Levels levels, CurrencyType currency, int32_t startLevel);

  int32_t MaxLevel() const override { return int32_t(levels.size()) - 1; }
  std::shared_ptr<MetaUpgradeProperty> Clone() const;  // with the skin's buffs, without those of heroes
  void SetLevels(Levels next);                         // back to level 0, without a new price or an event

 private:
  const UpgradePropertyLevelData* GetLevelSafe(int32_t index) const override {
    return &levels[size_t(index)];
  }
  void UpdatePrice() override;

  Levels levels;
};

// In the order of the level file.
using MetaProperties = std::vector<std::pair<UnitPropertyKey, std::shared_ptr<MetaUpgradeProperty>>>;

// The levels that a battle adds on top of the player's. Its prices begin at the first record in every battle.
class BattleUpgradeProperty final : public BaseUpgradeProperty {
 public:
  BattleUpgradeProperty(UnitPropertyKey key, std::shared_ptr<const MetaUpgradeProperty> property,
                        CurrencyType currency, int32_t startLevel);

  int32_t MaxLevel() const override { return property->MaxLevel() - property->Level(); }

 private:
  const UpgradePropertyLevelData* GetLevelSafe(int32_t index) const override {
    return property->GetLevel(property->Level() + index);
  }
  void UpdatePrice() override;

  std::shared_ptr<const MetaUpgradeProperty> property;
};

// At level L the first L + 1 groups of its properties are open.
class PropertyUpgradeCategory final : public BaseUpgradeable<IUpgradeable> {
 public:
  PropertyUpgradeCategory(std::span<const int32_t> prices, int32_t groupsCount, CurrencyType currency,
                          int32_t startLevel);

  int32_t MaxLevel() const override { return maxLevel; }
  int32_t CurrentPrice() const { return size_t(Level()) < prices.size() ? prices[size_t(Level())] : 0; }

 private:
  void UpdatePrice() override;

  std::span<const int32_t> prices;
  int32_t maxLevel;
};

}  // namespace Tovaru::Game
