#pragma once
#include "game/meta/cards/cards_state.h"
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

class MetaCurrencyManager;

// Sells cards, their levels and their slots. What it refuses costs nothing.
class CardsManager {
 public:
  explicit CardsManager(CardsState& state) : state(state) {}
  CardsState& State() const { return state; }

  const CardInfo* GetEquippedCardByProperty(const UnitPropertyKey& key) const;  // or none
  float GetEquippedCardPropertyValue(const UnitPropertyKey& key) const;         // 0 without one

  // These two answer the card that has grown, or none.
  CardInfo* AddCard(std::string_view id, int32_t count);
  CardInfo* BuyCard(std::string_view id);
  PurchaseCheck CheckBuyCard(std::string_view id) const;
  CardInfo* BuyRandomCard();  // of those that are not full; none when it is refused
  PurchaseCheck CheckBuyRandomCard() const;

  bool LevelUpCard(CardInfo& card);
  PurchaseCheck CheckLevelUp(const CardInfo& card) const;
  bool BuySlot();
  PurchaseCheck CheckBuySlot() const;

  bool EquipCard(const CardInfo& card, int32_t slot) { return state.EquipCard(card, slot); }
  bool UnequipCard(int32_t slot) { return state.UnequipCard(slot); }

 private:
  bool Pay(const PurchaseCheck& check);

  CardsState& state;
  LazyInject<MetaCurrencyManager> currencies;
};

}  // namespace Tovaru::Game
