/*
 * Adds up the amounts of an award, an unreadable one counting as 0, and shows the whole part of
 * the sum beside a picture of its currency.
 */
#include "game/ui/kit/currencies/currency_award.h"

#include "engine/core/numbers.h"
#include "foundation/base/amounts.h"
#include "game/ui/kit/basics/piles.h"

namespace Tovaru::Game {

void CurrencyAwardController::SetData(const std::string& rewardId,
                                      const GameCore::Features::Alerts::RewardAdditionalData& received) {
  BaseAwardObject::SetData(rewardId, received);
  double sum = 0;
  for (const engine::Json& amount : data.Data)
    sum += engine::ParseNumber<double>(amount.AsText()).value_or(0);
  countText->SetText(Utils::AmountUtils::ToPrettyString(std::trunc(sum)));

  const auto currency = engine::ParseNumber<int32_t>(id);
  // An id that is no number, or a currency without a view, hides the icon and leaves the amount.
  const CurrencyView* view = currency ? FindCurrencyView(CurrencyType(*currency)) : nullptr;
  iconImage->GetObject().SetActive(view != nullptr);
  if (view) ShowPicture(*iconImage, PileOfMoney(CurrencyType(*currency), sum)).Forget();
}

}  // namespace Tovaru::Game
