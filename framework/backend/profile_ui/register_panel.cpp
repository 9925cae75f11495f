/*
 * Runs the registration from the first letter of the nickname to the server's answer. A valid
 * nickname brings up the save button and, where they are still hidden, the other settings; the
 * screen keyboard pushes the whole group up while it is open. Save then locks the panel through
 * SetRegistering, awaits the server and either closes the panel or unlocks it again.
 * InjectFinished has to find the game server feature first, since OnStarted wires nothing without
 * the core.
 */
#include "framework/backend/profile_ui/register_panel.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/profile_ui/nickname_input.h"
#include "framework/core/backend.h"
#include "framework/core/orientation.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/deals.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::GameServer {

using engine::Tween;
using GameCore::FadeTo;
using GameCore::InLandscapeOrientation;
using GameCore::TQGC;

void PlayerRegisterPanel::InjectFinished() {
  CorePanel::InjectFinished();
  auto* feature = FindThe<GameServerFeature>();
  if (!feature) return;
  core = &feature->PlayerCore();
  iconEdit->Inject(feature->ProfileConfiguration().profileIcons);
  countrySelector->Inject(The<GameCore::CountriesContainer>());
}

void PlayerRegisterPanel::OnStarted() {
  if (!core) return;
  bag += cancelButton->OnClick().Subscribe([this] { Cancel(); });
  bag += saveButton->OnClick().Subscribe([this] { Save(this).Forget(); });
  // Leaving the field ends the typing and, through FollowNickname, runs CheckName.
  bag += nextButton->OnClick().Subscribe([this] { nameInput->Leave(); });
  FollowNickname(
      bag, *nameInput, *nameError, [this] { CheckName(); }, *saveButton);
  bag += The<engine::ui::ScreenKeyboard>().OnHeightRatio().Subscribe(
      [this](float ratio) { FollowKeyboard(ratio); });
  const auto* backend = FindThe<GameCore::IBackend>();
  countrySelector->Initiate(backend ? backend->CurrentLocale()
                                    : GameCore::CountriesContainer::kDefaultCountry);
  // In landscape the other settings are there from the start; in portrait they wait until
  // CheckName finds a valid nickname.
  GameCore::ShowAtOnce(*otherSettingsGroup, InLandscapeOrientation());
  SetSaveActive(false);
  loader->SetActive(false);
  nameInput->Focus();
  nameInput->UpdateVisualState();
}

// ---- Coming and going ----

Tween PlayerRegisterPanel::Slide(engine::Object& object, float y, engine::Ease ease) const {
  // Two tweens on one object would fight over its position, so the older ones are ended first.
  Tween::KillAll(object);
  return Tween::MoveAnchoredY(object, y, transitionStep).SetEase(ease).SetRealTime();
}

Tween PlayerRegisterPanel::RaiseButtons() {
  engine::Object& buttons = nextButtonContainer->GetObject();
  // Puts the group one height below its place before it rises. With a height of 120 it goes from
  // -120 to 0, after waiting one transition step.
  buttons.Rect().SetAnchoredPosition({0, -buttons.Rect().Size().y});
  return buttonsSlide = Slide(buttons, 0, nextButtonEaseType).SetDelay(transitionStep);
}

void PlayerRegisterPanel::Show(bool notify) {
  CorePanel::Show(notify);
  RaiseButtons();
}

void PlayerRegisterPanel::CancelTransition() {
  CorePanel::CancelTransition();
  // The fade and the button slide are ended through their handles, the other slides through the
  // objects they move.
  nextFade.Kill();
  buttonsSlide.Kill();
  Tween::KillAll(*settingsRoot);
  Tween::KillAll(profilePickContainer->GetObject());
}

bool PlayerRegisterPanel::CloseRequest() {
  if (!CorePanel::CloseRequest()) return false;
  nameInput->Leave();
  return true;
}

bool PlayerRegisterPanel::ProcessBackPress() {
  // True is returned even when Cancel refuses, as it does during a registration.
  Cancel();
  return true;
}

// Whoever waits is told only when the panel really goes: while it appears it refuses.
void PlayerRegisterPanel::Cancel() {
  // The order matters: CloseRequest does the closing itself, so it may be reached only when no
  // registration is running and the panel is not closing already.
  if (!onRegister && !IsClosing() && CloseRequest())
    DelegateUtils::SafeInvoke(Options().RegistrationCancelHandler);
}

