#include "framework/backend/profile_ui/player_info_fragment.h"

#include "engine/core/format.h"
#include "foundation/base/dates.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::GameServer {

void PlayerInfoFragment::Inject(PlayerCore& playerCore, GameCore::Features::Screens::FragmentsSystem& system,
                                std::string id) {
  core = &playerCore;
  fragments = &system;
  playerId = std::move(id);
  if (const auto* defaults =
          GameCore::TQGC::GetFeature<GameCore::Features::CoreDefaults::CoreDefaultsFeature>()) {
    for (const auto& image : scoreImages) image->SetSpritePack(&defaults->Config().scoreIconPack);
  }
}

void PlayerInfoFragment::OnStarted() {
  Fragment::OnStarted();
  if (!core) return;
  bag += submitControl->SubmitButton().OnClick().Subscribe(
      [this] { fragments->ShowFragment(PlayerFragmentKind::PlayerEdit); });
  Load();
}

void PlayerInfoFragment::Load() {
  const engine::Ref<PlayerInfoFragment> self = this;
  ShowLoader({});
  core->ProfileCache()->GetPlayerAsync(
      playerId,
      [self](const ProfilePtr& profile) {
        if (self) self->ShowProfile(*profile);
      },
      [self](int64_t code, const ErrorMessage& message) {
        Logger::Log("PlayerInfoFragment",
                    engine::Format("OnPlayerGetFailed: {0}; {1}", code, message.value_or("")));
        if (self) self->ShowFailure();
      });
}

void PlayerInfoFragment::ShowProfile(const IPlayerProfile& profile) {
  nicknameText->SetText(engine::Literal(profile.ShownName()));
  scoreText->SetText(engine::ToText(profile.Score(), "0"));
  const std::string country = profile.Country();
  countryContainer->SetActive(!country.empty());
  if (!country.empty()) {
    countryText->SetKey(country);
    countryImage->SetSprite(engine::The<GameCore::CountriesContainer>().Flag(country)).Forget();
  }
  // A little over a minute at least, also for one whom the server does not know.
  const int64_t now = engine::The<Chronometer::TimeModule>().ActualTime();
  const int64_t played = profile.RegisterDate() < 0 ? 0 : now - profile.RegisterDate();
  const Utils::TimedMessage time = Utils::DateUtils::SecondsToTimedMessage(std::max(double(played), 60.6));
  inGameText->SetKey(time.key, time.valueCount);
  for (const auto& view : playerIconView)
    view->SetIcon(profile.Icon(), &core->ProfileConfiguration().profileIcons);
  submitControl->Hide(true);
  if (profile.IsLocal() && core->Registered()) submitControl->Show();
  AfterLoaderDelay([this] { HideLoader(); });
}

void PlayerInfoFragment::ShowFailure() {
  ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("CLANS_NOTIF_ERROR_NETWORK_CONNECTION"));
  AfterLoaderDelay([this] {
    HideLoader();
    ShowError([this] { Load(); });
  });
}

}  // namespace Tovaru::GameServer
