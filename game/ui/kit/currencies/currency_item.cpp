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
  counting.Kill();
  Write(amount);
}

engine::Tween CurrencyItem::CountUp(double from, double to, float seconds) {
  SetValue(std::max(from, 0.0));
  const auto show = [this, from, to](float share) {
    Write(std::max({share < 1 ? from + (to - from) * share : to, from, 0.0}));
  };
  return counting = engine::Tween::Value(0.0f, 1.0f, seconds, show).SetDelay(seconds).SetTarget(*this);
}

void CurrencyItem::Write(double amount) {
  constexpr double kRoundingError = 1e-6;  // of sums of tenths
  // Whole pieces, as these are what can be spent.
  const double whole = std::floor(amount + kRoundingError);
  valueText->SetText(Utils::AmountUtils::ToPrettyString(whole, false, AmountFormat()));
}

}  // namespace Tovaru::Game
