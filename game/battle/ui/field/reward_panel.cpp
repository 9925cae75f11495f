/*
 * Shows what the player gains during a battle as small counters that slide in, count up and hide
 * again. RewardPanel keeps one ContainerReward per reward kind with a special view, lends it a
 * cell from the views and passes gains on to it. ContainerReward owns the timing, and a new gain
 * prolongs a counter that is already up. Icons fly from the place of the gain to the counter.
 */
#include "game/battle/ui/field/reward_panel.h"

#include "engine/scene/templates.h"
#include "foundation/base/amounts.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

namespace {
constexpr float kPanelStepSeconds = 1;
}

// The tweens are stopped before the cell changes, since they would go on moving and writing to it.
// Null leaves the container empty and hidden.
void ContainerReward::Hold(IRewardItem* next) {
  move.Kill();
  view.Kill();
  cell = next;
  Hide();
}

void ContainerReward::Hide() { GetObject().SetActive(false); }

void ContainerReward::ShowGain(double amount, double total) {
  using engine::Tween;
  endValue = total;  // also with what has come without a word, as for kills
  // Just a counter that was away starts from the sum before this gain and slides in. One already
  // up keeps its place and goes on from the number it shows.
  if (!view.IsActive()) {
    ShowValue(total - amount);
    engine::Object& object = cell->SceneComponent().GetObject();
    object.SetLocalPosition(startPosition->LocalPosition());
    move = Tween::MoveLocal(object, endPosition->LocalPosition().Flat(), kPanelStepSeconds / 2);
  }
  // Starts the wait and the count afresh, so the panel hides three seconds after the latest gain:
  // one to wait, one to count, one to read.
  view.Kill();
  GetObject().SetActive(true);
  // Each frame adds all that the tween has come so far, so the number is there long before its end.
  const double missing = endValue - currentValue;
  const auto count = [this, missing](float share) {
    // From 40 to 50, frames with shares 0.1, 0.2, 0.3 and 0.4 show 41, 43, 46 and 50. The minimum
    // keeps later frames from going past the total.
    ShowValue(std::min(currentValue + missing * share, endValue));
  };
  view = engine::Sequence()
             .Wait(kPanelStepSeconds)
             .Append(Tween::Value(0.0f, 1.0f, kPanelStepSeconds, count))
             .Wait(kPanelStepSeconds)
             .SetTarget(*this)
             .OnDone([this] { Hide(); });
}

void ContainerReward::ShowValue(double value) {
  currentValue = value;
  cell->Init({}, RewardAmountText(value));
}

void RewardPanel::Init() {
  // Gives back the cells of an earlier Init first; the containers themselves stay and are used
  // again.
  Disable();
  for (const RewardConfig& kind : views->BattleRewards()) {
    if (!kind.isSpecialView) continue;
    engine::Ref<ContainerReward>& container = containers[kind.rewardType];
    if (!container)
      container = &engine::Copy(containerTemplate->GetObject(), &GetObject()).Get<ContainerReward>();
    container->Hold(views->GetSpecInstance(kind, container->GetObject()));
  }
  offer = DI::Offer<IRewardPanel>(this);
}

void RewardPanel::Disable() {
  offer.End();
  for (const auto& [kind, container] : containers) {
    // The cell is given back before Hold(nullptr) forgets it, as no other pointer to it is kept
    // here.
    if (container->Cell() && views) views->Release(*container->Cell());
    container->Hold(nullptr);
  }
}

void RewardPanel::UpdateViewItems(const BattleGains& gains, Vec2 from) {
  for (const BattleGain& gain : gains) {
    const auto at = containers.find(gain.kind);
    // Kinds without a special view have no container, and one whose cell was given back cannot
    // count, so both are skipped.
    if (at == containers.end() || !at->second->Cell()) continue;
    // The total is expected to include this gain already, because ShowGain subtracts the amount to
    // find where to start.
    at->second->ShowGain(gain.amount, AmountInBattle(CurrencyOf(gain.kind)));
    auto* counter = at->second->GetObject().FindBelow<IconReceiver>();
    if (counter) SpawnDropRewards(gain.kind, from, counter);
  }
}

}  // namespace Tovaru::Game
