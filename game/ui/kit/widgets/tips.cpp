/*
 * Shows pooled tip bubbles above objects of a screen and takes them back when their time is up.
 * ShowUITips draws a bubble from the pool, starts its animation, points it and notes it in shown
 * with a timer. That timer and ForceHideTips both end in Release, which forgets the entry,
 * switches the bubble off and returns it to the pool.
 */
#include "game/ui/kit/widgets/tips.h"

#include "engine/scene/templates.h"
#include "engine/ui/layout.h"
#include "foundation/base/di.h"
#include "game/api/battle_flow.h"

namespace Tovaru::Game {

void TipContainer::ShowTips(std::string text, float seconds) {
  engine::Object& root = GetObject();
  topText->SetText(std::move(text));
  root.SetActive(true);
  root.SetScale(0);
  // The layer times its release by this sum: a stay of 2 with the default 0.2 and 0.15 makes 2.35
  // seconds.
  duration = show + seconds + hide;
  sequence.Kill();
  sequence = engine::Sequence()
                 .Append(engine::Tween::Scale(root, 1, show).SetEase(engine::Ease::OutBack))
                 .Wait(seconds)
                 .Append(engine::Tween::Scale(root, 0, hide).SetEase(engine::Ease::InQuad))
                 .SetRealTime();
}

void TipContainer::PointAt(engine::Vec2 worldPoint) {
  constexpr float kMargin = 24, kCorner = 44;
  engine::Object& root = GetObject();
  const engine::Rect room = root.Parent()->Rect().Local();
  const engine::Vec2 point = root.Parent()->ToWorld().Inverse().Apply(worldPoint);
  const float half = root.Rect().Size().x / 2;
  // In a room from -500 to 500, a bubble 300 wide keeps its centre within -326 and 326. If the
  // bubble is too wide for the room, the left margin wins.
  const float x = std::max(room.x + kMargin + half, std::min(point.x, room.High().x - kMargin - half));
  root.SetLocalPosition({x, point.y});
  // The tail makes up for the shift, but stays 44 from the bubble's ends. For a point at 450 in
  // that room, the centre is 326 and the tail goes to 106, not 124.
  const float aside = std::max(kCorner - half, std::min(point.x - x, half - kCorner));
  tail->Rect().SetAnchoredPosition({aside, tail->Rect().AnchoredPosition().y});
}

void TipsAnimationContainer::ShowUITips(std::string text, const engine::Object& at, bool hideOther,
                                        float timeShow) {
  WatchBattles();
  if (hideOther) ForceHideTips();
  const engine::Ref<TipContainer> tip = &pool.Get();
  tip->ShowTips(std::move(text), timeShow);
  // An object without a rectangle counts as a single point.
  const engine::Rect box =
      at.HasRect() ? at.Rect().WorldBounds() : engine::Rect{at.Position().x, at.Position().y};
  tip->PointAt({box.Center().x, box.High().y});
  shown.emplace_back(
      tip,
      engine::Tween::After(tip->Duration(), [this, tip] { Release(tip); }).SetRealTime().SetTarget(*this));
}

void TipsAnimationContainer::ForceHideTips() {
  // Release erases from shown, so the loop walks over a copy.
  for (auto& [tip, timing] : std::vector(shown)) {
    timing.Kill();
    Release(tip);
  }
}

void TipsAnimationContainer::WatchBattles() {
  const LazyInject<IBattleFlow> flow;
  // Subscribes once. If there is no battle flow yet, the next tip tries again.
  if (!flow || !battles.IsEmpty()) return;
  battles += flow->OnStartBattle().Subscribe([this](int32_t) { ForceHideTips(); });
  battles += flow->OnCloseBattle().Subscribe([this](int32_t) { ForceHideTips(); });
}

TipContainer& TipsAnimationContainer::MakeTip() const {
  const engine::Object& pattern = hintTemplate->GetObject();
  return engine::Copy(pattern, pattern.Parent()).Get<TipContainer>();
}

void TipsAnimationContainer::Release(engine::Ref<TipContainer> tip) {
  std::erase_if(shown, [&](const auto& each) { return each.first == tip; });
  if (!tip) return;
  tip->GetObject().SetActive(false);
  pool.Release(*tip);
}

}  // namespace Tovaru::Game
