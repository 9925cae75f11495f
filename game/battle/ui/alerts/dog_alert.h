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
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("property", self.property, {.required = true});
    field("name", self.name, {.required = true});
    field("current", self.current, {.required = true});
    field("next", self.next, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PropertyMopsUpgradeItem::Fields(self, field);
    field("take", self.take, {.required = true});
    field("taken", self.taken, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PropertyMopsUpgradeItem::Fields(self, field);
    field("reward", self.reward, {.required = true});
  }

 private:
  engine::Ref<AdsButton> reward;
};

// The dog's offer to heal the castle.
class CastleHealthRestoreItem final : public engine::Component {
 public:
  void Init(const DogMopsAlertViewModel& model, engine::Bag& disp);
  const engine::Event<>& OnSuccess() const { return reward->OnSuccess(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("amount", self.amount, {.required = true});
    field("reward", self.reward, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("dog", self.dog, {.required = true});
    field("close", self.close, {.required = true});
    field("shade", self.shade, {.required = true});
    field("gift", self.gift, {.required = true});
    field("offers", self.offers, {.required = true});
    field("repair", self.repair, {.required = true});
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
