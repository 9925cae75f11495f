/*
 * Fills the tiles of the card collection and of the equipped slots, and passes taps on as
 * purchases, upgrades or events. Init makes the tiles that are lacking, and UpdateView then
 * refills them from the cards' state without making new ones. Changes go through the cards manager
 * first, and the views are refreshed only after it has accepted them.
 */
#include "game/ui/progression/cards/card_containers.h"

#include "engine/audio/play.h"
#include "engine/scene/templates.h"
#include "game/ui/kit/basics/locks.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

CardViewItem& CardTiles::AddTile() {
  engine::Object& object = engine::Copy(tileTemplate->GetObject(), tileTemplate->GetObject().Parent());
  object.SetName("Tile");
  object.SetActive(true);
  auto& tile = object.Get<CardViewItem>();
  // The card is looked up at the touch and not at the subscription, because a tile can be filled
  // with another card later.
  bag += tile.OnLongTouch().Subscribe([this, &tile] { longClicks.Raise(*tile.Card()); });
  return *tiles.emplace_back(&tile);
}

void CardsCollectionContainer::Init() {
  // Counts the tiles already there, so a second Init adds neither tiles nor subscriptions for
  // them.
  while (tiles.size() < cards->State().CardsCollection().size()) {
    CardViewItem& tile = AddTile();
    bag += tile.OnUpgradeClick().Subscribe([this, &tile] { levelUpClicks.Raise(*tile.Card()); });
    bag += tile.OnClick().Subscribe([this, &tile] {
      if (tile.State() != CardViewState::Occupied) return TellWhatOpens("CARDS_WHERE_FOUND");
      clicks.Raise(*tile.Card());
    });
  }
  UpdateView();
}

void CardsCollectionContainer::UpdateView() const {
  // A tile's index is also the index of its card in the state.
  for (size_t i = 0; i < tiles.size(); ++i) tiles[i]->ShowCard(cards->State().GetCard(int32_t(i)));
  const PurchaseCheck check = cards->CheckBuyRandomCard();
  // At the maximum there is no price to show, so the button's price and currency are left as they
  // are.
  if (check.refusal == Refusal::AtMaximum) return buyCardButton->SetMaxLevelState();
  buyCardButton->SetCurrency(check.price.currency);
  buyCardButton->SetPrice(check.price.value);
  buyCardButton->SetActive(bool(check));
}

void CardsCollectionContainer::BuyCard() {
  if (const CardInfo* card = cards->BuyRandomCard()) ShowGrown(*card);
}

void CardsCollectionContainer::LevelUpCard(CardInfo& card) {
  if (cards->LevelUpCard(card)) ShowGrown(card);
}

void CardsCollectionContainer::ShowGrown(const CardInfo& card) {
  engine::audio::PlaySound("level_up");
  UpdateView();
  for (const auto& tile : tiles) {
    if (tile->Card() == &card) tile->Celebrate();
  }
}

void EquippedCardsContainer::Init() {
  const CardsState& state = cards->State();
  // Covers the slots already owned even if they outnumber the maximum.
  while (int32_t(tiles.size()) < std::max(state.EquippedCount(), state.MaxEquippedCount())) {
    const auto slot = int32_t(tiles.size());
    bag += AddTile().OnClick().Subscribe([this, slot] { Tap(slot); });
  }
  UpdateView();
}

void EquippedCardsContainer::UpdateView() const {
  using enum UpgradePropertyButton::State;
  CardsState& state = cards->State();
  for (int32_t slot = 0; slot < int32_t(tiles.size()); ++slot) {
    CardViewItem& tile = *tiles[size_t(slot)];
    if (slot < state.EquippedCount()) {
      tile.ShowCard(state.GetEquippedCard(slot));
    } else {
      const bool isNext = slot == state.EquippedCount();
      // Only the first slot beyond the owned ones can be bought. With 3 owned, slot 3 is Active or
      // NotActive as the purchase check says, and slot 4 onward shows Max.
      tile.ShowForSale(state.EquippedSlotPrice(), !isNext ? Max : cards->CheckBuySlot() ? Active : NotActive);
    }
  }
}

void EquippedCardsContainer::EquipCard(const CardInfo& card) {
  // A null entry is an empty slot. With A, null, B the card goes to slot 1; with A, B, C it goes
  // to slot 0.
  const std::vector<CardInfo*> slots = cards->State().EquippedCards();
  const auto empty = std::find(slots.begin(), slots.end(), nullptr);
  const auto slot = empty == slots.end() ? 0 : int32_t(empty - slots.begin());
  // Without slots the search also ends at 0, so this check keeps the card from a slot that does
  // not exist.
  if (slots.empty() || !cards->EquipCard(card, slot)) return;
  UpdateView();
  tiles[size_t(slot)]->Celebrate();
  changed.Raise();
}

void EquippedCardsContainer::Tap(int32_t slot) {
  const int32_t owned = cards->State().EquippedCount();
  // With 3 owned, a tap on 0 to 2 unequips, on 3 tries to buy, and on 4 only tells that the slot
  // comes later.
  if (slot > owned) return TellWhatOpens("SLOT_LATER");
  if (slot < owned) {
    cards->UnequipCard(slot);
  } else if (!BuyOrOffer(cards->CheckBuySlot(), "unlock", [this] { cards->BuySlot(); })) {
    // Nothing was bought, so there is nothing to redraw or announce.
    return;
  }
  UpdateView();
  changed.Raise();
}

}  // namespace Tovaru::Game
