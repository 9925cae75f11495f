#pragma once
#include "framework/router/rout_container.h"
#include "game/battle/ui/alerts/dog_offers.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/upgrade_button.h"
#include "game/ui/kit/widgets/rig_container.h"

namespace Tovaru::Game {

// A property with its value before and after the dog's levels.
class PropertyMopsUpgradeItem : public engine::Component {
 public:
  static void Fields(auto& self, auto& field) {
    field("property", self.property);
    field("name", self.name);
    field("current", self.current);
    field("next", self.next);
  }

 protected:
  void Show(const std::optional<DogUpgrade>& upgrade, bool isGiven);  // hidden without one

 private:
  engine::Ref<UpgradePropertyIconItem> property;
  engine::Ref<engine::ui::Label> name, current, next;
};

// The dog's gift. The player has it already, and only says thanks.
class PropertyFreeMopsUpgradeItem final : public PropertyMopsUpgradeItem {
 public:
  void Init(const std::optional<DogUpgrade>& gift, engine::Bag& disp);

  static void Fields(auto& self, auto& field) {
    PropertyMopsUpgradeItem::Fields(self, field);
    field("take", self.take);
    field("taken", self.taken);
  }

 private:
  engine::Ref<UIButton> take;
  engine::Ref<engine::Object> taken;
};

// A property that the dog raises for an extra reward's button.
class PropertyAdsMopsUpgradeItem final : public PropertyMopsUpgradeItem {
 public:
  void Init(const std::optional<DogUpgrade>& offer, engine::Bag& disp);
  const engine::Event<>& OnSuccess() const { return reward->OnSuccess(); }

  static void Fields(auto& self, auto& field) {
    PropertyMopsUpgradeItem::Fields(self, field);
    field("reward", self.reward);
  }

 private:
  engine::Ref<AdsButton> reward;
};

// The dog's offer to heal the castle.
class CastleHealthRestoreItem final : public engine::Component {
 public:
  void Init(const DogMopsAlertViewModel& model, engine::Bag& disp);
  const engine::Event<>& OnSuccess() const { return reward->OnSuccess(); }

  static void Fields(auto& self, auto& field) {
    field("amount", self.amount);
    field("reward", self.reward);
  }

 private:
  engine::Ref<engine::ui::Label> amount;
  engine::Ref<AdsButton> reward;
};

// The dog has been tapped: its gift, and one more thing to take. The battle waits meanwhile.
class DogMopsAlertCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    field("dog", self.dog);
    field("close", self.close);
    field("shade", self.shade);
    field("gift", self.gift);
    field("offers", self.offers, {.required = true});
    field("repair", self.repair);
  }

 private:
  void InitItems(const DogMopsAlertViewModel& model);

  engine::Ref<RigContainer> dog;
  engine::Ref<UIButton> close, shade;
  engine::Ref<PropertyFreeMopsUpgradeItem> gift;
  std::vector<engine::Ref<PropertyAdsMopsUpgradeItem>> offers;
  engine::Ref<CastleHealthRestoreItem> repair;
  bool holdsBattle = false;
};

}  // namespace Tovaru::Game
