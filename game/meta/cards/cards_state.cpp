/*
 * Builds the cards from config and save, and keeps the ids that sit in the slots. AfterRead makes
 * one CardInfo per configured card, tied to its saved entry in collection, so pointers to cards
 * from before a read are no longer valid. Slots store ids, which GetCard looks up on each call.
 */
#include "game/meta/cards/cards_state.h"

namespace Tovaru::Game {

void CardsState::AfterRead() {
  cards.clear();
  if (!config.cardsCountForLevelUp.empty()) {
    for (const CardData& data : config.cards) cards.emplace_back(data, collection[data.id], config);
  }
  constexpr int32_t kMostSlots = 1000;  // more can only come from a damaged save
  // A save can raise the number of slots above the default but not lower it: default 2 and saved 4
  // give 4.
  slots.ids.resize(size_t(std::clamp(std::max(config.defaultActiveCardsCount, slots.count), 0, kMostSlots)));
}

CardInfo* CardsState::GetCard(std::string_view id) {
  auto at = std::find_if(cards.begin(), cards.end(), [&](const CardInfo& card) { return card.Id() == id; });
  return id.empty() || at == cards.end() ? nullptr : &*at;
}

CardInfo* CardsState::GetEquippedCard(int32_t slot) {
  // A negative slot turns into a huge size_t, so one comparison covers both ends.
  return size_t(slot) < slots.ids.size() ? GetCard(slots.ids[size_t(slot)]) : nullptr;
}

std::vector<CardInfo*> CardsState::EquippedCards() {
  std::vector<CardInfo*> equipped;
  for (const std::string& id : slots.ids) equipped.push_back(GetCard(id));
  return equipped;
}

bool CardsState::IsEquipped(const CardInfo& card) const {
  return std::find(slots.ids.begin(), slots.ids.end(), card.Id()) != slots.ids.end();
}

bool CardsState::EquipCard(const CardInfo& card, int32_t slot) {
  if (size_t(slot) >= slots.ids.size() || IsEquipped(card)) return false;
  slots.ids[size_t(slot)] = card.Id();
  return true;
}

bool CardsState::UnequipCard(int32_t slot) {
  // An unknown id counts as empty here, so the call returns false and the id stays in its slot.
  if (!GetEquippedCard(slot)) return false;
  slots.ids[size_t(slot)].clear();
  return true;
}

void CardsState::AddSlot() {
  if (EquippedCount() < MaxEquippedCount()) slots.ids.emplace_back();
}

}  // namespace Tovaru::Game
