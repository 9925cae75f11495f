/*
 * Builds the three tweens of a flying icon, keeps landed icons for reuse, and signs receivers and
 * builders on and off with the drop system. The move, scale and alpha tweens are separate
 * sequences that the system plays side by side, so their lengths have to agree. A view goes round:
 * TakeIcon hands it out transparent, and after the flight AddItem puts it back at the end of the
 * pool. A landing also raises the receiver's event, which the pulse effect listens to.
 */
#include "framework/meta_ui/drops/drop_items.h"

#include "engine/core/random.h"
#include "engine/ui/ui_tweens.h"
#include "framework/meta_ui/drops/drop_system.h"

namespace Tovaru::GameCore::Features::Drops {

using engine::Sequence;
using engine::Tween;

int32_t DropItemData::RandomItemsCount() const {
  return engine::The<engine::Random>().Range(minItemsCount, maxItemsCount);
}

Tween DropItemView::MoveAnimationSequence(const AnimationSettings& settings, float waitDelta,
                                          engine::Vec2 goal) {
  return Sequence()
      .Wait(settings.appearPause)
      .Append(Tween::MoveAnchored(*object, settings.startOffsetPos, settings.appearTime))
      .Append(
          Tween::MoveAnchoredY(*object, settings.startOffsetPos.y - waitDelta, settings.waitNextPauseTime))
      .Append(Tween::MoveLocal(*object, goal, settings.disappearTime).SetEase(engine::Ease::InExpo));
}

Tween DropItemView::ScaleAnimationSequence(const AnimationSettings& settings, const DropItemData&) {
  return Sequence().Wait(settings.appearPause).Append(Tween::Scale(*object, 1, settings.halfAppearTime));
}

Tween DropItemView::AlphaAnimationSequence(const AnimationSettings& settings, const DropItemData&) {
  // The long wait makes this end together with the move. With appearTime 0.3, a hover of 0.7,
  // disappearTime 0.6 and a fade of 0.03, the first icon moves for 1.6 seconds; here 0.15 + 1.42 +
  // 0.03 gives the same 1.6.
  return Sequence()
      .Wait(settings.appearPause)
      .Append(engine::ui::Fade(*canvasGroup, 1, settings.halfAppearTime))
      .Wait(settings.waitNextPauseTime + settings.halfAppearTime + settings.disappearTime -
            settings.alphaDisappearTime)
      .Append(engine::ui::Fade(*canvasGroup, 0, settings.alphaDisappearTime));
}

void DropSystemMember::OnActivated() {
  DropItemSystem* system = FindDropSystem();
  // With no system yet the flag stays unset, so the next activation tries again; once it is set,
  // later activations change nothing.
  if (!system || registered || !autoregister) return;
  registered = true;
  Register(*system, true);
}

void DropSystemMember::OnDeactivated() {
  // The flag is cleared even when the system is already gone, so that a later activation can
  // register anew.
  if (!unregisterOnDisable || !std::exchange(registered, false)) return;
  if (DropItemSystem* system = FindDropSystem()) Register(*system, false);
}

void DropItemReceiver::Register(DropItemSystem& system, bool on) {
  on ? system.RegisterReceiver(this) : system.UnregisterReceiver(this);
}

void DropItemViewBuilder::Register(DropItemSystem& system, bool on) {
  on ? system.RegisterViewBuilder(this) : system.UnregisterViewBuilder(this);
}

namespace {

DropViewPtr MakeIconView(engine::Object& parent) {
  auto view = std::make_shared<DropItemView>();
  view->object = &parent.AddChild("DropItem");
  view->object->GetOrAddRect();
  view->canvasGroup = &view->object->Add<engine::ui::Group>();
  view->mainImage = &view->object->Add<engine::ui::Image>();
  view->mainImage->SetTouchable(false);
  return view;
}

}  // namespace

DropViewPtr DropItemViewBuilder::TakeIcon(const engine::Asset<engine::Sprite>& icon, engine::Object& parent,
                                          float size) {
  // Pooled icons hang under whatever parent they last flew in and can be destroyed along with it,
  // so empty ones are dropped before one is taken.
  std::erase_if(viewPool, [](const DropViewPtr& view) { return !view->object; });
  if (viewPool.empty()) viewPool.push_back(MakeIconView(parent));
  DropViewPtr view = std::move(viewPool.front());
  viewPool.pop_front();
  view->object->SetParent(&parent);
  view->object->SetActive(true);
  view->mainImage->SetSprite(icon);
  // A sprite of 200 by 100 at size 50 is scaled by 50 / 200 and becomes 50 by 25. The 1.0f keeps
  // an empty sprite from dividing by zero.
  view->object->Rect().SetSize(icon->size * (size / std::max({icon->size.x, icon->size.y, 1.0f})));
  view->canvasGroup->SetAlpha(0);
  return view;
}

void DropReceiveScaleFx::OnStarted() {
  if (!receiver) return Destroy();
  // The resting scale is taken once, at the start. Read at each landing, it could catch the object
  // in mid-pulse, and quick landings would leave it enlarged.
  bag += receiver->OnItemDelivered().Subscribe([this, rest = GetObject().Scale()] {
    pulse.Kill();
    pulse = Sequence()
                .Append(Tween::Scale(GetObject(), animScale, animTime / 2))
                .Append(Tween::Scale(GetObject(), rest, animTime / 2))
                .SetTarget(*this);
  });
}

}  // namespace Tovaru::GameCore::Features::Drops
