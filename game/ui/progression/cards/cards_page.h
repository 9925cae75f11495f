/*
 * Declares the page with the collection and its slots, the view opened over it, and the data
 * passed from one to the other. The page sends a CardsAdditionalCanvasData through the router, and
 * the view acts on the containers carried inside it. Both classes bind their widgets by name in
 * Fields, where none is marked optional.
 */
#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/currencies/drop_bar.h"
#include "game/ui/progression/cards/card_containers.h"

namespace Tovaru::Game {

// Decides what accepting does; for DetailedCardInfo the accept button is hidden.
enum class CardsAdditionalCanvasType : int32_t { DetailedCardInfo = 0, AcceptLevelUp = 1, AcceptBuyCard = 2 };

// What the view over the cards is opened with.
struct CardsAdditionalCanvasData {
  // The default asks for nothing to be bought, so an emptied request is harmless to accept.
  CardsAdditionalCanvasType type = CardsAdditionalCanvasType::DetailedCardInfo;
  // Borrowed, not owned. AcceptLevelUp dereferences it, so it must be set for that type.
  CardInfo* card = nullptr;  // none for a purchase
  // Left at its default for DetailedCardInfo, which has no price to show.
  Price price;
  // Carries out the accepted purchase or level-up on the page's behalf.
  engine::Ref<CardsCollectionContainer> collection;
  engine::Ref<EquippedCardsContainer> equipped;
};

// The player's cards, and the slots in which they work.
class CardsCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  static void Fields(auto& self, auto& field) {
    field("back", self.close);
    field("collection", self.collection);
    field("slots", self.equipped);
    field("currencies", self.currencyContainer);
    field("addCrystals", self.addCrystalsButton);
    field("addGold", self.addSoftButton);
  }

 private:
  void InitCheat(const engine::Ref<UIButton>& button, CurrencyType type);
  void Confirm(CardsAdditionalCanvasType type, CardInfo* card, const PurchaseCheck& check);
  engine::Task<> OpenDetail(CardsAdditionalCanvasType type, CardInfo* card, Price price);

  // The two add buttons appear only in debug mode.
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

  static void Fields(auto& self, auto& field) {
    field("close", self.closeButton);
    field("shade", self.shade);
    field("heading", self.heading);
    field("card", self.cardViewItem);
    field("showcase", self.mysteryCard);
    field("description", self.description);
    field("gain", self.propertyValuesText);
    field("accept", self.acceptButton);
  }

 private:
  void ShowRequest() const;
  void Accept();

  engine::Ref<UIButton> closeButton, shade;
  engine::Ref<engine::ui::Label> heading, description, propertyValuesText;
  engine::Ref<CardViewItem> cardViewItem;
  // Shown in place of `cardViewItem` when the request has no card.
  engine::Ref<engine::Object> mysteryCard;
  engine::Ref<UpgradePropertyButton> acceptButton;
  // Filled in Init before anything is drawn, and emptied by Accept so that it is carried out once
  // at most.
  CardsAdditionalCanvasData request;
};

}  // namespace Tovaru::Game
