#include "game/ui/kit/currencies/currency_item.h"

#include "foundation/base/amounts.h"

namespace Tovaru::Game {

void CurrencyItem::Init(CurrencyType currency, double amount) {
  InitOnlyView(currency);
  SetValue(amount);
}

void CurrencyItem::InitOnlyView(CurrencyType currency) {
  type = currency;
  const CurrencyView* view = FindCurrencyView(type);
  icon->GetObject().SetActive(view != nullptr);
  if (view) ShowPicture(*icon, view->icon).Forget();
}

void CurrencyItem::SetValue(double amount) {
  constexpr double kRoundingError = 1e-6;  // of sums of tenths
  // Whole pieces, as these are what can be spent.
  const double whole = std::floor(amount + kRoundingError);
  valueText->SetText(Utils::AmountUtils::ToPrettyString(whole, false, AmountFormat()));
}

}  // namespace Tovaru::Game
