#include "game/ui/kit/currencies/currency_award.h"

#include "engine/core/numbers.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

void CurrencyAwardController::SetData(const std::string& rewardId,
                                      const GameCore::Features::Alerts::RewardAdditionalData& received) {
  BaseAwardObject::SetData(rewardId, received);
  double sum = 0;
  for (const engine::Json& amount : data.Data)
    sum += engine::ParseNumber<double>(amount.AsText()).value_or(0);
  countText->SetText(engine::ToText(engine::Saturate<int64_t>(sum)));

  const auto currency = engine::ParseNumber<int32_t>(id);
  const CurrencyView* view = currency ? FindCurrencyView(CurrencyType(*currency)) : nullptr;
  iconImage->GetObject().SetActive(view != nullptr);
  if (view) ShowPicture(*iconImage, view->icon).Forget();
}

}  // namespace Tovaru::Game
