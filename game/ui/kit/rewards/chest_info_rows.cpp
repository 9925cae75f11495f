/*
 * Fills two kinds of row about a chest: the chance and number of cards of one rarity, and an
 * amount of random money. Both write their range through RangeText.
 */
#include "game/ui/kit/rewards/chest_info_rows.h"

#include "foundation/base/amounts.h"

namespace Tovaru::Game {

namespace {

// A chest draws fewer than `end`.
std::string RangeText(int32_t least, int32_t end) {
  using Utils::AmountUtils::ToPrettyString;
  // 2 and 5 give "2–4", 3 and 4 give just "3". The max keeps an end that is not above the least,
  // as in 3 and 3, from giving "3–2".
  const int32_t most = std::max(least, end - 1);
  return least == most ? ToPrettyString(least) : ToPrettyString(least) + "–" + ToPrettyString(most);
}

}  // namespace

void ChestInfoCardController::Init(const ChestData& chest) const {
  const RarityDescription* cards = FindBy(chest.rarities, &RarityDescription::rarity, raritySlot);
  GetObject().SetActive(cards != nullptr);
  if (!cards) return;
  chanceText->SetText(engine::Format("{0}%", std::floor(chest.ShareOf(*cards, 100))));
  amountText->SetText(RangeText(cards->minCards, cards->maxCards));
}

void ChestInfoResourceController::Init(const BaseReward* reward) const {
  const auto* money = dynamic_cast<const CurrencyRandomReward*>(reward);
  // A null reward fails the cast too, so it needs no check of its own.
  if (!money) return;
  amountText->SetText(RangeText(money->min, money->max));
  ShowCurrency(*iconImage, money->currencyType);
}

}  // namespace Tovaru::Game
