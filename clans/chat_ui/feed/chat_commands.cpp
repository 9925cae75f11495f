/*
 * Carries out what taps in the chat ask for: it opens screens, sends requests and builds menus
 * whose items lead back to the same methods. Changes to members and pins pass through Run, which
 * awaits the answer, reports a failure and reloads the feed after a success. These tasks are
 * started and forgotten, so the handler may be gone when an answer comes, and its Ref is tested
 * before use. Screens share one counter, by which a late clan is recognised and dropped.
 */
#include "clans/chat_ui/feed/chat_commands.h"

#include "clans/chat_ui/feed/feed_controller.h"
#include "clans/chat_ui/rows/clan_messages.h"
#include "clans/core/clan_cache.h"
#include "clans/core/modules/warehouse.h"
#include "clans/widgets/alerts_builder.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

using engine::Ref;
using engine::Task;

namespace {

const char* FailedGiftKey(int64_t code) {
  using namespace GiveResourceRequestError;
  if (code == DonationLimit) return LocalizationKeys::notificationResourceGiveLimited;
  if (code == NotEnoughResource) return LocalizationKeys::notificationDonationResourceNotEnough;
  // `Other` counts as an expired request here; the common error text is left for codes that this
  // function does not list.
  const bool isOver = code == NonExistentRequest || code == ExpiredRequest || code == Other;
  return isOver ? LocalizationKeys::notificationDonationExpired : LocalizationKeys::ErrorCommonDescription;
}

// The request is taken by value because the caller's may be gone after the first wait. `state` is
// a plain pointer used after that wait, so it must outlive the task.
Task<> GiveResource(const IState* state, ClanChatFeedInfo request,
                    Block<std::optional<ResourceTransition>> done) {
  using GameCore::NotificationType;
  const AsyncResultOf<Warehouse::Gift> gift = co_await state->Warehouse()->SendResource(request);
  if (!gift.Success()) {
    // A player who has lost his clan gets no toast from here, but the failure is still logged and
    // `done` still runs.
    if (!co_await HasLostHisClan(gift))
      ShowToast(NotificationType::Information,
                GameCore::Localize(GameCore::FailureKey(gift, FailedGiftKey(*gift.ErrorCode))));
    LogFailure("SendResource", gift);
    co_return done(std::nullopt);
  }
  // A gift without a reward shows no toast; its transition still reaches `done`.
  if (gift.Result.reward > 0) {
    const std::string amount = state->Game()->AmountToPrettyString(double(gift.Result.reward));
    ShowToast(NotificationType::Positive,
              GameCore::Localize(LocalizationKeys::notificationDonationReward, {amount}));
  }
  done(gift.Result.transition);
}

bool IsJoinRequest(const ClanChatMessage& row) {
  // The item is tested first, since a row may have none.
  return row.Item() && row.ChatItem().FeedType() == ClanChatFeedItemType::JoinRequest;
}

}  // namespace

std::string ChatCommandHandler::CurrentPlayerId() const {
  return State().ProfileCache()->LocalPlayer()->Id();
}

std::string ChatCommandHandler::AmountToPrettyString(double amount) const {
  return State().Game()->AmountToPrettyString(amount);
}

// ---- Screens ----

// `open` gets none for a clan that cannot be loaded.
Task<> ChatCommandHandler::OpenWithClan(Ref<ChatCommandHandler> self, std::string clanId,
                                        Block<ClanPtr> open) {
  // Each request takes a number, and a later screen raises the counter. If a profile is asked as 1
  // and another as 2, the answer to 1 finds 2 and opens nothing.
  const int32_t asked = ++self->screensAsked;
  const AsyncResultOf<ClanPtr> loaded = co_await self->State().ClanCache()->LoadClanAsync(clanId);
  if (self && self->screensAsked == asked) open(loaded.Success() ? loaded.Result : nullptr);
}

void ChatCommandHandler::OpenPlayerProfile(const std::string& playerId, const ClanPtr& clan) {
  // Raising the counter here makes clans that are still loading open nothing over this screen.
  ++screensAsked;
  const UserPtr user = clan ? clan->GetUser(playerId) : nullptr;
  // The clan is passed on only if the player is found in it.
  panel.Fragments()->ShowFragment(Screens::ShowClanPlayer{playerId, nullptr, user, user ? clan : nullptr});
}

void ChatCommandHandler::OpenPlayerProfile(const std::string& playerId, const std::string& clanId) {
  if (clanId.empty()) return OpenPlayerProfile(playerId, ClanPtr());
  // A clan that fails to load arrives as null, and the profile then opens without one.
  OpenWithClan(this, clanId, [this, playerId](ClanPtr clan) { OpenPlayerProfile(playerId, clan); }).Forget();
}

