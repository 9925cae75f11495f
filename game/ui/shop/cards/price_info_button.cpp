#include "game/ui/shop/cards/price_info_button.h"

#include "foundation/base/logger.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void PriceInfoButton::Init(Price next) {
  price = next;
  const bool isFree = price.value <= 0 && freeText;
  SetShown(freeText, isFree);
  SetShown(currencyItem, !isFree);
  currencyItem->Init(price.currency, price.value);
  UpdatePrice();
  listening.Clear();
  listening += button->OnClick().Subscribe([this] { OnClick(); });
  listening += shopping->OnCurrencyUpdate().Subscribe([this](CurrencyType) { UpdatePrice(); });
}

void PriceInfoButton::UpdatePrice(std::optional<Price> other) {
  const auto [currency, amount] = other.value_or(price);
  SetState(shopping->AvailableCurrency(currency, amount) ? PriceButtonState::Enable
                                                         : PriceButtonState::Disable);
}

void PriceInfoButton::SetState(PriceButtonState state) {
  if (buttonParam.empty() || HasEnded()) return;
  const auto* colors = FindBy(buttonParam, &PriceInfoButtonParam::state, state);
  if (!colors) {
    return DebugUtils::Log("PriceInfoButton",
                           "EXEPTION. SetState param is null. Scene stack trace: " + GetObject().Path());
  }
  for (const auto& [part, color] : {std::pair{background, colors->background},
                                    {top, colors->top},
                                    {bottom, colors->bottom},
                                    {main, colors->main}}) {
    if (part && part->GetObject().IsSwitchedOn()) part->SetColor(color);
  }
  currencyItem->SetTextColor(colors->text);
}

void PriceInfoButton::OnClick() {
  if (shopping->AvailableCurrency(price.currency, price.value)) return succeeded.Raise();
  DebugUtils::Log("PriceInfoButton", "GotoExtraMoneyScreen");
  GotoExtraMoneyScreen(price).Forget();
  failed.Raise();
}

}  // namespace Tovaru::Game
