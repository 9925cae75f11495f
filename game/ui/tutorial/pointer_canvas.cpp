/*
 * Shows one tutorial step as a light, a hand and a speech around a button. Begin leaves the
 * overlay unseen; the first late frame with a live target lays everything out, calls Cover and
 * fades it in, and each later frame moves it along in Follow. A tap ends in OnComplete, which
 * applies the step before it clicks the real button. Dispose removes the copy and shows the real
 * button again, and the derived overlays change just Begin or Cover.
 */
#include "game/ui/tutorial/pointer_canvas.h"

#include "engine/ui/canvas.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/base/logger.h"
#include "game/battle/ui/field/tap_rewards.h"
#include "game/meta/tutorial/tutorial_state.h"

namespace Tovaru::Game {

namespace {
constexpr float kEdge = 16;  // between the speech and the edge of the window
}  // namespace

void TutorialPointerCanvas::OnCreated() {
  // In real time, so the hand keeps moving even if game time stands still.
  engine::Tween::MoveAnchored(*hand, hand->Rect().AnchoredPosition() + Vec2{0, 22}, 0.45f)
      .SetEase(engine::Ease::InOutSine)
      .SetLoops(engine::kEndless, engine::LoopKind::BackAndForth)
      .SetRealTime();
}

void TutorialPointerCanvas::Begin() {
  content->SetAlpha(0);
  // As long as nothing can be seen, nothing should swallow touches either.
  content->SetBlocksTouches(false);
  phase = Phase::Arriving;
}

void TutorialPointerCanvas::OnLateFrame() {
  if (phase == Phase::Idle) return;
  // This also catches a target that disappears while it is being pointed at.
  if (!target || !target->IsActive()) return Skip();
  if (phase == Phase::Arriving) {
    // Changed first, so that Cover runs once per Begin.
    phase = Phase::Pointing;
    The<engine::ui::Layouts>().FinishNow();
    Cover();
    content->SetBlocksTouches(true);
    engine::ui::Fade(*content, 1, 0.15f).SetRealTime().OnDone([this] {
      if (canvasGroup) canvasGroup->SetAlpha(0);  // its copy has come up
    });
  }
  Follow();
}

void TutorialPointerCanvas::Cover() {
  // Copied before the hiding group is added below, or the copy would carry that group too. It
  // fills targetRoot, which Follow sizes and scales.
  engine::Object& copy = engine::Copy(target->GetObject(), targetRoot.Get());
  fakeTarget = engine::Instance(copy);
  copy.SetName("Target");
  copy.SetScale(1);
  copy.Rect().Fill();
  disp += copy.Get<UIButton>().OnClick().Subscribe([this] { OnComplete(); });
  canvasGroup = &target->GetObject().Add<engine::ui::Group>();
}

// Nothing could ever be tapped.
void TutorialPointerCanvas::Skip() {
  DebugUtils::Warning("TutorialPointerCanvas", "The step \"" + stepInfo->data.id + "\" has no target");
  manager->ApplyStep();
}

void TutorialPointerCanvas::OnComplete() {
  if (canvasGroup) canvasGroup->Destroy();
  // The step ends before the click, so whatever the click opens already meets the next step. The
  // target is checked again because applying the step may have removed it.
  manager->ApplyStep();
  if (target) target->OnClickCallback();
}

void TutorialPointerCanvas::Dispose() {
  TutorialCanvas::Dispose();
  phase = Phase::Idle;
  fakeTarget.Release();
  if (canvasGroup) canvasGroup->Destroy();
}

engine::Rect TutorialPointerCanvas::TargetBounds() const {
  const auto& canvases = The<engine::ui::Canvases>();
  const engine::Object &real = target->GetObject(), &own = content->GetObject();
  // The button and the overlay may be on different canvases, so a corner goes through the window
  // and then back into the content's own space.
  const auto here = [&](Vec2 corner) {
    return own.ToWorld().Inverse().Apply(canvases.ToWorld(own, canvases.ToWindow(real, corner)));
  };
  const std::array<Vec2, 4> corners = real.Rect().WorldCorners();
  return engine::Rect::Between(here(corners[0]), here(corners[2]));
}

// The dark around the light is made of several pictures. Where they met between two pixels, a bright line
// would stay.
engine::Rect TutorialPointerCanvas::OnWholePixels(const engine::Rect& area) const {
  const engine::Affine toWindow = content->GetObject().ToWorld();
  const auto snap = [&](Vec2 corner) {
    const Vec2 pixel = toWindow.Apply(corner);
    return toWindow.Inverse().Apply({std::round(pixel.x), std::round(pixel.y)});
  };
  // Each corner is rounded by itself: edges at 100.4 and 220.6 become 100 and 221.
  return engine::Rect::Between(snap(area.Low()), snap(area.High()));
}

void TutorialPointerCanvas::Follow() {
  const engine::Rect bounds = TargetBounds();
  const Vec2 low = bounds.Low(), size = bounds.Size(), middle = bounds.Center();
  const Vec2 ownSize = target->GetObject().Rect().Size();
  targetRoot->Rect().SetAnchoredPosition(middle);
  targetRoot->Rect().SetSize(ownSize);
  // The root keeps the button's own size and is scaled to the width seen, so the copy's inner
  // layout stays the same: 200 units seen as 100 give 0.5. A width of zero would divide by zero.
  targetRoot->SetScale(ownSize.x > 0 ? size.x / ownSize.x : 1);
  const engine::Rect light = OnWholePixels(engine::Rect::Between(low - margin, bounds.High() + margin));
  spotlight->Rect().SetAnchoredPosition(light.Center());
  spotlight->Rect().SetSize(light.Size());
  // With a pivot of (0.5, 1), a target at (100, 50) sized 80 by 40 puts the pointer at (140, 90),
  // plus delta.
  pointer->Rect().SetAnchoredPosition(low + size * targetPivot + delta);
  PlaceSpeech(light);
}

// Above the hand, or below the light where there is no room.
void TutorialPointerCanvas::PlaceSpeech(const engine::Rect& light) const {
  // Heights count from the middle of the content. If it is 1000 high, top is 484; a speech 100
  // high with a gap of 130 fits above a light that ends at 200, reaching 430, but not above one
  // that ends at 300.
  const float half = speech->Rect().Size().y / 2, top = content->GetObject().Rect().Size().y / 2 - kEdge;
  const float above = light.y + light.height + speechGap + half;
  speech->Rect().SetAnchoredPosition({0, above + half <= top ? above : light.y - speechGap - half});
}

void TutorialTapCurrencyCanvas::Begin() {
  disp += button->OnClick().Subscribe([this] { OnComplete(); });
  if (auto* bubble = target ? target->GetObject().Find<TapRewardItem>() : nullptr) {
    bubble->StopTimer();
  } else {
    DebugUtils::Log("TutorialTapCurrencyCanvas",
                    "EXEPTION. Init: Target is null. Scene stack trace: " + GetObject().Path());
  }
  // Runs without a target too: the first late frame then skips the step.
  TutorialPointerCanvas::Begin();
}

void TutorialTapDogMopsCanvas::Cover() {
  // The base is not called, so there is no copy and no hiding group; the other methods allow for
  // that.
  disp += button->OnClick().Subscribe([this] { OnComplete(); });
}

}  // namespace Tovaru::Game
