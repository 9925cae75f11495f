/*
 * Shows gains as stacks of lines at a point of the screen. The container turns gains into lines,
 * takes a stack from its pool, places it and starts it; a call with isOrder is stored instead, and
 * OnFrame replays it later without that flag. A stack raises its event when the fade is over.
 * InitAsync must have made the pool before a stack is shown.
 */
#include "game/battle/ui/field/units_reward.h"

#include "engine/core/clock.h"
#include "engine/ui/ui_tweens.h"
#include "game/battle/ui/screen/battle_lookups.h"

namespace Tovaru::Game {

namespace {
constexpr float kStackSeconds = 2.4f, kStackRise = 25, kSecondsBetweenStacks = 1;
constexpr int32_t kPreparedStacks = 25;
}  // namespace

engine::Task<> UnitRewardItem::Init() {
  PrepareInstances();
  return engine::Task<>::Done();
}

void UnitRewardItem::PrepareInstances() {
  // Init and StartView both come here, so the copies are made by whichever is first. A kind whose
  // template is missing gets no view, and its lines are not shown.
  if (!rewardInstances.empty()) return;
  auto& views = The<BattleRewardViews>();
  for (const RewardConfig& kind : views.BattleRewards()) {
    if (const engine::Object* pattern = views.GetTemplate(kind))
      rewardInstances.emplace(kind.rewardType, engine::Copy(*pattern, &GetObject()).Find<IRewardItem>());
  }
}

void UnitRewardItem::LocalRelease() {
  sequence.Kill();
  GetObject().SetActive(false);
}

void UnitRewardItem::StartView(const Lines& lines) {
  PrepareInstances();
  // Goes through the views and not the lines, so that a reused stack also hides the kinds it
  // showed last time.
  for (const auto& [kind, view] : rewardInstances) {
    bool isShown = false;
    for (const Line& line : lines) {
      if (line.kind != kind) continue;
      view->Init(line.icon, line.text);
      isShown = true;
    }
    view->SetState(isShown ? RewardItemParamState::Available : RewardItemParamState::Invisible);
  }
  GetObject().SetActive(true);
  // The last fade may have left the stack transparent.
  canvasGroup->SetAlpha(1);
  sequence.Kill();
  sequence = engine::Sequence()
                 .Append(engine::ui::Fade(*canvasGroup, 0, kStackSeconds).SetEase(engine::Ease::InQuad))
                 .Join(engine::Tween::MoveAnchoredY(GetObject(), kStackRise, kStackSeconds).SetRelative())
                 .SetTarget(*this)
                 .OnDone([this] { faded.Raise(*this); });
}

void UnitRewardItem::SpawnDropReward(BattleRewardKind kind) const {
  SpawnDropRewards(kind, GetObject().Position().Flat());
}

engine::Task<> UnitsRewardContainer::InitAsync() {
  const engine::Ref<UnitsRewardContainer> self = this;
  if (!simplePool) simplePool.emplace(containerTemplate, [this] { return &GetObject(); });
  Disable();
  co_await simplePool->Preload(kPreparedStacks);
  // The container can be destroyed while the stacks are prepared, and then its members must not be
  // touched.
  if (!self) co_return;
  simplePool->InitSubscribe();
  orderTime = kSecondsBetweenStacks;
  offer = DI::Offer<IUnitsRewardContainer>(this);
}

void UnitsRewardContainer::Disable() {
  offer.End();
  orders.clear();
  if (simplePool) simplePool->ClearRoot();
}

void UnitsRewardContainer::CreateCanvasPositionItem(const BattleGains& gains, Vec2 point, bool isOrder) {
  if (gains.empty()) return;
  // The capture copies the gains themselves, though they come by reference, so the order does not
  // depend on the caller's list.
  if (isOrder) return orders.push_back([=, this] { CreateCanvasPositionItem(gains, point, false); });
  UnitRewardItem::Lines lines;
  for (const BattleGain& gain : gains) lines.push_back({gain.kind, "+" + RewardAmountText(gain.amount)});
  Show(lines, point);
}

void UnitsRewardContainer::CreatePropReward(const UnitPropertyKey& key, Vec3 position, bool isOrder) {
  if (key.IsEmpty()) return;
  // Keeps the position in the world: the point on the screen is worked out when the order's turn
  // comes.
  if (isOrder) return orders.push_back([=, this] { CreatePropReward(key, position, false); });
  if (const UnitPropertyView* view = FindPropertyView(key))
    Show({{BattleRewardKind::PropLuck, "+1", view->icon}}, PointOver(position));
}

void UnitsRewardContainer::Show(const UnitRewardItem::Lines& lines, Vec2 point) {
  UnitRewardItem& item = simplePool->GetItem();
  // Before StartView, whose rise is relative to where the stack is.
  Place(item.GetObject(), point);
  item.StartView(lines);
}

void UnitsRewardContainer::OnFrame() {
  // The time runs only while something waits. After ten idle seconds with 1 left on it, a new
  // order still waits that whole second.
  if (orders.empty() || (orderTime -= The<engine::Clock>().Delta()) > 0) return;
  orderTime = kSecondsBetweenStacks;
  const std::function<void()> show = std::move(orders.front());
  orders.pop_front();
  show();
}

}  // namespace Tovaru::Game
