/*
 * Adds counters that are built in advance below a hidden parent and slid into the bar when needed.
 * A slide moves a share between 0 and 1, which sets both width and opacity. Each counter keeps its
 * running tweens in a list, and a list that is not empty means that it is in view or on its way.
 */
#include "game/ui/kit/currencies/sliding_bar.h"

namespace Tovaru::Game {

using engine::Sequence;
using engine::Tween;

void CurrencyContainerAnimationMove::Init(Wallets wallets) {
  CurrencyContainer::Init(std::move(wallets));
  for (const CurrencyType type : currencyInVisible) {
    // A type listed twice, or a second Init, keeps the counter that is already there.
    if (hidden.contains(type)) continue;
    Hidden& counter = hidden[type];
    counter.item = &MakeItem(*invisibleParent);
    counter.item->Init(type, AmountOf(type));
    // Measured before PutAway, which squeezes the preferred width to 0.
    counter.width = counter.item->GetObject().Get<engine::ui::LayoutElement>().Preferred().x;
    PutAway(counter);
  }
}

CurrencyItem* CurrencyContainerAnimationMove::FindItem(CurrencyType type) const {
  return IsInvisible(type) ? hidden.at(type).item.Get() : CurrencyContainer::FindItem(type);
}

bool CurrencyContainerAnimationMove::IsInvisible(CurrencyType type) const {
  // A counter of the bar itself wins over a hidden one of the same type.
  return hidden.contains(type) && !CurrencyContainer::FindItem(type);
}

void CurrencyContainerAnimationMove::PlayResize(std::function<void()> onComplete, CurrencyType type,
                                                double oldAmount, float timeToOldSize) {
  if (!IsInvisible(type)) return;
  Hidden& counter = hidden.at(type);
  // Finished tweens would otherwise make a counter that is away look as if it were in view.
  std::erase_if(counter.sequences, [](const Tween& each) { return !each.IsActive(); });
  if (!counter.sequences.empty()) {
    Tween newest = counter.sequences.back();
    newest.Pause();
    // The timer becomes the newest entry, so the next call pauses the timer in turn and the delays
    // add up: calls at 0 and 0.5 seconds hold the first sequence back until 2.
    counter.sequences.push_back(Tween::After(1, [newest]() mutable { newest.Play(); }));
    return onComplete();
  }
  // Set before the counter is seen, so that the callback can count up from the old amount.
  counter.item->SetValue(oldAmount);
  counter.item->GetObject().SetParent(currenciesParent.Get());
  counter.item->GetObject().SetActive(true);
  counter.sequences.push_back(Sequence()
                                  .Append(Slide(counter, 0, 1))
                                  .Call(std::move(onComplete))
                                  .Wait(timeToOldSize)
                                  .OnDone([this, type] { ResizeToSmall(type); })
                                  .SetTarget(*this));
}

void CurrencyContainerAnimationMove::ResizeToSmall(CurrencyType type) {
  if (!hidden.contains(type) || !hidden.at(type).item->GetObject().IsSwitchedOn()) return;
  Hidden& counter = hidden.at(type);
  // What is left of the slide in or its wait must go, or it would work against the slide out.
  for (Tween& sequence : std::exchange(counter.sequences, {})) sequence.Kill();
  counter.sequences.push_back(Slide(counter, 1, 0).OnDone([this, &counter] { PutAway(counter); }));
}

void CurrencyContainerAnimationMove::SetInstantOriginalCurrency() {
  for (auto& [type, counter] : hidden) PutAway(counter);
}

void CurrencyContainerAnimationMove::ShowShare(const Hidden& counter, float share) {
  engine::Object& object = counter.item->GetObject();
  object.Get<engine::ui::LayoutElement>().SetPreferred({counter.width * share, -1});
  // Halfway the counter has half its width but only a quarter of its opacity.
  object.Get<engine::ui::Group>().SetAlpha(share * share);  // it is not seen while it is too narrow
}

Tween CurrencyContainerAnimationMove::Slide(const Hidden& counter, float from, float to) const {
  // The tween keeps a reference to the map's entry. That holds because map entries do not move
  // when others are added; erasing one would need its tweens killed first.
  return Tween::Value(from, to, 1, [&counter](float share) { ShowShare(counter, share); }).SetTarget(*this);
}

void CurrencyContainerAnimationMove::PutAway(Hidden& counter) {
  // A tween left running would widen the counter again after it was put away.
  for (Tween& sequence : std::exchange(counter.sequences, {})) sequence.Kill();
  if (!counter.item) return;
  ShowShare(counter, 0);
  counter.item->GetObject().SetActive(false);
  counter.item->GetObject().SetParent(invisibleParent.Get());
}

}  // namespace Tovaru::Game
