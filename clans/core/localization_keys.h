/*
 * Gives names to text keys, so that a mistyped name fails to compile, where a mistyped string
 * would go unnoticed until it is looked up. The compiler does not check the values: each must
 * match, letter for letter, the key its text is stored under. The constants are plain pointers,
 * and every source file that includes the header has its own copies, so compare them by content
 * and not by address.
 */
#pragma once

// The keys of the texts that several screens of the clans share. Localize gives their words.
namespace Tovaru::Clans::LocalizationKeys {

constexpr const char* Online = "CLANS_ONLINE";
constexpr const char* Offline = "CLANS_OFFLINE";
constexpr const char* NotificationErrorNetworkConnection = "CLANS_NOTIF_ERROR_NETWORK_CONNECTION";
constexpr const char* NotificationErrorPromotePlayer = "CLANS_NOTIF_ERROR_PROMOTE_PLAYER";
constexpr const char* NotificationErrorDemotePlayer = "CLANS_NOTIF_ERROR_DEMOTE_PLAYER";
constexpr const char* NotificationErrorKickUser = "CLANS_NOTIF_ERROR_KICK_USER";
constexpr const char* NotificationErrorKickUserLimitReached = "CLANS_NOTIF_ERROR_KICK_USER_LIMIT_REACHED";
// The constant does not say so, but this key and the next name Android, so mind the platform
// before using them for a new text.
constexpr const char* osVersion = "CLANS_SUPPORT_ANDROID_VERSION";
constexpr const char* cloudName = "CLANS_SUPPORT_ANDROID_CLOUD_SAVE";
constexpr const char* Save = "CLANS_SAVE";
// Has no CLANS_ prefix, and neither do the chat and league keys below, so a search for that prefix
// misses them.
constexpr const char* Cancel = "CANCEL";
constexpr const char* Clans = "CLANS_CLANS";
constexpr const char* Tops = "CLANS_TOPS";
constexpr const char* DefaultNickname = "CLANS_DEFAULT_NICK";
constexpr const char* InClan = "CLANS_IN_CLAN";
constexpr const char* NotInClan = "CLANS_NOT_IN_CLAN";
constexpr const char* NumberedPlace = "CLANS_NUMBERED_PLACE";
constexpr const char* ErrorCommonTitle = "CLANS_ERROR_COMMON_TITLE";
constexpr const char* ErrorCommonDescription = "CLANS_ERROR_COMMON_DESCRIPTION";
constexpr const char* ErrorShortNickname = "CLANS_ERROR_SHORT_NICKNAME";
constexpr const char* ErrorShortClanName = "CLANS_ERROR_SHORT_CLANNAME";
constexpr const char* ErrorLongClanName = "CLANS_ERROR_LONG_CLANNAME";
constexpr const char* CreateClanTitle = "CLANS_CREATE_CLAN_TITLE";
constexpr const char* EditClanTitle = "CLANS_EDIT_CLAN_TITLE";
constexpr const char* CreateClanSubmit = "CLANS_CREATE";
// An alert takes three keys, ending in _T, _D and _ACT for title, description and action. The kick
// and destroy alerts follow the same pattern.
constexpr const char* AlertExitClanTitle = "CLANS_ALERT_EXIT_CLAN_T";
constexpr const char* AlertExitClanDescription = "CLANS_ALERT_EXIT_CLAN_D";
constexpr const char* AlertExitClanAction = "CLANS_ALERT_EXIT_CLAN_ACT";
constexpr const char* AlertKickUserTitle = "CLANS_ALERT_KICK_USER_T";
constexpr const char* AlertKickUserDescription = "CLANS_ALERT_KICK_USER_D";
constexpr const char* AlertKickUserAction = "CLANS_ALERT_KICK_USER_ACT";
constexpr const char* AlertDestroyClanTitle = "CLANS_ALERT_DES_CLAN_T";
constexpr const char* AlertDestroyClanDescription = "CLANS_ALERT_DES_CLAN_D";
constexpr const char* AlertDestroyClanAction = "CLANS_ALERT_DES_CLAN_ACT";
constexpr const char* playerLocalFromTotalPlace = "CLANS_LOCAL_FROM_TOTAL_PLACE";
// Choose title and subtitle by the same check of the clan, or CLANS_JOIN could end up beside
// CLANS_APPLY_REQUEST.
constexpr const char* joinButtonPublicClanTitle = "CLANS_JOIN";
constexpr const char* joinButtonPrivateClanTitle = "CLANS_APPLY";
constexpr const char* joinButtonPublicClanSubtitle = "CLANS_TO_CLAN";
constexpr const char* joinButtonPrivateClanSubtitle = "CLANS_APPLY_REQUEST";
constexpr const char* notificationErrorSendMessage = "CLANS_NOTIF_ERROR_SEND_MESSAGE";
constexpr const char* chatEmpty = "CLAN_CHAT_EMPTY_TITLE";
constexpr const char* chatAllFiltered = "CLAN_CHAT_FILTERED_TITLE";
constexpr const char* notificationErrorLoadFeed = "CLANS_NOTIF_ERROR_LOAD_FEED";
constexpr const char* notificationErrorCreateClan = "CLANS_NOTIF_ERROR_CREATE_CLAN";
constexpr const char* notificationErrorUpdateClan = "CLANS_NOTIF_ERROR_UPDATE_CLAN";
constexpr const char* notificationErrorDisbandClan = "CLANS_NOTIF_ERROR_DISBAND_CLAN";
constexpr const char* notificationErrorJoinClan = "CLANS_NOTIF_ERROR_JOIN_CLAN";
constexpr const char* notificationErrorClanExitFailed = "CLANS_NOTIF_ERROR_CLAN_EXIT_FAILED";
constexpr const char* notificationErrorAcceptPlayer = "CLANS_NOTIF_ERROR_ACCEPT_PLAYER";
constexpr const char* notificationErrorTakeInviteReward = "CLANS_NOTIF_ERROR_TAKE_INVITE_REWARD";
// This key and the next two have ERROR in their values but not in their names;
// notificationDonationReward has it in neither.
constexpr const char* notificationDonationExpired = "CLANS_NOTIF_ERROR_DONATION_EXPIRED";
constexpr const char* notificationResourceGiveLimited = "CLANS_NOTIF_ERROR_GIVE_LIMITED";
constexpr const char* notificationDonationResourceNotEnough = "CLANS_NOTIF_ERROR_RES_NOT_ENOUGH";
constexpr const char* notificationDonationReward = "CLANS_NOTIF_DONATION_REWARD";
constexpr const char* resourceRequestSendButton = "CLANS_RESOURCE_REQUEST_SEND_BUTTON";
constexpr const char* resourceTakeTitle = "CLANS_RESOURCES_TAKE_TITLE";
constexpr const char* resourceCraftTitle = "CLANS_RESOURCES_CRAFT_TITLE";
constexpr const char* shareClanTagMessage = "CLANS_SHARE_CLAN_TAG_MESSAGE";
constexpr const char* shareConnectionLinkMessage = "CLANS_SHARE_CONNECTION_LINK";
constexpr const char* clanSearchHelp = "CLANS_CLAN_SEARCH_HELP";
constexpr const char* clanTookPlace = "CLANS_EVENT_CLAN_TOOK_PLACE";
constexpr const char* leagueTitle = "LEAGUE_TITLE";
// Ends in an underscore, as a prefix does, unlike the other keys here. To append to it, make a
// std::string first: leagueType + 2 moves the pointer and gives "AGUE_TYPE_", while
// std::string(leagueType) + "2" gives "LEAGUE_TYPE_2".
constexpr const char* leagueType = "LEAGUE_TYPE_";
constexpr const char* leagueNumberText = "LEAGUE_TEXT";
constexpr const char* leagueNumberTextTitle = "LEAGUE_TEXT_TITLE";
constexpr const char* PerksShortLevel = "CLANS_PERKS_LEVEL_SHORT";
constexpr const char* BadgeCountPlural = "CLANS_PROFILE_BADGES_PLURAL";
constexpr const char* NoBadges = "CLANS_PROFILE_BADGES_NONE";
constexpr const char* AllBadges = "CLANS_PLAYER_BADGES_TITLE";
// The value begins with the whole key of AllBadges, so a plain text replacement of that one
// changes this one too.
constexpr const char* MyBadges = "CLANS_PLAYER_BADGES_TITLE_HAS_ANY";

}  // namespace Tovaru::Clans::LocalizationKeys
