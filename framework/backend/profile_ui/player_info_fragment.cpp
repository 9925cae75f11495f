/*
 * Fetches a profile by its id from the profile cache and shows it, with a loader over the page
 * meanwhile. Each load ends in ShowProfile or ShowFailure, and both take the loader away after the
 * loader delay. The same Load serves the start, the return of focus and the retry after an error.
 */
#include "framework/backend/profile_ui/player_info_fragment.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/deals.h"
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
  Load(this).Forget();
}

engine::Task<> PlayerInfoFragment::Load(engine::Ref<PlayerInfoFragment> self) {
  self->ShowLoader({});
  const auto loaded = co_await self->core->ProfileCache()->GetPlayerAsync(self->playerId);
  // The page may have gone during the wait; then neither the result nor the failure is shown.
  if (!self) co_return;
  if (loaded.Success()) co_return self->ShowProfile(*loaded.Result);
  Logger::Log("PlayerInfoFragment", engine::Format("OnPlayerGetFailed: {0}; {1}", loaded.ErrorCodeOrDefault(),
                                                   loaded.ErrorMessage.value_or("")));
  self->ShowFailure(loaded);
}

void PlayerInfoFragment::ShowProfile(const IPlayerProfile& profile) {
  facts->Show(profile, profile.Score(), core->ProfileConfiguration().profileIcons);
  // Resets the bar on a repeated load. Without it a bar already shown would stay, since Show does
  // nothing the second time, even if the conditions below no longer hold.
  submitControl->Hide(true);
  if (profile.IsLocal() && core->Registered()) submitControl->Show();
  AfterLoaderDelay([this] { HideLoader(); });
}

void PlayerInfoFragment::ShowFailure(const AsyncResult& failure) {
  ShowToast(GameCore::NotificationType::Warning,
            GameCore::Localize(GameCore::FailureKey(failure, "CLANS_NOTIF_ERROR_NETWORK_CONNECTION")));
  // The toast comes at once, the error with its retry only when the loader has gone.
  AfterLoaderDelay([this, failure] {
    HideLoader();
    ShowError([this] { Load(this).Forget(); }, failure);
  });
}

}  // namespace Tovaru::GameServer
