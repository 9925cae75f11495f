/*
 * Fades views in and out over a panel and decides when that happens. The base flips its shown flag
 * before it does anything else, so a repeated show or hide has no effect. The loader keeps its
 * requesters in a set and hides when the last one has left; the error view picks texts for a
 * failure and holds the block that tries again. The hint is apart from these and runs one sequence
 * of its own.
 */
#include "framework/ui/widgets/landing_views.h"

#include "engine/ui/ui_tweens.h"
#include "framework/save/deals.h"

namespace Tovaru::GameCore {

namespace {
constexpr float kLandingFadeSeconds = 0.3f;
}

void LandingBaseController::RunShowTransition() {
  if (std::exchange(showed, true)) return;
  auto& group = GetObject().Get<engine::ui::Group>();
  // An object that is still on is in the middle of its hide fade, so the new fade goes on from the
  // alpha it has instead of jumping to 0.
  if (!GetObject().IsSwitchedOn()) group.SetAlpha(0);
  GetObject().SetActive(true);
  group.SetBlocksTouches(true);
  // A hide fade left running would switch the object off at its end, under a view that is shown
  // again.
  fade.Kill();
  fade = engine::ui::Fade(group, 1, kLandingFadeSeconds).SetRealTime();
}

void LandingBaseController::RunHideTransition() {
  if (!std::exchange(showed, false)) return;
  auto& group = GetObject().Get<engine::ui::Group>();
  group.SetBlocksTouches(false);
  fade.Kill();
  fade = engine::ui::Fade(group, 0, kLandingFadeSeconds).SetRealTime().OnDone([this] {
    GetObject().SetActive(false);
  });
}

// ---- The loader ----

void LoaderController::Show(const void* requester) {
  if (!requester || !requesters.insert(requester).second) return;
  waiting.Kill();
  RunShowTransition();
}

void LoaderController::Hide(const void* requester) {
  waiting.Kill();
  // With A and B in the set, Hide(A) leaves the view up and Hide(B) fades it. An address that
  // isn't in the set erases 0, so a stray Hide starts no fade.
  if (requesters.erase(requester) && requesters.empty()) RunHideTransition();
}

void LoaderController::ShowAfterDelay(const void* requester, float delay) {
  // The view is wanted already, so there is nothing to delay and the requester just joins the set.
  if (!requesters.empty()) return Show(requester);
  if (!requester) return;
  waiting.Kill();
  waiting =
      engine::Tween::After(delay, [this, requester] { Show(requester); }).SetRealTime().SetTarget(*this);
}

void LoaderController::ShowDelayed(const void* requester) {
  if (waiting.IsActive()) Show(requester);
}

// ---- The error ----

void ErrorController::OnCreated() {
  bag += closeButton->OnClick().Subscribe([this] { DelegateUtils::SafeInvoke(Block<>(closeBlock)); });
  bag += repeatButton->OnClick().Subscribe([this] {
    // Before the block runs, so that a second press can't repeat it again; the next Show makes the
    // buttons usable.
    SetButtonsUsable(false);
    DelegateUtils::SafeInvoke(Block<>(repeatBlock));  // which hides this view, and so ends the original
  });
}

void ErrorController::Show(Block<> repeat, const AsyncResult& failure) {
  constexpr const char* kNoConnection = "STATE_ERROR_HINT";
  const char* reason = FailureKey(failure, kNoConnection);
  // This compares addresses, not text: the connection title appears only when FailureKey hands
  // back the very pointer it was given.
  errorTitle->SetKey(reason == kNoConnection ? "STATE_ERROR_TITLE" : "CLANS_ERROR_COMMON_TITLE");
  errorDescription->SetKey(reason);
  repeatBlock = std::move(repeat);
  SetButtonsUsable(true);
  RunShowTransition();
}

void ErrorController::RunHideTransition() {
  repeatBlock = nullptr;
  LandingBaseController::RunHideTransition();
}

void ErrorController::OnCloseButtonClick(Block<> onClick) {
  closeBlock = std::move(onClick);
  closeButton->GetObject().SetActive(closeBlock != nullptr);
}

void ErrorController::SetButtonsUsable(bool on) {
  repeatButton->SetInteractable(on);
  closeButton->SetInteractable(on);
}

// ---- The hint ----

void HintController::ShowHint(bool status, const std::string& enabledKey, const std::string& disabledKey) {
  // With inverseHint true, a status of false picks enabledKey and true picks disabledKey; with
  // inverseHint false it is the other way round.
  hintText->SetKey(status != inverseHint ? enabledKey : disabledKey);
  showing.Kill();
  hintRoot->GetObject().SetActive(true);
  hintRoot->SetAlpha(0);
  // With the default times it fades in from 0 to 0.3 and out from 2 to 2.3. The max keeps the
  // second fade from starting before the first is over when delayTime is the shorter one.
  showing = engine::Sequence()
                .Append(engine::ui::Fade(*hintRoot, 1, animationTime).SetEase(easeType))
                .Insert(std::max(delayTime, animationTime),
                        engine::ui::Fade(*hintRoot, 0, animationTime).SetEase(easeType))
                .SetRealTime()
                .SetTarget(*this)
                .OnDone([this] { hintRoot->GetObject().SetActive(false); });
}

}  // namespace Tovaru::GameCore
