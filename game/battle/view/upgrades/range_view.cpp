/*
 * Draws a range as a circle and sends a ripple outward when the range is upgraded. Init() starts
 * following the property, and each change goes through UpdateInfo(), which resizes the circle and
 * picks the next ripple. Outside a battle the router decides whether the object is shown.
 * Dispose() ends both subscriptions but keeps the ripples for the next Init().
 */
#include "game/battle/view/upgrades/range_view.h"

#include "framework/router/rout_container.h"
#include "framework/router/router.h"
#include "game/api/battle.h"
#include "game/api/routes.h"
#include "game/battle/view/upgrades/declare.h"

namespace Tovaru::Game {

using engine::Tween;

namespace {

bool IsCastleScreen(const Managers::Router::RoutContainer* screen) {
  return screen && screen->Data() &&
         screen->Data()->identifier == Managers::Router::RoutKeys::Hub::hubCastlePage.Text();
}

}  // namespace

void RangeEffectItem::PlayAnimation(Vec2 scale) {
  constexpr float kSeconds = 0.6f, kEndScaleFactor = 2;
  // Ripples are used in turn, so this one may still be running from an earlier upgrade.
  ripple.Kill();
  Show(scale, 1);
  ripple = Tween::Value(0.0f, 1, kSeconds, [this, scale](float share) {
             // Halfway, at a share of 0.5, the ripple has 1.5 times its first size and half its
             // opacity.
             Show(engine::Lerp(scale, scale * kEndScaleFactor, share), 1 - share);
           }).SetTarget(*this);
}

void RangeEffectItem::Show(Vec2 scale, float opacity) const {
  for (const auto& image : images) {
    image->GetObject().SetScale({scale, 1});
    image->SetOpacity(opacity);
  }
}

void RangeViewController::Init() {
  Dispose();
  lastEffectIndex = 0;
  while (int32_t(ripples.size()) < effectMaxCount) ripples.emplace_back(&MakeRipple());
  GetObject().SetActive(true);
  range.Follow(propertyKey, [this] { UpdateInfo(true); });
  UpdateInfo(false);
  const auto* battles = FindThe<IBattleManager>();
  if (!battles || !battles->IsBattle()) FollowHub();
}

void RangeViewController::Dispose() {
  hub.End();
  range.End();
}

RangeEffectItem& RangeViewController::MakeRipple() const {
  engine::Object& made = engine::Copy(pattern->GetObject(), container ? container.Get() : &GetObject());
  made.SetActive(true);
  return made.Get<RangeEffectItem>();
}

void RangeViewController::FollowHub() {
  // Hidden first, so without a router it stays hidden.
  GetObject().SetActive(false);
  if (const auto* router = FindThe<Managers::Router::IRouter>()) {
    hub = router->CurrentRout().Subscribe([this](const auto& screen) {
      GetObject().SetActive(IsCastleScreen(screen.Get()));
      UpdateInfo(false);  // the player may come from his cards
    });
  }
}

void RangeViewController::UpdateInfo(bool playAnimation) {
  constexpr float kSeconds = 0.1f;
  // With the default scale a range of 10 gives 0.21 on both axes; without the property the circle
  // shrinks to 0.
  const Vec2 end = scale * range.CalcValue().value_or(0);
  // The ripple's call is part of the same sequence, so a second upgrade within the wait also drops
  // the first one's ripple.
  resize.Kill();
  engine::Sequence steps;
  steps.Append(Tween::Scale(*circle, {end, 1}, kSeconds));
  if (!ripples.empty()) {
    // The index moves on even when nothing is played. With three ripples, Init() leaves it at 1
    // and the first upgrade plays number 2.
    lastEffectIndex = (lastEffectIndex + 1) % ripples.size();
    if (playAnimation)
      steps.Wait(kSeconds).Call([item = ripples[lastEffectIndex], end] { item->PlayAnimation(end); });
  }
  resize = steps.SetTarget(*this);
}

void DeclareRangeView() {
  The<engine::ComponentTypes>().Add<RangeEffectItem>("RangeEffectItem");
  The<engine::ComponentTypes>().Add<RangeViewController>("RangeViewController");
}

}  // namespace Tovaru::Game
