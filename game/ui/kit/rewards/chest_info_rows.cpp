#include "game/ui/kit/rewards/chest_info_rows.h"

#include "foundation/base/amounts.h"

namespace Tovaru::Game {

void ChestInfoCardController::Init(const ChestData& chest) const {
  const RarityDescription* cards = FindBy(chest.rarities, &RarityDescription::rarity, raritySlot);
  GetObject().SetActive(cards != nullptr);
  if (!cards) return;
  chanceText->SetText(engine::Format("{0}%", std::floor(chest.ShareOf(*cards) * 100)));
  amountText->SetText(engine::Format("{0}–{1}", cards->minCards, cards->maxCards));
}

void ChestInfoResourceController::Init(const BaseReward* reward) const {
  using Utils::AmountUtils::ToPrettyString;
  const auto* money = dynamic_cast<const CurrencyRandomReward*>(reward);
  if (!money) return;
  const std::string least = ToPrettyString(money->min);
  amountText->SetText(money->min == money->max ? least : least + "–" + ToPrettyString(money->max));
  ShowCurrency(*iconImage, money->currencyType);
}

}  // namespace Tovaru::Game
