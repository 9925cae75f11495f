/*
 * Keeps a price button in step with a check supplied by its owner. Init stores the check and the
 * action, draws the price and listens to currency changes and taps; a tap asks the check afresh
 * and passes it to BuyOrOffer.
 */
#include "game/ui/kit/purchases/price_button.h"

#include "foundation/base/logger.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

void BasePriceButton::Init(std::function<PurchaseCheck()> nextCheck, std::function<void()> nextBuy) {
  check = std::move(nextCheck);
  buy = std::move(nextBuy);
  // Forgetting the old price makes UpdatePrice draw again, even if the new one is equal.
  shown.reset();
  UpdatePrice();
  listening.Clear();
  listening +=
      The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe([this](CurrencyType) { UpdatePrice(); });
  listening += button->OnClick().Subscribe([this] { OnClick(); });
}

void BasePriceButton::UpdatePrice() {
  using enum engine::ui::TapEffect;
  if (!check) return;
  const PurchaseCheck asked = check();
  // Stores the new price and compares the one before; an empty value differs from every price, so
  // the first call draws.
  if (const Price price = asked.price; std::exchange(shown, price) != price) {
    button->SetMeaning({"", price.value > 0 ? Costs : LeadsOn});
    // A price of 0 without a freeText object is shown as the amount 0.
    const bool showsAmount = price.value > 0 || !freeText;
    SetShown(currencyItem, showsAmount);
    SetShown(freeText, !showsAmount);
    if (showsAmount) currencyItem->Init(price.currency, price.value);
  }
  // Refusals for other reasons than money keep the enabled look.
  SetState(asked.refusal == Refusal::NotEnoughMoney ? PriceButtonState::Disable : PriceButtonState::Enable);
}

void BasePriceButton::OnClick() {
  const engine::Ref<BasePriceButton> self = this;  // what is bought may end its screen
  const auto action = buy;                         // or bind the button anew
  const bool isBought = BuyOrOffer(check(), "buy", action);
  if (!self) return;
  if (isBought) UpdatePrice();  // the next one may cost more
  (isBought ? succeeded : failed).Raise();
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

}  // namespace Tovaru::Game
