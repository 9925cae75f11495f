/*
 * Takes a code from the clipboard or the keyboard, checks its form, sends it, and either closes
 * the panel or shows why it failed. Both ways of entry use KindOfCode, and a request runs between
 * SetLoading(true) and either Fail or Close. loaderActive is the lock that keeps a second request
 * or a paste out meanwhile. Apart from that, the height ratio of the screen keyboard moves the
 * field and the apply button in portrait, and pads the container in landscape.
 */
#include "framework/ui/settings/coupon_panel.h"

#include "engine/core/text.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/device.h"
#include "foundation/net/lost_answer.h"
#include "framework/core/orientation.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/deals.h"
#include "framework/ui/settings/settings_fragment.h"
#include "framework/ui/settings/settings_services.h"
#include "framework/ui/widgets/loaders.h"

using engine::Tween;

namespace Tovaru::GameCore::Features::Settings {

namespace {

// None covers both a text of the wrong form and a game that cannot request codes now, so callers
// need a single test.
DataValidationType KindOfCode(const std::string& text) {
  const auto* codes = FindThe<IPromoCodes>();
  return codes && codes->CanRequestCodes() ? codes->ValidateCodeOrLink(text) : DataValidationType::None;
}

std::string ReadClipboard() {
  try {
    return std::string(engine::Trim(The<engine::Clipboard>().Text()));
  } catch (...) {
    // An unreadable clipboard counts as an empty one, so opening the panel does not fail because
    // of it.
    engine::LogCaught("The clipboard cannot be read");
    return {};
  }
}

}  // namespace

void CouponPanel::OnStarted() {
  if (!Controller()) return;
  bag += bufferButton->OnClick().Subscribe([this] { InsertCode(false); });
  bag += applyButton->OnClick().Subscribe([this] { Apply(this).Forget(); });
  bag += inputField->OnSubmitted().Subscribe([this](const std::string&) { Apply(this).Forget(); });
  bag += inputField->OnChanged().Subscribe([this](const std::string&) {
    // An error belongs to the text that was sent or pasted, so it goes as soon as the text
    // changes. The padding is then set anew without a tween.
    errorInputView->SetError(false);
    PadContainer(true);
  });
  auto& keyboard = The<engine::ui::ScreenKeyboard>();
  bag += keyboard.OnHeightRatio().Subscribe([this, &keyboard](float ratio) {
    if (keyboard.IsPresent()) MakeRoomForKeyboard(ratio);
  });
  SetLoading(false);
  inputField->Focus();
  InsertCode(true);
}

// ---- The code ----

void CouponPanel::InsertCode(bool onStart) {
  if (loaderActive) return;
  const std::string text = ReadClipboard();
  const bool isValid = KindOfCode(text) != DataValidationType::None;
  if (onStart && !isValid) return;  // whatever else the player has copied is not shown unasked
  inputField->SetText(text);
  inputField->SelectAll();  // who pastes it once more does not write it twice
  // Comes after SetText, because the handler of a changed text clears the error.
  if (!isValid) Fail();
}

// Static, with a Ref instead of this, because the panel may be gone before the answer comes. The
// button and the submitted field both start it, and loaderActive lets one request through at a
// time.
engine::Task<> CouponPanel::Apply(engine::Ref<CouponPanel> self) {
  if (self->loaderActive) co_return;
  const std::string text(engine::Trim(self->inputField->Text()));
  const DataValidationType kind = KindOfCode(text);
  if (kind == DataValidationType::None) co_return self->Fail();
  self->SetLoading(true);
  // Must come after the check of the kind: a kind other than None proves that the service was
  // found.
  IPromoCodes& codes = The<IPromoCodes>();
  const AsyncResult applied =
      co_await codes.RequestCode(kind == DataValidationType::Link ? codes.ParseCodeFromLink(text) : text);
  // Nothing of the panel may be touched after the wait until this has been checked.
  if (!self) co_return;
  // Asked before the error code and before success, so that an unclear outcome gets its own
  // message and not the plain one for a bad code.
  if (MayHaveWorked(applied))
    co_return self->Fail(FailureKey(applied, Screens::LocalizationKeys::ErrorCommonDescription));
  if (applied.ErrorCode == IPromoCodes::kNotSaved)
    co_return self->Fail(engine::HasDiskRoom() ? "TQGC_COUPON_NOT_SAVED" : "TQGC_COUPON_NO_ROOM");
  if (!applied.Success()) co_return self->Fail();
  // Loading is left on here, so no further request can start while the panel closes.
  if (!self->IsClosing()) self->Close();
}

void CouponPanel::Fail(const char* reasonKey) {
  errorInputView->SetErrorMessage(Localize(reasonKey));
  errorInputView->SetError(true);
  // Unlocks the panel again, so the player can correct the code and retry.
  SetLoading(false);
  PadContainer(true);
}

void CouponPanel::SetLoading(bool on) {
  loaderActive = on;
  inputField->SetInteractable(!on);
  FadeTo(*textFade, on ? 0 : 1, fadeTime);
  FadeTo(*loaderFade, on ? 1 : 0, fadeTime);
  if (successFade) FadeTo(*successFade, 0, fadeTime);
  bufferButtonText->SetColor(on ? bufferLoadingColor : bufferNormalColor);
  bufferButtonTextUnderline->SetColor(on ? bufferLoadingColor : bufferNormalColor);
  inputField->TextLabel()->SetColor(on ? textLoadingColor : textNormalColor);
}

// ---- A keyboard on the screen ----

void CouponPanel::Rise(engine::Object& object, float y) {
  // The ratio can change again before a move has ended, and the old tween would then pull against
  // the new one.
  Tween::KillAll(object);
  Tween::MoveAnchoredY(object, std::max(0.0f, y), transitionStep)
      .SetEase(engine::Ease::InOutQuad)
      .SetRealTime();
}

void CouponPanel::MakeRoomForKeyboard(float ratio) {
  currentHeightRatio = ratio;
  // With a height of 800, an offset of 100 and a ratio of 0.5 the field rises to 350. An offset
  // above the height would give a negative value, which Rise turns into 0.
  Rise(*couponFieldRoot, (couponFieldRoot->Rect().Size().y - keyboardOffset) * ratio);
  MoveApplyButton(ratio);
  PadContainer(false);
}

void CouponPanel::MoveApplyButton(float ratio) {
  if (!activateButtonContainer || InLandscapeOrientation()) return;
  const bool isUp = ratio > 0;
  Rise(activateButtonContainer->GetObject(), couponFieldRoot->Rect().Size().y * ratio);
  // Coming in, the fade waits until the rise is over; going out, it starts at once.
  FadeTo(*activateButtonContainer, isUp ? 1 : 0, activateButtonFadeStep).SetDelay(isUp ? transitionStep : 0);
  activateButtonContainer->SetBlocksTouches(isUp);
}

void CouponPanel::PadContainer(bool atOnce) {
  if (!couponContainerGroup || !InLandscapeOrientation()) return;
  engine::ui::LayoutGroup& group = *couponContainerGroup;
  const float from = float(group.GetPadding().bottom);
  // The height that the parent has left over. With a parent of 1000, a group of 600 and a bottom
  // padding of 20, the padding goes to 420 while the keyboard is up, and to 0 when it is down.
  const float free = group.GetObject().Parent()->Rect().Size().y - group.Rect().Size().y;
  const float to = currentHeightRatio > 0 ? from + free : 0;
  auto pad = [&group](float bottom) {
    engine::ui::Padding padding = group.GetPadding();
    padding.bottom = int32_t(bottom);
    group.SetPadding(padding);
  };
  // Also needed before setting at once, or a running tween would overwrite the value.
  Tween::KillAll(group);
  if (atOnce) return pad(to);
  Tween::Value(from, to, transitionStep, pad).SetEase(engine::Ease::InOutQuad).SetRealTime().SetTarget(group);
}

}  // namespace Tovaru::GameCore::Features::Settings