void ChatCommandHandler::OpenPlayerClan(const std::string& clanId) {
  OpenWithClan(this, clanId, [this](ClanPtr clan) {
    if (clan) return OpenClanInfo(clan);
    // The callback gets a null clan and not the failed result, so NoAnswer stands in for it when
    // the text is chosen.
    ShowToast(GameCore::NotificationType::Warning,
              GameCore::Localize(GameCore::FailureKey(NoAnswer(), LocalizationKeys::ErrorCommonDescription)));
  }).Forget();
}

void ChatCommandHandler::OpenClanInfo(const ClanPtr& clan) {
  ++screensAsked;
  panel.Fragments()->ShowFragment(ShowClanInfo{clan});
}

void ChatCommandHandler::OpenClanUpgrades() {
  if (State().Clan()) OpenClanInfo(State().Clan());
}

void ChatCommandHandler::ShowPhoto() { feed.ShowPhoto(); }

// ---- Deeds ----

void ChatCommandHandler::ReloadFeed() { feed.ReloadFeed({.hide = true, .showLoader = true}); }

void ChatCommandHandler::AnswerToPlayer(int64_t messageId, const std::string& playerId,
                                        const std::string& playerMessage) {
  feed.AnswerToPlayer(messageId, playerId, playerMessage);
}

void ChatCommandHandler::SendResource(const ClanChatFeedInfo& request,
                                      Block<std::optional<ResourceTransition>> done) {
  GiveResource(&State(), request, std::move(done)).Forget();
}

// The feed may have gone before it begins, and at any time after.
Task<> ChatCommandHandler::Run(Ref<ChatCommandHandler> self, Command command, Outcome asking) {
  // The feed owns this handler, so a living feed also means a living `self` in the checks below.
  const Ref<FeedController> feed = self ? &self->feed : nullptr;
  // The command lives in this coroutine's frame, so its address is a key of its own for this run,
  // and Hide takes back just what this Show began.
  if (feed && command.showsLoader) feed->Loader().Show(&command);
  const AsyncResult result = co_await asking;
  if (!result.Success()) {
    if (!co_await HasLostHisClan(result))
      ReportFailure(command.name, result, MemberFailureKey(result, command.failureKey));
    // This runs before the check for the feed, so `onFail` must cope with a chat that is already
    // gone.
    DelegateUtils::SafeInvoke(command.onFail);
  }
  if (!feed) co_return;
  if (result.Success()) self->ReloadFeed();
  if (command.showsLoader) feed->Loader().Hide(&command);
}

// Nothing is sent until the alert calls `send`. By then the handler may be gone, which is why the
// core is captured apart from `self`; Run accepts a null one. The failure key set here replaces
// the caller's.
void ChatCommandHandler::Kick(const std::string& playerId, Command command) {
  command.failureKey = LocalizationKeys::NotificationErrorKickUser;
  auto send = [self = Ref<ChatCommandHandler>(this), core = &Core(), playerId, command] {
    Run(self, command, core->KickFromClan(playerId)).Forget();
  };
  const std::string name = State().ProfileCache()->GetCachedPlayer(playerId)->ShownName();
  Ask(AlertsBuilder::CreateKickUserAlert(name, send, command.onFail));
}

void ChatCommandHandler::PlayerAccept(ClanChatMessage& joinRequest) {
  if (!IsJoinRequest(joinRequest)) return;
  // Locking the row before sending keeps a second tap from sending again. It is unlocked through
  // `onFail` alone; after a success the feed is reloaded instead.
  joinRequest.SetInteractable(false);
  const Block<> unlock = joinRequest.WhileBound([&joinRequest] { joinRequest.SetInteractable(true); });
  // Accepting a player is sent as a promotion, the same call that the menu uses for members.
  Run(this, {.name = "AcceptPlayer", .onFail = unlock}, Core().PromotePlayer(joinRequest.Item()->playerId))
      .Forget();
}

void ChatCommandHandler::PlayerDeny(ClanChatMessage& joinRequest) {
  if (!IsJoinRequest(joinRequest)) return;
  joinRequest.SetInteractable(false);
  const Block<> unlock = joinRequest.WhileBound([&joinRequest] { joinRequest.SetInteractable(true); });
  // A refusal is a kick, so it asks for confirmation first. The alert is given `unlock` too, as
  // the row is already locked while it is open.
  Kick(joinRequest.Item()->playerId, {.name = "PlayerDeny", .onFail = unlock});
}

