/*
 * Shows the health, damage and regeneration of the first living castle, and how much is left of a
 * castle's shield. Both containers are called each frame, but a Throttle thins out the real work.
 * Refresh reads health and power from the castle's entity and the other values from the battle's
 * properties, then passes them to ShowHealth and MoveBars. While the castle heals, the tween of
 * MoveBars also writes the health text between refreshes.
 */
#include "game/battle/ui/screen/castle_panel.h"

#include "engine/core/clock.h"
#include "engine/core/numbers.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/base/amounts.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/meta/battle_bonuses/bonus_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

// Gives 0 when there are no properties yet or the key is not among them. Two decimals are kept,
// with halves going to the even digit: 0.125 becomes 0.12.
float CastleValue(const UnitPropertyKey& key) {
  const auto& properties = The<BattleState>().PropertiesInfo();
  const auto property = properties ? properties->GetProperty(key) : nullptr;
  return property ? float(engine::RoundHalfEven(property->GetCurrentCalculatedValue(), 2)) : 0;
}

}  // namespace

bool Throttle::IsDue() {
  const bool isDue = passed > period;
  // The time starts at twice the period, so the first call is due. With a period of 0.1 and frames
  // of 0.04, the next calls see 0.04, 0.08 and 0.12, and the third of them is due. What exceeds
  // the period is dropped.
  passed = (isDue ? 0 : passed) + The<engine::Clock>().Delta();
  return isDue;
}

void HealthContainer::Init(engine::Bag& disp) {
  // A tween from an earlier battle would go on writing to the bars that are reset below.
  bars.Kill();
  refreshes.emplace(0.1f);
  bonusHP = 0;
  percent = 1;
  progressBar->SetValue(1);
  backgroundBar->SetValue(1);
  disp += The<BonusManager>().OnAddHP().Subscribe([this](float added) { bonusHP += added; });
  ShowPropertyIcon(*damageIcon, UnitPropertyKeys::damage);
  ShowPropertyIcon(*regenIcon, UnitPropertyKeys::regeneration);
}

void HealthContainer::OnFrame() {
  if (refreshes && refreshes->IsDue()) Refresh();
}

void HealthContainer::Refresh() {
  const std::vector<Entity> castles = LivingCastles();
  // With no castle left, health and power read 0.
  const float current = castles.empty() ? 0 : castles[0].Get<Components::Health>().currentValue;
  const float power = castles.empty() ? 0 : castles[0].Get<Components::Power>().value;
  const float most = CastleValue(UnitPropertyKeys::health) + bonusHP;
  const float healing = CastleValue(UnitPropertyKeys::regeneration);
  ShowHealth(current, most);
  regeneration->SetKey(regenerationKey, Utils::AmountUtils::ToPrettyString(healing));
  damage->SetText(Utils::AmountUtils::ToPrettyString(power));
  if (bonus) bonus->SetText(engine::Format("×{0}", CastleValue(UnitPropertyKeys::rewardUnitBattle)));
  MoveBars(current, most, healing);
}

void HealthContainer::ShowHealth(float current, float most) const {
  const auto roundedUp = [](float value) {  // but not for the rounding errors of sums
    return std::ceil(engine::RoundHalfEven(value, 2));
  };
  // 0.003 would round to 0.00 and show 0. Raised to 0.01, it is rounded up to 1.
  const float shown = current > 0 ? std::max(current, 0.01f) : 0;  // a castle that stands never reads 0
  health.FormatText(roundedUp(shown), roundedUp(most));
}

void HealthContainer::MoveBars(float current, float most, float healing) {
  const float to = most > 0 ? current / most : 0;
  const float change = to - percent;
  // percent stays as it was, so small changes add up until together they pass the limit.
  if (std::abs(change) <= 0.001f) return;
  percent = to;
  bars.Kill();
  // A fall slides down. So does a rise with no healing behind it, which has no steady climb to
  // foretell.
  if (change < 0 || healing < change) {
    bars = engine::Sequence()
               .Append(engine::ui::Slide(*progressBar, to, 0.2f))
               .Insert(0.8f, engine::ui::Slide(*backgroundBar, to, 0.3f));
    return;
  }
  const auto fill = [this, most](float share) {
    progressBar->SetValue(share);
    backgroundBar->SetValue(share);
    ShowHealth(most * share, most);
  };
  // Foretells the whole climb: 60 of 100 with a healing of 5 takes 8 seconds. The lower limit
  // keeps a healing of 0 from dividing by zero.
  const float seconds = std::abs(most - current) / std::max(healing, 0.001f);
  // From the true share: a bar that a blow has not brought down yet would promise health that is not there.
  bars = engine::Tween::Value(std::min(to, 1.0f), 1.0f, seconds, fill)
             .SetEase(engine::Ease::Linear)
             .SetTarget(*this);
}

void TimerShieldContainer::Init() {
  effects.emplace(BattleWorld());
  SetShown(progressBar, false);
}

void TimerShieldContainer::OnFrame() {
  // Before Init there is no filter, and the throttle is not asked either.
  if (!effects || !refreshes.IsDue()) return;
  // Stays 0 when no shield matches, which hides the bar. When several match, the last one visited
  // counts.
  float left = 0;
  for (Entity effect : *effects) {
    // The mark is on the skill; the time is on the effect that it has made. Heroes and bosses have shields
    // too.
    const auto& shield = effect.Get<Components::EffectsContainer>();
    if (shield.skill.Has<Components::ShieldUiTag>() && shield.target.Has<Components::MainCastleTag>())
      left = effect.Get<Components::Timer>().Percent();
  }
  progressBar->SetValue(left);
  SetShown(progressBar, left > 0);
}

}  // namespace Tovaru::Game
