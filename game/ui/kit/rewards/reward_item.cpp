/*
 * Draws rewards as icons with amounts. Init fills in the picture and the text, and SetState
 * applies the look configured for a state. RewardItem recolours its parts, while RewardAdsItem
 * switches its state objects and moves for as long as it is NotAvailable.
 */
#include "game/ui/kit/rewards/reward_item.h"

#include "engine/core/numbers.h"
#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game {

std::string RewardAmountText(double amount) {
  // 2.546 becomes 2.55, while 12.5 becomes 12 and 13.5 becomes 14, since halves go to the even
  // number.
  const int32_t decimals = std::abs(amount) < 10 ? 2 : 0;  // tenths of a piece matter only to small sums
  return Utils::AmountUtils::ToPrettyString(engine::RoundHalfEven(amount, decimals));
}

Picture FindChestPicture(const std::vector<ChestEntity>& pictures, ChestTier tier) {
  if (const ChestEntity* found = FindBy(pictures, &ChestEntity::chestTier, tier)) return found->chestSprite;
  DebugUtils::Error("ChestEntity",
                    engine::Format("The screen has no picture for chests of tier {0}", int32_t(tier)));
  // RewardItem::Init skips an empty picture, so its icon stays as it was.
  return {};
}

void RewardItem::Init(const Picture& picture, const std::string& value) {
  if (icon && picture != Picture()) ShowPicture(*icon, picture).Forget();
  InitText(value);
}

void RewardItem::SetState(RewardItemParamState state) {
  GetObject().SetActive(state != RewardItemParamState::Invisible);
  const RewardItemParams* look = FindBy(viewParam, &RewardItemParams::state, state);
  // A state without a configured look still shows the card, in the colours it had before.
  if (!look || state == RewardItemParamState::Invisible) return;
  if (background) background->SetColor(look->background);
  if (borderTop) borderTop->SetColor(look->borderTop);
  if (borderBottom) borderBottom->SetColor(look->borderBottom);
  text.SetTextColor(look->textColor);
}

void RewardAdsItem::Init(const Picture& picture, const std::string& value) {
  ShowPicture(*icon, picture).Forget();
  for (const FormattedText& text : texts) text.FormatText(value);
}

void RewardAdsItem::SetState(RewardItemParamState state) {
  if (state == RewardItemParamState::Invisible) return GetObject().SetActive(false);
  viewParam.Show(state);
  // Unlike RewardItem, a state without a look leaves this object as it was, hidden or shown.
  if (!std::ranges::any_of(viewParam.states, [&](const auto& look) { return look.state == state; })) return;
  GetObject().SetActive(true);
  // Clears the motion of an earlier call, so that repeated states do not pile up tweens.
  Rest();
  if (state == RewardItemParamState::NotAvailable) Beckon();
}

void RewardAdsItem::Rest() {
  engine::Tween::KillAll(GetObject());
  GetObject().SetRotation(0);
  GetObject().SetScale(1);
}

void RewardAdsItem::Beckon() {
  using engine::Tween;
  engine::Object& self = GetObject();
  // The pulse plays once. Its target is this object, by which KillAll in Rest finds it.
  engine::Sequence()
      .Wait(0.5f)
      .Append(Tween::Scale(self, 1.1f, 0.1f).SetEase(engine::Ease::OutQuart))
      .Append(Tween::Scale(self, 1, 0.14f).SetEase(engine::Ease::OutSine))
      .SetRealTime()
      .SetTarget(self);
  // Starting at -2 makes the endless swing to 2 even on both sides; from 0 it would lean to one.
  self.SetRotation(-2);
  Tween::Rotate(self, 2, 0.1f).SetLoops(engine::kEndless, engine::LoopKind::BackAndForth).SetRealTime();
}

}  // namespace Tovaru::Game
