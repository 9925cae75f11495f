#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/currencies/drop_bar.h"
#include "game/ui/progression/cards/card_containers.h"

namespace Tovaru::Game {

enum class CardsAdditionalCanvasType : int32_t { DetailedCardInfo = 0, AcceptLevelUp = 1, AcceptBuyCard = 2 };

// What the view over the cards is opened with.
struct CardsAdditionalCanvasData {
  CardsAdditionalCanvasType type = CardsAdditionalCanvasType::DetailedCardInfo;
  CardInfo* card = nullptr;  // none for a purchase
  Price price;
  engine::Ref<CardsCollectionContainer> collection;
  engine::Ref<EquippedCardsContainer> equipped;
};

// The player's cards, and the slots in which they work.
class CardsCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("back", self.close, {.required = true});
    field("collection", self.collection, {.required = true});
    field("slots", self.equipped, {.required = true});
    field("currencies", self.currencyContainer, {.required = true});
    field("addCrystals", self.addCrystalsButton, {.required = true});
    field("addGold", self.addSoftButton, {.required = true});
  }

 private:
  void InitCheat(const engine::Ref<UIButton>& button, CurrencyType type);
  void Confirm(CardsAdditionalCanvasType type, CardInfo* card, const PurchaseCheck& check);
  engine::Task<> OpenDetail(CardsAdditionalCanvasType type, CardInfo* card, Price price);

  engine::Ref<UIButton> close, addCrystalsButton, addSoftButton;
  engine::Ref<CardsCollectionContainer> collection;
  engine::Ref<EquippedCardsContainer> equipped;
  engine::Ref<CurrencyContainerDrop> currencyContainer;
  LazyInject<CardsManager> cards;
};

// One card in detail, or the price of a card or a level to confirm.
class CardsAdditionalCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("close", self.closeButton, {.required = true});
    field("shade", self.shade, {.required = true});
    field("heading", self.heading, {.required = true});
    field("card", self.cardViewItem, {.required = true});
    field("showcase", self.mysteryCard, {.required = true});
    field("description", self.description, {.required = true});
    field("gain", self.propertyValuesText, {.required = true});
    field("accept", self.acceptButton, {.required = true});
  }

 private:
  void ShowRequest() const;
  void Accept();

  engine::Ref<UIButton> closeButton, shade;
  engine::Ref<engine::ui::Label> heading, description, propertyValuesText;
  engine::Ref<CardViewItem> cardViewItem;
  engine::Ref<engine::Object> mysteryCard;
  engine::Ref<UpgradePropertyButton> acceptButton;
  CardsAdditionalCanvasData request;
};

}  // namespace Tovaru::Game
