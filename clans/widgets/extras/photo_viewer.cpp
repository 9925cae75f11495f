/*
 * Shows a photo fitted to its own rectangle and turns touches into zooming or closing. Show works
 * out minScale, the scale at which the whole picture fits, and the gestures measure themselves
 * against it. The pointer handlers share flags that tell a tap, a swipe and a pinch apart, while
 * the pinch component reports through the subscriptions made in OnStarted. Closing gestures and
 * the back key end in Close, which stops the tweens and fades the group out.
 */
#include "clans/widgets/extras/photo_viewer.h"

#include "engine/ui/pinch.h"
#include "engine/ui/ui_tweens.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/widgets/loaders.h"

using engine::ui::PinchZoomUI;
using engine::ui::PointerEvent;

namespace Tovaru::Clans {

namespace {
// kNativeScale is a scale in itself, the picture at its native size; the other two are multiplied
// by minScale.
constexpr float kNativeScale = 1, kSmallestShare = 0.5f, kClosingShare = 0.65f;  // shares of the fitted scale
constexpr float kReactDelta = 100, kCloseDelta = 150;                            // of a swipe
constexpr float kPhotoSeconds = 0.2f;
}  // namespace

void PhotoController::OnStarted() {
  const auto& pinch = GetObject().Get<PinchZoomUI>();
  bag += pinch.OnScaleDiffChanged().Subscribe([this](float delta) { OnManualScale(delta); });
  bag += pinch.OnPinchEnded().Subscribe([this] { OnPinchEnded(); });
  bag += pinch.OnPinchStarted().Subscribe([this] {
    GetObject().Get<engine::ui::ScrollView>().SetEnabled(false);
    engine::Tween::KillAll(Picture());
  });
}

void PhotoController::Show() {
  StopTweens();
  if (!image->GetSprite()) return;
  image->UseNativeSize();
  const engine::Vec2 size = Picture().Rect().Size(), room = Rect().Size();
  if (size.x <= 0 || size.y <= 0) return;
  // The tighter side decides: 2000 by 1000 in a room of 1000 by 800 gives 0.5 and 0.8, so 0.5.
  minScale = std::min(room.x / size.x, room.y / size.y);
  Picture().SetScale({minScale, minScale, 1});
  Picture().Rect().SetAnchoredPosition({});
  pointers.clear();
  clickCount = 0;
  dragged = closeBlocked = closesOnRelease = false;

  auto& group = GetObject().Get<engine::ui::Group>();
  group.SetAlpha(0);
  group.SetBlocksTouches(true);
  background->SetAlpha(1);
  GameCore::FadeIn(group);
  if (auto* backPress = FindThe<GameCore::Features::BackPress::BackPressFeature>())
    backKey = backPress->AddListener([this] { return IsActive() && (Close(), true); });
}

void PhotoController::Close() {
  StopTweens();
  backKey.End();
  auto& group = GetObject().Get<engine::ui::Group>();
  group.SetBlocksTouches(false);
  GameCore::FadeOut(group);
}

void PhotoController::StopTweens() {
  singleTap.Kill();
  engine::Tween::KillAll(*background);
  engine::Tween::KillAll(Picture());
}

// ---- Taps and swipes ----

void PhotoController::OnPointerDown(const PointerEvent& event) {
  // A second press within the wait cancels the closing that the first tap has set off, which makes
  // a double tap possible.
  singleTap.Kill();
  pointers.insert(event.pointer);
  if (pointers.size() == 1) dragged = false;
  engine::Tween::KillAll(Picture());
}

void PhotoController::OnDrag(const PointerEvent& event) {
  auto& pinch = GetObject().Get<PinchZoomUI>();
  dragged = true;
  closeBlocked = closeBlocked || pinch.InPinch();
  if (closeBlocked || !IsFitted()) return;
  const float way =
      std::abs(GetObject().ToWorld().Inverse().ApplyDirection(event.point - event.pressPoint).y);
  // Decided anew as the finger moves, so pulling back under 100 calls the closing off. The
  // background fades between 100 and 150: at 125 its alpha is 0.5.
  closesOnRelease = way >= kReactDelta;
  if (closesOnRelease) pinch.SetDetectEnabled(false);
  background->SetAlpha(1 - std::clamp((way - kReactDelta) / (kCloseDelta - kReactDelta), 0.0f, 1.0f));
}

void PhotoController::OnPointerUp(const PointerEvent& event) {
  pointers.erase(event.pointer);
  if (!pointers.empty()) return;
  closeBlocked = false;
  engine::ui::Fade(*background, 1, kPhotoSeconds).SetRealTime();
  GetObject().Get<PinchZoomUI>().SetDetectEnabled(true);
  // Comes after the fade above, which Close kills, so a closing swipe leaves the background as
  // faint as it was.
  if (std::exchange(closesOnRelease, false)) Close();
}

void PhotoController::OnPointerClick(const PointerEvent&) {
  if (dragged) {
    clickCount = 0;
  } else if (++clickCount == 1) {
    singleTap = engine::Tween::After(kPhotoSeconds, [this] { Close(); }).SetRealTime().SetTarget(*this);
  } else {
    clickCount = 0;
    ZoomTo(IsFitted() ? kNativeScale : minScale);
  }
}

// ---- Zooming ----

void PhotoController::ZoomTo(float scale) {
  engine::Tween::Scale(Picture(), {scale, scale, 1}, kPhotoSeconds).SetRealTime();
}

void PhotoController::OnManualScale(float delta) {
  if (delta == 0) return;
  const float scale = std::max(kSmallestShare * minScale, std::min(Zoom() - delta, kNativeScale));
  engine::RectTransform& rect = Picture().Rect();
  // The photo may move by half of what it has grown beyond its fitted size: 2000 wide with
  // minScale 0.5 and scale 1, by 500 either way. At minScale or below it is held at 0.
  const engine::Vec2 play = rect.Size() * (std::max(0.0f, scale - minScale) / 2),
                     at = rect.AnchoredPosition();
  rect.SetAnchoredPosition({std::clamp(at.x, -play.x, play.x), std::clamp(at.y, -play.y, play.y)});
  Picture().SetScale({scale, scale, 1});
}

void PhotoController::OnPinchEnded() {
  GetObject().Get<engine::ui::ScrollView>().SetEnabled(true);
  if (Zoom() <= kClosingShare * minScale) Close();
  // Has to follow Close, whose StopTweens would kill this tween. The photo grows back even while
  // it fades out.
  if (Zoom() < minScale) ZoomTo(minScale);
}

}  // namespace Tovaru::Clans
