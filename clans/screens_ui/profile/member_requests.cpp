#include "clans/screens_ui/profile/member_requests.h"

#include "clans/core/localization_keys.h"

namespace Tovaru::Clans {

engine::Task<bool> ChangeMemberRole(engine::Ref<ClanFragmentBase> screen, std::string playerId, bool promotes,
                                    Block<> repeat) {
  using namespace LocalizationKeys;
  if (screen) screen->ShowPageLoader();
  const AsyncResult result =
      co_await (promotes ? Core()->PromotePlayer(playerId) : Core()->DemotePlayer(playerId));
  if (result.Success()) co_return true;
  if (!screen && promotes) co_return false;
  ReportFailure(promotes ? "PromoteUserRequest" : "DemoteUserRequest", result,
                promotes ? NotificationErrorPromotePlayer : NotificationErrorDemotePlayer);
  if (screen) screen->ShowPageError(result, repeat);
  co_return false;
}

engine::Task<bool> KickMember(engine::Ref<ClanFragmentBase> screen, std::string playerId) {
  if (screen) screen->ShowPageLoader();
  const AsyncResult result = co_await Core()->KickFromClan(playerId);
  if (result.Success()) co_return true;
  if (screen) {
    ReportFailure("KickUserRequest", result, KickFailureKey(result));
    screen->HidePageLoader();
  } else {
    LogFailure("KickUserRequest", result);
  }
  co_return false;
}

engine::Task<std::optional<ClanCore::ClanWithProfiles>> LoadShownClan(engine::Ref<ClanFragmentBase> screen,
                                                                      ClanPtr clan, Block<> repeat) {
  screen->ShowPageLoader();
  if (screen->State().IsUserClan(clan.get())) clan = screen->State().Clan();
  const auto loaded = co_await screen->Core().GetClanAndValidateProfiles(clan, true);
  if (!screen) co_return std::nullopt;
  if (loaded.Success()) co_return loaded.Result;
  LogFailure("OnClanReloadFailed", loaded);
  screen->ShowPageError(loaded, repeat);
  co_return std::nullopt;
}

}  // namespace Tovaru::Clans
