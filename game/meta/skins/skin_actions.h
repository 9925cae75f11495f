#pragma once
#include "game/meta/open_actions/castle_actions.h"
#include "game/meta/skins/skin_collection.h"

// What wearing a skin does.
namespace Tovaru::Game {

class IUpgradeProperty;
class MetaState;

// Raises one of the player's properties, once, for as long as the skin is worn.
class BonusSkinAction : public ICommand, public IUpgradePercentAction {
 public:
  const UnitPropertyKey& GetPropertyKey() const final { return propertyKey; }
  float GetPercent() const final { return percent; }
  engine::Task<> Execute(bool) final {
    SetApplied(true);
    return {};
  }
  void Undo() final { SetApplied(false); }

 protected:
  virtual void AddTo(IUpgradeProperty& property, float sign) const = 0;
  UnitPropertyKey propertyKey;
  float percent = 0;

 private:
  void SetApplied(bool isOn);
  LazyInject<MetaState> meta;
  bool isApplied = false;
};

// Adds to the value itself: for properties that are shares, 5 makes 0.10 into 0.15.
class SetAbsBonusPropertySkinAction final : public BonusSkinAction {
 public:
  static void Fields(auto& self, auto& field) {
    field("propertyKey", self.propertyKey, {.required = true});
    field("valueAbs", self.percent, {.min = 0, .max = 100});
  }

 private:
  void AddTo(IUpgradeProperty& property, float sign) const override;
};

// A property is better by some percent while the skin is worn.
class SetBonusPropertySkinAction final : public BonusSkinAction {
 public:
  static void Fields(auto& self, auto& field) {
    field("propertyKey", self.propertyKey, {.required = true});
    field("valuePercent", self.percent, {.min = 0, .max = 100});
    field("isDecrease", self.isDecrease);
    field("invisibleRatio", self.invisibleRatio);
  }

 private:
  void AddTo(IUpgradeProperty& property, float sign) const override;
  bool isDecrease = false;
  float invisibleRatio = 1;  // so much of what is shown is applied
};

// Covers the default look. Taking it off changes nothing in the world: the next skin brings its own look.
template <Building kBuilding>
class CustomLookAction final : public LookAction {
 public:
  CustomLookAction() : LookAction(kBuilding) {}
  void Undo() override { Look().SetCustom({}); }

 private:
  void Note(BuildingLook& look) const override { look.SetCustom(rigId); }
};
using SetPlayerCastleSkinAction = CustomLookAction<Building::MainCastle>;
using SetPlayerTowerSkinAction = CustomLookAction<Building::Tower>;

// The skin costs money of the game.
class OnePaymentSkinComponent final : public SkinPaymentAction {
 public:
  bool IsRealPrice() const override { return false; }
  Price GetPrice() const override { return {currencyType, value}; }

  static void Fields(auto& self, auto& field) {
    field("value", self.value, {.required = true, .min = 0});
    field("currencyType", self.currencyType);
  }

 private:
  float value = 0;
  CurrencyType currencyType = CurrencyType::Soft;
};

// The skin is sold in the store, for real money.
class RealPaymentSkinComponent final : public SkinPaymentAction {
 public:
  bool IsRealPrice() const override { return true; }
  Price GetPrice() const override { return {}; }

  static void Fields(auto&, auto&) {}
};

}  // namespace Tovaru::Game
