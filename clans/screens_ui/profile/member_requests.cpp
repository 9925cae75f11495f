/*
 * Sends a role change, a kick or a reload of a clan on behalf of a screen, and settles what that
 * screen shows meanwhile. The page loader goes up before the request, and the reference is tested
 * again after the wait, because the screen may have closed by then. From the first two functions,
 * true means that the caller still has to reload, with the loader left up for it.
 */
#include "clans/screens_ui/profile/member_requests.h"

#include "clans/core/localization_keys.h"

namespace Tovaru::Clans {

namespace {

// Another try would be in vain, and the screen still lists him.
bool HasLeft(const AsyncResult& failure) {
  return failure.ErrorCode == ClanErrorCodes::UserNotInClanErrorCode;
}

}  // namespace

engine::Task<bool> ChangeMemberRole(engine::Ref<ClanFragmentBase> screen, std::string playerId, bool promotes,
                                    Block<> repeat) {
  using namespace LocalizationKeys;
  if (screen) screen->ShowPageLoader();
  const AsyncResult result =
      co_await (promotes ? Core()->PromotePlayer(playerId) : Core()->DemotePlayer(playerId));
  if (result.Success()) co_return true;
  if (!screen && promotes) co_return false;
  ReportFailure(
      promotes ? "PromoteUserRequest" : "DemoteUserRequest", result,
      MemberFailureKey(result, promotes ? NotificationErrorPromotePlayer : NotificationErrorDemotePlayer));
  // The failure has been reported, and yet the answer is true: the reload that follows takes him
  // off the screen.
  if (HasLeft(result)) co_return true;
  if (screen) screen->ShowPageError(result, repeat);
  co_return false;
}

engine::Task<bool> KickMember(engine::Ref<ClanFragmentBase> screen, std::string playerId) {
  if (screen) screen->ShowPageLoader();
  const AsyncResult result = co_await Core()->KickFromClan(playerId);
  if (result.Success()) co_return true;
  if (!screen) LogFailure("KickUserRequest", result);
  // The check for a lost clan is a wait of its own, so the screen is tested once more before its
  // loader is hidden.
  if (!screen || co_await ClanFragmentBase::ClosesWithoutClan(screen, result)) co_return false;
  ReportFailure("KickUserRequest", result,
                MemberFailureKey(result, LocalizationKeys::NotificationErrorKickUser));
  if (HasLeft(result)) co_return true;
  if (screen) screen->HidePageLoader();
  co_return false;
}

engine::Task<std::optional<ClanCore::ClanWithProfiles>> LoadShownClan(engine::Ref<ClanFragmentBase> screen,
                                                                      ClanPtr clan, Block<> repeat) {
  screen->ShowPageLoader();
  if (screen->State().IsUserClan(clan.get())) clan = screen->State().Clan();
  const auto loaded = co_await screen->Core().GetClanAndValidateProfiles(clan, true);
  if (!screen) co_return std::nullopt;
  if (loaded.Success() && screen->State().IsUserClan(clan.get()) &&
      !clan->GetUser(screen->Core().PlayerId())) {  // its list is the first to say that he is out
    // An answer that succeeded is treated as a failure here, so that the same check that serves a
    // refused kick can close the screen.
    const AsyncResult stranger{ClanErrorCodes::UserNotInClanErrorCode, {}};
    if (co_await ClanFragmentBase::ClosesWithoutClan(screen, stranger) || !screen) co_return std::nullopt;
  }
  // The loader stays up, and the caller hides it once the new data is drawn.
  if (loaded.Success()) co_return loaded.Result;
  LogFailure("OnClanReloadFailed", loaded);
  screen->ShowPageError(loaded, repeat);
  co_return std::nullopt;
}

}  // namespace Tovaru::Clans
