#pragma once
#include "game/ui/shop/cards/shop_cards.h"

namespace Tovaru::Game {

// Binds the cards below it to items, in their order. Cards that are left over are hidden.
class ShopCardsContainer : public engine::Component, public ITutorialTarget {
 public:
  virtual void Init(std::span<ShopItem* const> items);
  void UpdateCards() const;
  void Disable();
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

 private:
  std::vector<engine::Ref<ShopCardItem>> cardItems;  // those that are bound
};

// During gold madness it has another title, with the time that is left.
class GoldShopCardsContainer final : public ShopCardsContainer {
 public:
  void Init(std::span<ShopItem* const> items) override;
  void OnFrame() override;
  void OnDeactivated() override { seconds.End(); }

  static void Fields(auto& self, auto& field) {
    field("section", self.defaultTitleContainer);
    field("madness", self.goldMadnessTitleContainer);
    field("timerText", self.goldMadnessTimerText);
  }

 private:
  void ShowTitle() const;

  engine::Ref<engine::Object> defaultTitleContainer, goldMadnessTitleContainer;
  engine::Ref<engine::ui::Label> goldMadnessTimerText;
  engine::Subscription seconds;
};

}  // namespace Tovaru::Game
