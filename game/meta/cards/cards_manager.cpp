/*
 * Sales follow one order: a Check method gives a refusal or a price, Pay takes the currency if the
 * check passed, and only then does the state change. The Check methods change nothing, so they can
 * also be called alone. Lookups of equipped cards go through the slots of the state.
 */
#include "game/meta/cards/cards_manager.h"

#include "engine/core/random.h"
#include "foundation/base/logger.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

const CardInfo* CardsManager::GetEquippedCardByProperty(const UnitPropertyKey& key) const {
  for (int32_t slot = 0; slot < state.EquippedCount(); ++slot) {
    const CardInfo* card = state.GetEquippedCard(slot);
    // The first match in slot order wins; the value of a second equipped card with the same
    // property is not added.
    if (card && card->PropertyKey().Equals(key)) return card;
  }
  return nullptr;
}

float CardsManager::GetEquippedCardPropertyValue(const UnitPropertyKey& key) const {
  const CardInfo* card = GetEquippedCardByProperty(key);
  return card ? card->Value() : 0;
}

CardInfo* CardsManager::AddCard(std::string_view id, int32_t count) {
  CardInfo* card = state.GetCard(id);
  return card && card->AddMany(count) ? card : nullptr;
}

PurchaseCheck CardsManager::CheckBuyCard(std::string_view id) const {
  const CardInfo* card = state.GetCard(id);
  if (!card) return PurchaseCheck::Refused(Refusal::Unknown);
  // Refused before payment, because AddMany rejects a full card and the price would already be
  // gone.
  if (card->IsFull()) return PurchaseCheck::Refused(Refusal::AtMaximum);
  return PurchaseCheck::Of(state.NewCardPrice(), *currencies);
}

CardInfo* CardsManager::BuyCard(std::string_view id) {
  return Pay(CheckBuyCard(id)) ? AddCard(id, 1) : nullptr;
}

PurchaseCheck CardsManager::CheckBuyRandomCard() const {
  // This also holds for an empty collection, so once the check passes BuyRandomCard has at least
  // one card to pick from.
  if (std::ranges::all_of(state.CardsCollection(), &CardInfo::IsFull))
    return PurchaseCheck::Refused(Refusal::AtMaximum);
  return PurchaseCheck::Of(state.NewCardPrice(), *currencies);
}

CardInfo* CardsManager::BuyRandomCard() {
  if (!CheckBuyRandomCard()) return nullptr;
  std::vector<const CardInfo*> wanted;
  for (const CardInfo& card : state.CardsCollection()) {
    if (!card.IsFull()) wanted.push_back(&card);
  }
  // Only the pick happens here. BuyCard checks the chosen card again and takes the payment, so
  // paying here too would charge twice.
  return BuyCard(wanted[size_t(engine::The<engine::Random>().Range(0, int32_t(wanted.size())))]->Id());
}

PurchaseCheck CardsManager::CheckLevelUp(const CardInfo& card) const {
  // Tested first, because CanBeLeveledUp is also false at the top level and would report a lack of
  // cards instead.
  if (card.Level() >= card.MaxLevel()) return PurchaseCheck::Refused(Refusal::AtMaximum);
  // A card at level 0 ends here as well. The price goes along with the refusal.
  if (!card.CanBeLeveledUp()) return {Refusal::NotEnoughCards, card.LevelUpPrice()};
  return PurchaseCheck::Of(card.LevelUpPrice(), *currencies);
}

bool CardsManager::LevelUpCard(CardInfo& card) {
  const PurchaseCheck check = CheckLevelUp(card);
  if (check.refusal == Refusal::NotEnoughCards)
    DebugUtils::Error("CardsManager", "You are trying to level up card w/o enough cards!");
  return Pay(check) && card.LevelUp();
}

PurchaseCheck CardsManager::CheckBuySlot() const {
  if (state.EquippedCount() >= state.MaxEquippedCount()) return PurchaseCheck::Refused(Refusal::AtMaximum);
  return PurchaseCheck::Of(state.EquippedSlotPrice(), *currencies);
}

bool CardsManager::BuySlot() {
  // The slot limit has to be checked before paying, since AddSlot does nothing at the maximum and
  // reports nothing.
  if (!Pay(CheckBuySlot())) return false;
  state.AddSlot();
  return true;
}

// A refused check stops the expression before Buy is called.
bool CardsManager::Pay(const PurchaseCheck& check) { return check && currencies->Buy(check.price); }

}  // namespace Tovaru::Game
