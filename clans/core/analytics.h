/*
 * Offers one function for each thing that the clans report: events about clans, purchases, pings
 * and taps, and counters for the user's profile. The caller passes the adapter each time, since
 * nothing is kept between calls.
 */
#pragma once
#include "clans/core/model/feed.h"
#include "foundation/adapters/analytics_service.h"

// All that the clans report. Without an adapter nothing is.
namespace Tovaru::Clans::AnalyticsExtension {

using Adapter = GameCore::Adapters::IAnalyticsAdapter;

void OnClanCreated(Adapter* adapter, const Clan& clan);
void OnClanUpdated(Adapter* adapter, const Clan& clan);
void OnJoinToClan(Adapter* adapter, const Clan& clan);
void OnDisbandClan(Adapter* adapter, const Clan& clan);
void OnLeaveClan(Adapter* adapter, const Clan& clan);
// The amount is text and is reported as text, not as a number.
void OnBoughtMessagesForChat(Adapter* adapter, const std::string& currentCurrencyAmount);
void OnBuySticker(Adapter* adapter, double score, const std::string& currentCurrencyAmount);
void OnBuyStickerError(Adapter* adapter, int64_t error);
void OnClanPerkUpgraded(Adapter* adapter, const std::string& clanId, int64_t perkId);
void ReportPlayerPing(Adapter* adapter, const PingToSend& ping);
void ReportChatNickTapped(Adapter* adapter, int32_t itemType);  // named as a type of the clan's chat

// This and the four below hand the count to the profile under a name of their own and post no
// event.
void AddClansMessageCountToUserProfile(Adapter* adapter, int32_t count);
void AddClanResourceRequestsCountToUserProfile(Adapter* adapter, int32_t count);
void AddGlobalMessagesCountToUserProfile(Adapter* adapter, int32_t count);
void AddGlobalClanMessagesCountToUserProfile(Adapter* adapter, int32_t count);
void AddStickerMessageCountToUserProfile(Adapter* adapter, int32_t count);

}  // namespace Tovaru::Clans::AnalyticsExtension
