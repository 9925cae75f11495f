/*
 * Fills the settings page and ties its buttons and switches to other features. Inject comes first
 * and hands over the fragments system and the options; OnStarted then sets up each part in turn,
 * and stops after the base class if there is no fragments system. Features looked up with FindThe
 * may be missing, and then their part is hidden, left with fallback values or not wired.
 * Subscriptions are kept in bag, and the texts are filled again on focus and when the language
 * changes.
 */
#include "framework/ui/settings/settings_fragment.h"

#include "engine/platform/device.h"
#include "engine/platform/links.h"
#include "framework/core/orientation.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"
#include "framework/time/time_module.h"
#include "framework/ui/panels/core_screens.h"
#include "framework/ui/settings/languages_fragment.h"
#include "framework/ui/settings/settings_feature.h"
#include "framework/ui/settings/settings_services.h"

namespace Tovaru::GameCore::Features::Settings {

using CoreDefaults::CoreDefaultsFeature;
using Localization::LocalizationFeature;
using Screens::CoreFragmentKind;

// ---- Its small parts ----

void SettingsDevModeController::OnCreated() {
  bag += devModeButton->OnClick().Subscribe([this] { CountTap(); });
}

void SettingsDevModeController::CountTap() {
  const int64_t now = The<Tovaru::Chronometer::TimeModule>().ActualTime();
  // The exchange stores this tap's time and yields the one before. With 3 taps needed and a limit
  // of 1 second, taps at 10, 11, 13 and 14 count 1, 2, 1, 2: a pause equal to the limit still
  // counts, a longer one starts again at 1.
  tapCount = now - std::exchange(lastTapTime, now) > maxDelayBetweenTaps ? 1 : tapCount + 1;
  if (tapCount < tapsToActivateDevMode) return;
  // Reset before the permission is asked, so a refused run has to be tapped in full again.
  tapCount = 0;
  const auto* debug = FindThe<IDebugScreen>();
  if (fragments && debug && debug->CanOpenDebugScreen()) fragments->ShowFragment(CoreFragmentKind::DebugMode);
}

void SettingsSavePanelController::OnStarted() {
  // Refresh and Connect use The without a check; they can, because nothing below is subscribed
  // when the save feature is missing.
  if (!TQGC::IsInternalInitiated() || !FindThe<Save::SaveFeature>()) return GetObject().SetActive(false);
  bag += connectButton->OnClick().Subscribe([this] { StartRoutine(Connect()); });
  bag += The<Save::SaveFeature>().OnFailingChanged().Subscribe([this] { Refresh(); });
  Refresh();
}

// A button that Connect had switched off is usable again when the panel becomes active.
void SettingsSavePanelController::OnActivated() { connectButton->SetInteractable(true); }

void SettingsSavePanelController::Refresh() {
  const auto& saves = The<Save::SaveFeature>();
  // Failing outweighs the connection: it shows the reason and hides the button even while the
  // cloud is connected. An unconnected cloud without a failure shows its own text, with the
  // button.
  const bool isSafe = saves.CloudConnected() && !saves.IsFailing();
  savedPanel->SetActive(isSafe);
  errorPanel->SetActive(!isSafe);
  errorText->SetKey(saves.IsFailing() ? Save::WhyNotSaved() : "TQGC_SETTINGS_CLOUD_OFF");
  connectButton->GetObject().SetActive(!saves.IsFailing());
}

engine::Routine SettingsSavePanelController::Connect() {
  connectButton->SetInteractable(false);
  const AsyncResult result = co_await The<Save::SaveFeature>().RestoreCloudConnection();
  // The panel may have ended during the wait, so this comes before its members are touched again.
  if (HasEnded()) co_return;
  connectButton->SetInteractable(true);
  // After a failed attempt the panel stays as it was, with the button ready for another.
  if (result.Success()) Refresh();
}

void ActionButtonTextFitter::FitText() {
  constexpr float kLayoutCoefficient = 1.33f;
  // Measures the text as it is now: a preferred width of 100 becomes a wish for 133, and the wish
  // for height is kept.
  const float width = GetObject().Get<engine::ui::Label>().WantedSize(engine::ui::Axis::Horizontal).preferred;
  auto& wishes = GetObject().GetOrAdd<engine::ui::LayoutElement>();
  wishes.SetPreferred({width * kLayoutCoefficient, wishes.Preferred().y});
}

// ---- The page ----

void SettingsFragment::Inject(Screens::FragmentsSystem& system, const Screens::FragmentOptions& given) {
  fragments = &system;
  devModeController->Inject(system);
  if (const auto* own = given.As<Screens::SettingsFragmentOptions>()) options = *own;
}

void SettingsFragment::OnStarted() {
  Fragment::OnStarted();
  if (!fragments) return;
  SetUpOtherScreens();
  SetUpLinks();
  LoadSwitches();
  SetUpActionButton();
  RefreshTexts();
  if (rightContainerLayout && InLandscapeOrientation())
    rightContainerLayout->SetPreferred({rightContainerLayout->Preferred().x, float(heightWithSaves)});
}

void SettingsFragment::OnClick(const engine::Ref<engine::ui::Button>& button, Block<> action) {
  bag += button->OnClick().Subscribe(std::move(action));
}

void SettingsFragment::SetUpOtherScreens() {
  const auto* texts = FindThe<LocalizationFeature>();
  const bool offersLanguages = texts && texts->EnableLanguageSelection;
  languageButtonContainer->SetActive(offersLanguages);
  // Subscribed only where a language can be chosen; elsewhere the texts are filled at the start
  // and on focus.
  if (offersLanguages) bag += texts->OnTextsChanged().Subscribe([this] { RefreshTexts(); });
  OnClick(openLanguagesPanel, [this] { fragments->ShowFragment(CoreFragmentKind::Languages); });

  // The server's flag for ratings also says whether codes may be offered.
  const auto* backend = FindThe<IBackend>();
  promoCodeContainer->SetActive(backend && backend->RatingEnabled());
  OnClick(couponButton, [] { Screens::CoreScreens()->OpenCouponPanel(); });

  profileEdit->GetObject().SetActive(Screens::CoreScreens()->IsPlayerRegistered());
  OnClick(profileEdit, [this] { fragments->ShowFragment(Screens::PlayerFragmentKind::PlayerEdit); });
}

void SettingsFragment::SetUpLinks() {
  const auto* core = FindThe<CoreDefaultsFeature>();
  const CoreDefaults::CoreParams params = core ? core->Params() : CoreDefaults::CoreParams();
  mailSupportText->SetText(params.SupportMail);
  // Address and subject are copied, since params ends with this method. The game is asked for at
  // the tap, so the mail carries the player's id of that moment, or an empty one when no game is
  // connected.
  OnClick(mailButton, [address = params.SupportMail, subject = params.SupportMailSubject] {
    const auto* game = ConnectedGame();
    EmailUtils::SendMailByUrl(game ? game->PlayerId() : "", game ? game->ConfigVersion() : "", address,
                              subject);
  });
  OnClick(storeButton, [developer = params.DevStoreId] { NativeUtils::OpenStore(developer); });
  OnClick(socialPageButton, [link = params.SocialPageLink] { The<engine::Links>().Open(link); });
  OnClick(communityChatButton, [link = params.CommunityChatLink] { The<engine::Links>().Open(link); });
  communityChatButton->GetObject().SetActive(!params.CommunityChatLink.empty());
  if (gamesServiceContainer) gamesServiceContainer->SetActive(false);
}

void SettingsFragment::LoadSwitches() {
  auto* settings = FindThe<SettingsFeature>();
  if (!settings) return;
  // Shown first and listened to afterwards, so that opening the page changes nothing.
  auto load = [&](ToggledItem& item, bool isOn, void (SettingsFeature::*set)(bool)) {
    item.SetActivity(isOn);
    // The inner lambda captures by value, because it outlives this method; the pointer to member
    // picks which setter runs.
    bag += item.OnValueChanged().Subscribe([settings, set](bool on) { (settings->*set)(on); });
  };
  load(*sfxSwitch, settings->SfxEnabled(), &SettingsFeature::SetSfxEnabled);
  load(*musicSwitch, settings->MusicEnabled(), &SettingsFeature::SetMusicEnabled);
  load(*vibrationSwitch, settings->VibrationEnabled(), &SettingsFeature::SetVibrationEnabled);
}

void SettingsFragment::SetUpActionButton() {
  actionButtonContainer->SetActive(options.HasAny());
  // An icon takes the place of the text, even when both are given.
  actionButtonText->GetObject().SetActive(!options.HasIcon());
  actionButtonImage->GetObject().SetActive(options.HasIcon());
  actionButtonImage->SetSprite(options.ActionButtonIcon);
  OnClick(actionButton, [this] { DelegateUtils::SafeInvoke(options.ActionInvocationHandler); });
}

void SettingsFragment::RefreshTexts() {
  const auto* game = ConnectedGame();
  const std::string playerId = game ? game->PlayerId() : "";
  std::string nickname = game ? game->Nickname() : "";
  // Without a nickname, the id 12345 gives the default one followed by "#12345", for example
  // PLAYER#12345 once in capitals. Without an id, the default stands alone.
  if (nickname.empty()) nickname = Localize("CLANS_DEFAULT_NICK") + (playerId.empty() ? "" : "#" + playerId);
  playerNameText->SetText(engine::ToUpper(nickname));
  playerIDText->SetKey(playerId.empty() ? "TQGC_SETTINGS_NO_PLAYER_ID" : "TQGC_SETTINGS_PLAYER_ID", playerId);
  versionText->SetKey("TQGC_SETTINGS_GAME_VERSION", The<engine::Application>().version,
                      NativeUtils::GetBundleVersion());
  if (const auto* texts = FindThe<LocalizationFeature>())
    languageText->SetKey(LanguageKey(CurrentOfferedLanguage(*texts)));
  if (!options.HasText()) return;
  actionButtonText->SetText(
      Localize(options.ActionButtonLocalisationKey, {}, Localization::Modificator::ToUpper));
  if (auto* fitter = actionButtonText->GetObject().Find<ActionButtonTextFitter>()) fitter->FitText();
}

}  // namespace Tovaru::GameCore::Features::Settings
