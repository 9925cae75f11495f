#pragma once
#include "game/core/saved_state.h"
#include "game/meta/cards/card_info.h"

namespace Tovaru::Game {

// The player's cards, and the slots that they work in. Others ask the CardsManager to change them.
class CardsState final : public StateOf<CardsState> {
 public:
  explicit CardsState(const CardsConfig& config = The<CardsConfig>()) : config(config) {}
  std::string Key() const override { return "cards_state"; }

  std::span<CardInfo> CardsCollection() { return cards; }  // all that there are, owned or not
  bool HasCard(std::string_view id) { return GetCard(id) != nullptr; }
  CardInfo* GetCard(std::string_view id);  // or none
  CardInfo* GetCard(int32_t index) { return size_t(index) < cards.size() ? &cards[size_t(index)] : nullptr; }

  int32_t EquippedCount() const { return int32_t(slots.ids.size()); }  // the slots that are open
  int32_t MaxEquippedCount() const { return config.maxEquippedCardsCount; }
  CardInfo* GetEquippedCard(int32_t slot);  // none for an empty one
  std::vector<CardInfo*> EquippedCards();   // of all slots
  bool IsEquipped(const CardInfo& card) const;
  bool EquipCard(const CardInfo& card, int32_t slot);  // in place of what is there; not into a second one
  bool UnequipCard(int32_t slot);
  void AddSlot();

  Price NewCardPrice() const { return {CurrencyType::Hard, config.newCardPrice}; }
  Price EquippedSlotPrice() const { return {CurrencyType::Hard, config.equippedCardSlotPrice}; }

  static void Fields(auto& self, auto& field) {
    field("collection", self.collection);
    field("equipped_cards", self.slots);
  }

 protected:
  void AfterRead() override;
  void BeforeWrite() override { slots.count = EquippedCount(); }

 private:
  struct Slots {
    std::vector<std::string> ids;  // "" for an empty slot; an unknown card looks like one
    int32_t count = 1;

    static void Fields(auto& self, auto& field) {
      field("equipped_ids", self.ids);
      field("equipped_count", self.count);
    }
  };

  const CardsConfig& config;
  ById<SavedCard> collection;
  Slots slots;
  std::vector<CardInfo> cards;
};

}  // namespace Tovaru::Game
