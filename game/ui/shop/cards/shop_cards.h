#pragma once
#include "game/meta/shop/shop_item.h"
#include "game/meta/shop/shopping_manager.h"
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

  static void Fields(auto& self, auto& field) {
    field("rewardText", self.rewardText, {.optional = true});
    field("heap", self.heap, {.optional = true});
    field("adsButton", self.adsButton, {.optional = true});
    field("price", self.priceButton);
    field("real", self.realButton);
    field("bonus", self.bonusController, {.optional = true});
  }

 protected:
  ShopItem* shopItem = nullptr;
  engine::Ref<engine::ui::Label> rewardText;
  engine::Bag disp;

 private:
  void ShowHeap() const;
  void Sell(ShopLot lot);

  engine::Ref<CurrencyIconByCountContainer> heap;
  engine::Ref<AdsButton> adsButton;  // no item is sold for an ad: it stays hidden
  engine::Ref<PriceButton> priceButton;
  engine::Ref<RealButton> realButton;
  engine::Ref<PlayerStatusBonusController> bonusController;
};

// Shows what it pays with all bonuses, and during gold madness also what it holds without.
class GoldShopCardItem final : public ShopCardItem {
 public:
  void Init(ShopItem& item) override;
  void UpdateView() override;

  static void Fields(auto& self, auto& field) {
    ShopCardItem::Fields(self, field);
    field("background", self.defaultBackground);
    field("madnessBackground", self.goldMadnessBackground);
    field("madnessReward", self.goldMadnessRewardContainer);
    field("before", self.goldMadnessPrevPriceText);
    field("now", self.goldMadnessNewPriceText);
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

  static void Fields(auto& self, auto& field) {
    field("packPrice", self.packButton);
    field("packCount", self.countText);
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

  static void Fields(auto& self, auto& field) {
    ShopCardItem::Fields(self, field);
    field("info", self.infoButton);
    field("title", self.title);
    field("chest", self.picture);
    field("count", self.countText);
    field("badge", self.badge);
    field("pack", self.profitContainer);
  }

 private:
  const ChestReward* FirstChest() const;  // or none
  void OnShowInfo() const;

  engine::Ref<UIButton> infoButton;
  engine::Ref<engine::ui::Label> title;
  engine::Ref<engine::ui::Image> picture;
  engine::Ref<UIText> countText;
  engine::Ref<engine::Object> badge;  // on the chest that the shop's tab counts
  engine::Ref<ChestProfitContainer> profitContainer;
};

}  // namespace Tovaru::Game
