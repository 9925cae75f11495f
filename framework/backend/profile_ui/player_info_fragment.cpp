#include "framework/backend/profile_ui/player_info_fragment.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::GameServer {

void PlayerInfoFragment::Inject(PlayerCore& playerCore, GameCore::Features::Screens::FragmentsSystem& system,
                                std::string id) {
  core = &playerCore;
  fragments = &system;
  playerId = std::move(id);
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
  facts->Show(profile, profile.Score(), core->ProfileConfiguration().profileIcons);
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
