// The core's operations on both chats.
#include "clans/core/analytics.h"
#include "clans/core/clan_core.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "foundation/base/guid.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {

template <class T>
Reply<T> ClanCore::AskChat(Reply<T> asking) {
  const AsyncResultOf<T> reply = co_await asking;
  // The reply is still handed on unchanged, so the caller sees the failure as well as the state
  // losing its validated mark.
  if (reply.ErrorCode == ClanErrorCodes::StateOutOfDateErrorCode) state.validated = false;
  co_return reply;
}

// Whoever soon sends the same words again after a lost answer means the same message.
Confirmation ClanCore::Post(std::string words, std::function<Confirmation(std::string deal)> send) {
  constexpr int64_t kSoon = 300;  // seconds
  // The clan is part of the comparison, so the same words sent after a change of clan count as
  // another message.
  words += " in " + ClanId();
  // Only the latest lost message is remembered, and sending something else in between forgets it.
  const auto lost = std::exchange(lostMessage, {});
  const bool isAgain = lost.words == words && TotalTime() < lost.time + kSoon;
  // With an answer lost at 1000, the same words at 1299 reuse its deal, while at 1300 they get a
  // fresh one.
  const std::string deal = isAgain ? lost.deal : GuidUtils::Generate();
  const auto sent = co_await AskChat(send(deal));
  // A repeat that is lost as well keeps its deal but gets a new time, so the 300 seconds start
  // over.
  if (MayHaveWorked(sent)) lostMessage = {words, deal, TotalTime()};
  co_return sent;
}

// ---- The clan's ----

Reply<ClanChatFeed> ClanCore::GetTimeline(int32_t page, FeedFilterSet filters) {
  if (!IsClanMember(state.Role())) co_return Failed<ClanChatFeed>();
  const auto feed = co_await AskChat(connection->GetTimeline(PlayerId(), ClanId(), filters, page));
  // The higher id wins, so that reading an older page does not move the mark back.
  state.lastFeedItemId = std::max(state.lastFeedItemId, feed.Result.HighestId());
  if (feed.Success() && page <= 1) state.SetUnreadMessageCount(0);
  // The chat tells of newcomers and new roles before the clan's own list does.
  const bool hasNewMembers = std::ranges::any_of(feed.Result.FeedItems, [this](auto& item) {
    return item->id > state.membersAsOf && item->TellsOfMembers();
  });
  // The mark moves only once the clan has been fetched, so after a failure the same items still
  // count as news. With membersAsOf at 40, a member item with id 45 causes a fetch and one with id
  // 38 does not.
  if (hasNewMembers && (co_await GetClan(state.Clan())).Success()) state.membersAsOf = state.lastFeedItemId;
  co_return feed;
}

Confirmation ClanCore::SendMessage(ChatMessage message) {
  if (!message.HasMessage() || !IsClanMember(state.Role())) co_return Failed<bool>();
  // The sender is filled in here, whatever the caller has put there.
  message.SenderId = PlayerId();
  message.SenderNickname = state.ProfileCache()->LocalPlayer()->ShownName();
  // The lambda borrows the message by reference, which holds because this coroutine keeps it alive
  // until Post has answered.
  const auto sent =
      co_await Post(message.Message, [&](auto deal) { return connection->SendMessage(message, deal); });
  if (!sent.Success()) co_return sent;
  if (auto* badges = state.modules.Find<IPlayerBadges>()) badges->UpdateTotalMessagesBadgeProgress();
  AnalyticsExtension::AddClansMessageCountToUserProfile(state.Analytics(),
                                                        ++state.saved.clanChatMessagesCount);
  co_return sent;
}

Confirmation ClanCore::SendSticker(std::string stickerId) {
  // The prefix sets a sticker apart from a chat message whose text is just that id.
  const auto sent = co_await Post("sticker " + stickerId, [&](auto deal) {
    return connection->SendSticker(PlayerId(), stickerId, deal);
  });
  if (sent.Success() && state.StickersStorage()) state.StickersStorage()->AddStickerUsage(stickerId);
  co_return sent;
}

Outcome ClanCore::PinMessage(int64_t timelineId) {
  if (!IsModerator(state.Role())) co_return Refusal();
  co_return OnlyYes(co_await connection->PinMessage(PlayerId(), ClanId(), timelineId));
}

Outcome ClanCore::UnpinMessage() {
  if (!IsModerator(state.Role())) co_return Refusal();
  co_return OnlyYes(co_await connection->UnpinMessage(PlayerId(), ClanId()));
}

// ---- Everybody's ----

Reply<GlobalChatFeed> ClanCore::GetGlobalTimeline(int32_t page) {
  // The chat is asked only after MeetServer has succeeded; otherwise its error is passed on as the
  // feed's own.
  const AsyncResult met = co_await state.Game()->MeetServer();
  if (!met.Success()) co_return Failed<GlobalChatFeed>(met);
  const auto feed = co_await AskChat(connection->GetGlobalTimeline(PlayerId(), page));
  state.saved.globalChatLastFeedItemId = std::max(state.GlobalChatLastFeedItemId(), feed.Result.HighestId());
  if (feed.Success() && page <= 1) state.SetGlobalChatUnreadMessageCount(0);
  co_return feed;
}

Reply<GlobalChatFeed> ClanCore::GetRegionTimeline(int32_t page, std::string country) {
  const AsyncResult met = co_await state.Game()->MeetServer();
  if (!met.Success()) co_return Failed<GlobalChatFeed>(met);
  // Unlike GetGlobalTimeline, this leaves the last item id and the unread count alone, so reading
  // a region does not mark the global chat as read.
  co_return co_await AskChat(connection->GetRegionTimeline(PlayerId(), std::move(country), page));
}

Confirmation ClanCore::SendGlobalChatMessage(std::string country, ChatMessage message) {
  if (!message.HasMessage() || country.empty()) co_return Failed<bool>();
  message.SenderId = PlayerId();
  // The country is part of the words, so the same text sent to another country gets a deal of its
  // own.
  const auto sent = co_await Post(country + " " + message.Message, [&](auto deal) {
    return connection->SendGlobalMessage(message, country, deal);
  });
  if (!sent.Success()) co_return sent;
  if (sent.Result && state.GlobalChat()) state.GlobalChat()->OnTextSent();
  if (auto* badges = state.modules.Find<IPlayerBadges>()) badges->UpdateTotalMessagesBadgeProgress();
  co_return sent;
}

Confirmation ClanCore::SendClan(std::string country, std::string message) {
  if (!IsClanMember(state.Role())) co_return Failed<bool>();
  const auto sent = co_await Post("advert " + message, [&](auto deal) {
    return connection->SendClan(PlayerId(), country, message, deal);
  });
  // The global chat can be absent, and the reply to the caller is the same without it.
  if (sent.Result && state.GlobalChat()) state.GlobalChat()->OnClanSent();
  co_return sent;
}

}  // namespace Tovaru::Clans
