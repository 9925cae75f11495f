#include "game/ui/kit/purchases/price_button.h"

#include "engine/audio/play.h"
#include "foundation/base/logger.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/shop/extra_money.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void BasePriceButton::ShowPrice(Price next) {
  using enum engine::ui::TapEffect;
  price = next;
  button->SetMeaning({"", price.value > 0 ? Costs : LeadsOn});
  const bool showsAmount = price.value > 0 || !freeText;
  SetShown(currencyItem, showsAmount);
  SetShown(freeText, !showsAmount);
  if (showsAmount) currencyItem->Init(price.currency, price.value);
  UpdatePrice();

  listening.Clear();
  listening += shopping->OnCurrencyUpdate().Subscribe([this](CurrencyType) { UpdatePrice(); });
  listening += button->OnClick().Subscribe([this] { OnClick(); });
}

void BasePriceButton::UpdatePrice(std::optional<Price> other) {
  const Price asked = other.value_or(price);
  SetState(shopping->AvailableCurrency(asked.currency, asked.value) ? PriceButtonState::Enable
                                                                    : PriceButtonState::Disable);
}

void BasePriceButton::OnClick() {
  const Price asked = price;  // listeners may bind the button anew
  if (!shopping->AvailableCurrency(asked.currency, asked.value)) {
    engine::audio::PlaySound("error");
    failed.Raise();
    return ShowExtraMoneyAlert(asked).Forget();
  }
  OnAfforded(asked);
  succeeded.Raise();
}

void PriceButton::Init(std::optional<Price> next, std::string nextTarget) {
  target = nextTarget.empty() ? "Unknown" : std::move(nextTarget);
  ShowPrice(next.value_or(Price{}));
}

void PriceButton::SetState(PriceButtonState state) {
  if (buttonParam.empty() || HasEnded()) return;
  const PriceButtonParam* param = FindBy(buttonParam, &PriceButtonParam::state, state);
  if (!param)
    return DebugUtils::Error("PriceButton",
                             "EXEPTION. SetState param is null. Scene stack trace: " + GetObject().Path());
  if (background) background->SetSprite(param->background);
  if (currencyItem) currencyItem->SetTextColor(param->text);
}

void PriceButton::OnAfforded(Price asked) {
  const std::string bought = target;  // whoever hears of the wallet may bind the button anew
  shopping->TakeCurrency(asked.currency, asked.value);
  if (asked.currency == CurrencyType::Hard) LazyInject<AnalyticsManager>()->ReportCrystalsSpend(bought);
  engine::audio::PlaySound("buy");
}

}  // namespace Tovaru::Game
