/*
 * Shows the amount of one currency and follows the shop's updates while active.
 */
#include "game/ui/kit/currencies/currency_counter.h"

#include "foundation/base/amounts.h"

namespace Tovaru::Game {

void CurrencyCounter::OnActivated() {
  if (!shopping) return;  // the shop is not open yet
  changes = shopping->OnCurrencyUpdate().Subscribe([this](CurrencyType changed) {
    if (changed == currency) Show();
  });
  // Changes made while it was inactive went unheard, so the text is renewed here.
  Show();
}

void CurrencyCounter::Show() {
  text->SetText(Utils::AmountUtils::ToPrettyString(shopping->GetCurrencyValue(currency)));
}

}  // namespace Tovaru::Game
