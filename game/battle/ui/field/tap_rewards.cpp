/*
 * Makes bubbles of money that hop towards a magnet point and pay when they are tapped.
 * CreateTapItem copies the template, starts the jump and hands over the tap's callback; SetReward
 * then destroys the bubble, books the currency and shows the gain both on the spot and in the side
 * panel. A bubble whose time is over destroys itself, so the container's Refs can become empty and
 * ForgetEnded sweeps those out.
 */
#include "game/battle/ui/field/tap_rewards.h"

#include "engine/core/numbers.h"
#include "engine/scene/templates.h"
#include "game/api/time_manager.h"
#include "game/battle/flow/rewards/currency_multiply_manager.h"

namespace Tovaru::Game {

std::array<Vec2, 2> HopsTowards(Vec2 start, Vec2 magnet) {
  constexpr float kNear = 200;
  // From 600 away the pull is 2: the first hop covers 0.4 of the way, 240, and the second 0.2 of
  // the 360 left, 72. At 200 or nearer the pull is 0.005, so the bubble hardly moves.
  const float pull = std::max((magnet - start).Length() - kNear, 1.0f) / kNear;
  const Vec2 first = start + (magnet - start) * std::min(0.2f * pull, 1.0f);
  return {first, first + (magnet - first) * std::min(0.1f * pull, 1.0f)};
}

void TapRewardItem::Init(const TapChanceData& drop, std::function<void()> onTap) {
  ShowCurrency(*icon, drop.type);
  bag += button->OnClick().Subscribe(std::move(onTap));
  // Halves go to the even number: 2.5 gives 2, and 0.5 gives 0, with which the OnFrame below ends
  // the bubble at once.
  secondsLeft = float(engine::RoundHalfEven(drop.liveTime));
  OnFrame();
}

void TapRewardItem::StopTimer() {
  secondsLeft.reset();
  jump.SetRealTime();
}

void TapRewardItem::OnFrame() {
  if (secondsLeft && time->TimeScale() > 0) *secondsLeft -= time->DeltaTime();
  if (secondsLeft && *secondsLeft <= 0) GetObject().Destroy();
}

void TapRewardItem::StartJumpAnimation(Vec2 magnet) {
  using engine::Ease;
  using engine::Tween;
  engine::Object& self = GetObject();
  const auto hop = [&self](Vec2 from, Vec2 to, float height, float seconds) {
    return Tween::Value(0.0f, 1.0f, seconds, [=, &self](float share) {
      const Vec2 at = from + (to - from) * share;
      // The arc adds 0 at both ends and the full height in the middle: with 20 it is 15 at a
      // quarter of the way and 20 at half.
      self.SetLocalPosition({at.x, at.y + 4 * height * share * (1 - share), 0});
    });
  };
  const Vec2 start = self.LocalPosition().Flat();
  const std::array<Vec2, 2> ends = HopsTowards(start, magnet);
  self.SetScale(0.3f);
  jump = engine::Sequence()
             .Append(hop(start, ends[0], 20, 0.6f))
             .Append(hop(ends[0], ends[1], 12, 0.4f))
             .Insert(0, Tween::Scale(self, 1.1f, 0.3f).SetEase(Ease::OutQuint))
             .Insert(0.3f, Tween::Scale(self, 1, 0.3f).SetEase(Ease::OutQuart))
             .SetTarget(self);
}

void TapRewardContainer::Init() {
  Disable();
  offer = DI::Offer<ITapRewardContainer>(this);
}

void TapRewardContainer::Disable() {
  offer.End();
  // The loop below uses each Ref unchecked, so the empty ones have to go first.
  ForgetEnded();
  for (const auto& item : std::exchange(tapItems, {})) item->GetObject().Destroy();
}

void TapRewardContainer::ForgetEnded() {
  std::erase_if(tapItems, [](const auto& item) { return !item; });
}

void TapRewardContainer::CreateTapItem(const TapChanceData& drop, Vec3 position) {
  engine::Object& object = engine::Copy(pattern->GetObject(), &GetObject());
  object.SetActive(true);
  PlaceOver(object, position);
  const engine::Ref<TapRewardItem> item = &object.Get<TapRewardItem>();
  item->StartJumpAnimation(magnetPoint->LocalPosition().Flat());
  item->Init(drop, [this, drop, item] { SetReward(drop, item); });
  tapItems.push_back(item);
  // Comes after the push, as Init may already have ended the new bubble.
  ForgetEnded();
}

void TapRewardContainer::SetReward(const TapChanceData& drop, engine::Ref<TapRewardItem> item) {
  // A bubble that is already gone is not paid. Its position is read before Destroy for the two
  // views below.
  if (!item) return;
  const Vec2 point = item->GetObject().Position().Flat();
  const BattleGains gain{{BattleKindOf(drop.type), drop.value}};
  item->GetObject().Destroy();
  The<CurrencyMultiplyManager>().SetCurrency(drop.type, drop.value);
  rewardContainer->CreateCanvasPositionItem(gain, point, false);
  rewardPanel->UpdateViewItems(gain, point);
}

UIButton* TapRewardContainer::GetTriggerTarget(TutorialTriggerKey key) {
  // The lesson can be given also where enemies drop no iron.
  constexpr TapChanceData kOneIron{.type = CurrencyType::Battle, .value = 1, .liveTime = 5};
  ForgetEnded();
  const TapChanceData* iron =
      FindBy(The<BattleRewardConfig>().tapChances, &TapChanceData::type, CurrencyType::Battle);
  if (tapItems.empty()) CreateTapItem(iron ? *iron : kOneIron, {lastRewardPos.x, lastRewardPos.y, 0});
  return tapItems.empty() ? nullptr : tapItems.front()->GetTriggerTarget(key);
}

}  // namespace Tovaru::Game
