#pragma once
#include "game/meta/shop/shop_item.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/purchases/real_button.h"
#include "game/ui/shop/cards/card_parts.h"

namespace Tovaru::Game {

// An item of the shop with the button that buys it, for currency or for real money.
class ShopCardItem : public engine::Component, public ITutorialTarget {
 public:
  virtual void Init(ShopItem& item);
  virtual void UpdateView();
  virtual void Disable();  // until the next Init

  // It is free from now on, until it is bound again.
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("rewardText", self.rewardText);
    field("heap", self.heap);
    field("adsButton", self.adsButton);
    field("price", self.priceButton, {.required = true});
    field("real", self.realButton, {.required = true});
    field("bonus", self.bonusController);
  }

 protected:
  ShopItem* shopItem = nullptr;
  engine::Ref<engine::ui::Label> rewardText;
  engine::Bag disp;

 private:
  void ShowHeap() const;
  void GetRewards() const;

  engine::Ref<CurrencyIconByCountContainer> heap;
  engine::Ref<AdsButton> adsButton;  // no item is sold for an ad: it stays hidden
  engine::Ref<PriceButton> priceButton;
  engine::Ref<RealButton> realButton;
  engine::Ref<PlayerStatusBonusController> bonusController;
};

// During gold madness it shows what it used to hold, and what it holds now.
class GoldShopCardItem final : public ShopCardItem {
 public:
  void UpdateView() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ShopCardItem::Fields(self, field);
    field("background", self.defaultBackground, {.required = true});
    field("madnessBackground", self.goldMadnessBackground, {.required = true});
    field("madnessReward", self.goldMadnessRewardContainer, {.required = true});
    field("before", self.goldMadnessPrevPriceText, {.required = true});
    field("now", self.goldMadnessNewPriceText, {.required = true});
  }

 private:
  engine::Ref<engine::Object> defaultBackground, goldMadnessBackground, goldMadnessRewardContainer;
  engine::Ref<engine::ui::Label> goldMadnessPrevPriceText, goldMadnessNewPriceText;
};

// The same item several times at once, for less. Hidden when it is not sold so.
class ChestProfitContainer final : public engine::Component {
 public:
  void Init(const ShopItem& item);
  void UpdateView() { packButton->UpdatePrice(); }
  void Disable() { packButton->Disable(); }
  const engine::Event<>& OnSuccess() const { return packButton->OnSuccess(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("packPrice", self.packButton, {.required = true});
    field("packCount", self.countText, {.required = true});
  }

 private:
  engine::Ref<PriceButton> packButton;
  engine::Ref<UIText> countText;
};

// A chest in the shop.
class ChestShopCardItem final : public ShopCardItem {
 public:
  void Init(ShopItem& item) override;
  void UpdateView() override;
  void Disable() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ShopCardItem::Fields(self, field);
    field("info", self.infoButton, {.required = true});
    field("title", self.title, {.required = true});
    field("chest", self.picture, {.required = true});
    field("count", self.countText, {.required = true});
    field("badge", self.badge, {.required = true});
    field("pack", self.profitContainer, {.required = true});
  }

 private:
  const ChestReward* FirstChest() const;  // or none
  void OnShowInfo() const;
  void GetRewardsPack() const;

  engine::Ref<UIButton> infoButton;
  engine::Ref<engine::ui::Label> title;
  engine::Ref<engine::ui::Image> picture;
  engine::Ref<UIText> countText;
  engine::Ref<engine::Object> badge;  // on the chest that the shop's tab counts
  engine::Ref<ChestProfitContainer> profitContainer;
};

}  // namespace Tovaru::Game