// ---- Menus ----

void ChatCommandHandler::TryShowContextMenu(const ClanChatFeedItem& item, const std::string& playerId) {
  // AddPlayerItems dereferences the player's clan, so the menu must not be built without one.
  if (!State().IsUserInClan()) return;
  const Menu::Builder menu = BuildChatContextMenu(item, playerId);
  if (menu.HasItems()) panel.Context()->ShowContextMenu(menu.Build());
}

// The menu may come out empty: a plain member who taps his own message gets neither player items
// nor pin items. For another player's message the caller must be in a clan.
Menu::Builder ChatCommandHandler::BuildChatContextMenu(const ClanChatFeedItem& item,
                                                       const std::string& playerId) {
  Menu::Builder menu(panel.Context()->Preferences());
  if (playerId != CurrentPlayerId()) AddPlayerItems(menu, item, playerId);
  if (!IsModerator(State().Role()) || !item.IsTextMessage()) return menu;
  if (feed.PinnedMessageId() == item.id) {
    AddUnpinItem(menu);
  } else {
    menu.AddPinMessageItem(
        [this, id = item.id] { Run(this, {"PinMessageFromContextMenu"}, Core().PinMessage(id)).Forget(); });
  }
  return menu;
}

void ChatCommandHandler::AddPlayerItems(Menu::Builder& menu, const ClanChatFeedItem& item,
                                        const std::string& playerId) {
  const Clan& clan = *State().Clan();
  const ClanRole own = State().Role(), his = clan.GetUserClanRole(playerId);
  // An author who is no longer in the clan gets an empty id, so his profile opens at once without
  // loading a clan.
  const std::string clanId = clan.GetUser(playerId) ? clan.Id : "";
  menu.AddPlayerMenuItem(
      playerId, [=, this] { OpenPlayerProfile(playerId, clanId); }, true);
  // For those who are not members the profile is the only item.
  if (!IsClanMember(his)) return;

  // The id and text are copied into the action because it may run after `item` is gone.
  if (item.IsCanAnswerOnMessage())
    menu.AddAnswerItem(
        [this, playerId, id = item.id, text = item.info.message] { AnswerToPlayer(id, playerId, text); });
  if (IsAdministrator(own) && IsModerator(his)) {
    menu.AddDemoteItem([=, this] {
      Run(this, {"DemotePlayerFromContextMenu", true}, Core().DemotePlayer(playerId)).Forget();
    });
  } else if (IsAdministrator(own)) {
    menu.AddPromoteItem([=, this] {
      Run(this, {"PromotePlayerFromContextMenu", true}, Core().PromotePlayer(playerId)).Forget();
    });
  }
  // An administrator may kick any member; a moderator only those who are not moderators
  // themselves.
  if (IsAdministrator(own) || (IsModerator(own) && !IsModerator(his)))
    menu.AddKickItem([=, this] { Kick(playerId, {"KickPlayerFromContextMenu", true}); });
}

// UnpinMessage takes no id, so the same item serves both the message's menu and the pinned
// message's.
void ChatCommandHandler::AddUnpinItem(Menu::Builder& menu) {
  menu.AddUnpinMessageItem(
      [this] { Run(this, {"UnpinMessageFromContextMenu"}, Core().UnpinMessage()).Forget(); });
}

void ChatCommandHandler::TryShowGlobalContextMenu(const std::string& playerId, const std::string& clanId) {
  if (playerId == CurrentPlayerId()) return;
  // Without a clan the profile would be the only item, so it opens directly.
  if (clanId.empty()) return OpenPlayerProfile(playerId, clanId);
  Menu::Builder menu(panel.Context()->Preferences());
  menu.AddPlayerMenuItem(
      playerId, [=, this] { OpenPlayerProfile(playerId, clanId); }, true);
  menu.AddClanItem([=, this] { OpenPlayerClan(clanId); });
  panel.Context()->ShowContextMenu(menu.Build());
}

bool ChatCommandHandler::TryShowPinnedMessageContextMenu(engine::Vec2 point, Block<> onExpand) {
  if (!IsModerator(State().Role())) return false;
  Menu::Builder menu(panel.Context()->Preferences());
  AddUnpinItem(menu);
  // The unpin item is always there, so this menu is never empty and needs no HasItems check.
  if (onExpand) menu.AddExpandPinnedMessageItem(std::move(onExpand));
  panel.Context()->ShowContextMenu(menu.Build(), point);
  return true;
}

}  // namespace Tovaru::Clans