// ---- Editing ----

void PlayerRegisterPanel::CheckName() {
  // CloseRequest leaves the field, which can bring the check back here; the settings must not
  // start to slide while the panel goes.
  if (IsClosing()) return;
  const bool isValid = CheckNickname(*nameInput, *nameError);
  SetSaveActive(isValid);
  if (!isValid) return;
  // Once shown, the group stays when the nickname turns invalid again; only the save button
  // changes.
  if (!otherSettingsGroup->GetObject().IsActive()) {
    otherSettingsGroup->GetObject().SetActive(true);
    FadeTo(*otherSettingsGroup, 1, transitionStep);
  }
  Slide(profilePickContainer->GetObject(), fullSettingsOffset);
}

void PlayerRegisterPanel::SetSaveActive(bool on) {
  saveButton->GetObject().SetActive(on);
  saveButtonInactive->SetActive(!on);
}

void PlayerRegisterPanel::FollowKeyboard(float ratio) {
  // For a root 1000 high and a ratio of 0.4, 400 is covered; with an offset of 150 the root rises
  // by 250. An offset larger than the covered part leaves it at 0.
  const float covered = settingsRoot->Rect().Size().y * ratio;
  const bool showsAll = otherSettingsGroup->GetObject().IsActive();
  Slide(*settingsRoot,
        std::max(0.0f, covered - (showsAll ? fullSettingsKeyboardOffset : nickSettingKeyboardOffset)));
  // What follows concerns the Next button, which is used only in portrait and with a screen
  // keyboard.
  if (InLandscapeOrientation() || !engine::The<engine::ui::ScreenKeyboard>().IsPresent()) return;
  const bool isUp = ratio > 0;
  Slide(nextContainer->GetObject(), covered);
  if (isUp) nameError->SetError(false);
  nextFade.Kill();
  // It fades in after a wait of one transition step, but starts to fade out at once.
  nextFade = FadeTo(*nextContainer, isUp ? 1 : 0, nextContainerFadeStep).SetDelay(isUp ? transitionStep : 0);
  nextContainer->SetBlocksTouches(isUp);
}

// ---- Registering ----

void PlayerRegisterPanel::SetRegistering(bool on) {
  // While this is set, both Save and Cancel refuse to start.
  onRegister = on;
  loader->SetActive(on);
  cancelButton->SetInteractable(!on);
  nextButtonContainer->SetBlocksTouches(!on);
  engine::Object& buttons = nextButtonContainer->GetObject();
  buttonsSlide = on ? Slide(buttons, -buttons.Rect().Size().y) : RaiseButtons();
  if (!InLandscapeOrientation()) return;
  FadeTo(*profilePickContainer, on ? 0 : 1, transitionStep);
  FadeTo(*logo, on ? 0 : 1, transitionStep);
}

engine::Task<> PlayerRegisterPanel::Save(engine::Ref<PlayerRegisterPanel> self) {
  // A second press, or Enter in the field, must not send a second registration.
  if (self->onRegister) co_return;
  self->SetRegistering(true);
  // Copied before the wait, because the panel and its options may be gone when the answer comes,
  // and the opener must still be told.
  const Block<> tellOpener = self->Options().RegistrationSuccessHandler;
  const AsyncResult registered = co_await self->core->RegisterPlayer(
      self->nameInput->Text(), self->iconEdit->Icon(), self->countrySelector->Selected());
  if (registered.Success()) {
    // The registering state is not lifted on success, so Cancel keeps refusing and the opener
    // cannot be told of both outcomes.
    if (self) self->CloseRequest();
    co_return DelegateUtils::SafeInvoke(tellOpener);
  }
  Logger::Warning("PlayerRegisterClanPanel",
                  engine::Format("RegisterFailed: {0}; {1}", registered.ErrorCodeOrDefault(),
                                 registered.ErrorMessage.value_or("")));
  // Unlocks the panel for another try. The toast below does not need the panel and is shown even
  // if it has gone.
  if (self) self->SetRegistering(false);
  ShowToast(GameCore::NotificationType::Warning,
            GameCore::Localize(GameCore::FailureKey(registered, "CLANS_NOTIF_ERROR_CREATE_PLAYER")));
}

}  // namespace Tovaru::GameServer
