/*
 * Turns what happens in the clans into named events and profile counters for an analytics adapter.
 * Each public function chooses a name and packs its arguments, then goes through Post or
 * SetNumber, where a missing adapter is dealt with once. The code holds no state, so the functions
 * can be called in any order.
 */
#include "clans/core/analytics.h"

using engine::Json;

namespace Tovaru::Clans::AnalyticsExtension {

namespace {

// A null adapter drops the event, so callers need no check of their own. The data is moved on.
void Post(Adapter* adapter, const char* name, Json data,
          std::optional<GameCore::Adapters::AdditionalProps> props = {}) {
  if (adapter) adapter->PostEvent(name, std::move(data), props);
}

// Clan events share this shape: the clan's Title goes out as "clan_name".
void Post(Adapter* adapter, const char* name, const Clan& clan) {
  Post(adapter, name, Json::Object({{"clan_id", clan.Id}, {"clan_name", clan.Title}}));
}

// Goes to the user's profile and posts no event.
void SetNumber(Adapter* adapter, const char* name, int32_t count) {
  if (adapter) adapter->AddNumberToUserProfile(name, count);
}

}  // namespace

// These five differ only in the event's name. The adapter sees that string and not the function's
// name, so renaming a function leaves the reports as they are.
void OnClanCreated(Adapter* adapter, const Clan& clan) { Post(adapter, "tqgc_clans_clan_created", clan); }
void OnClanUpdated(Adapter* adapter, const Clan& clan) { Post(adapter, "tqgc_clans_clan_updated", clan); }
void OnJoinToClan(Adapter* adapter, const Clan& clan) { Post(adapter, "tqgc_clans_join_clan", clan); }
void OnDisbandClan(Adapter* adapter, const Clan& clan) { Post(adapter, "tqgc_clans_disband_clan", clan); }
void OnLeaveClan(Adapter* adapter, const Clan& clan) { Post(adapter, "tqgc_clans_leave_clan", clan); }

void OnBoughtMessagesForChat(Adapter* adapter, const std::string& currentCurrencyAmount) {
  Post(adapter, "buy_messages_for_chat", Json::Object({{"current_crystals", currentCurrencyAmount}}));
}

void OnBuySticker(Adapter* adapter, double score, const std::string& currentCurrencyAmount) {
  // The score is reported under "wave". This event alone also asks for the day and the current
  // session.
  Post(adapter, "buy_stickers", Json::Object({{"current_crystals", currentCurrencyAmount}, {"wave", score}}),
       GameCore::Adapters::AdditionalProps{.day = true, .currentSession = true});
}

void OnBuyStickerError(Adapter* adapter, int64_t error) {
  Post(adapter, "error_buy_stickers", Json::Object({{"error", error}}));
}

void OnClanPerkUpgraded(Adapter* adapter, const std::string& clanId, int64_t perkId) {
  Post(adapter, "clan_put_in_upgrade_point", Json::Object({{"clan_id", clanId}, {"id_perk", perkId}}));
}

void ReportPlayerPing(Adapter* adapter, const PingToSend& ping) {
  Post(adapter, "player_ping",
       Json::Object({{"ping_sender_nick", ping.SenderNick},
                     {"pinged_player_id", ping.PlayerId},
                     {"pinged_player_nick", ping.PlayerNick},
                     {"clan_id", ping.ClanId},
                     {"clan_name", ping.ClanTitle}}));
}

void ReportChatNickTapped(Adapter* adapter, int32_t itemType) {
  // The number is turned into the enum first, so that the report carries a name instead of a bare
  // value.
  Post(adapter, "tap_on_nick",
       Json::Object({{"message_type", engine::NameOf(ClanChatFeedItemType(itemType))}}));
}

void AddClansMessageCountToUserProfile(Adapter* adapter, int32_t count) {
  SetNumber(adapter, "clan_chat_messages", count);
}

void AddClanResourceRequestsCountToUserProfile(Adapter* adapter, int32_t count) {
  SetNumber(adapter, "resource_requests", count);
}

void AddGlobalMessagesCountToUserProfile(Adapter* adapter, int32_t count) {
  SetNumber(adapter, "global_chat_messages", count);
}

void AddGlobalClanMessagesCountToUserProfile(Adapter* adapter, int32_t count) {
  SetNumber(adapter, "global_chat_clans_sent", count);
}

void AddStickerMessageCountToUserProfile(Adapter* adapter, int32_t count) {
  SetNumber(adapter, "stickers_sent", count);
}

}  // namespace Tovaru::Clans::AnalyticsExtension
