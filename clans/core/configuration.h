#pragma once
#include "clans/core/model/feed.h"
#include "framework/ui/bundles/bundles.h"
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::GameServer {
struct ProfileConfiguration;
}

namespace Tovaru::Clans {

// ---- What comes with the game: "configuration" in content/config/features/clans.json ----

// Templates. A screen without one is never shown.
struct ClanPanels {
  std::string landing, globalChat;  // the one for registering is the game server's

  static void Fields(auto& self, auto& field) {
    field("landing", self.landing);
    field("globalChat", self.globalChat);
  }
};

struct ClanFragments {
  std::string clanEdit, profile, clanInfo, clanTop, clanJoinRequests, invites, support, games;
  std::string resourceRequest, resourceTake, globalChatIntroduce, playerBadges;
  std::string versusEventFragment, versusEventMapFragment;

  static void Fields(auto& self, auto& field) {
    field("clanEdit", self.clanEdit);
    field("profile", self.profile);
    field("clanInfo", self.clanInfo);
    field("clanTop", self.clanTop);
    field("clanJoinRequests", self.clanJoinRequests);
    field("invites", self.invites);
    field("support", self.support);
    field("resourceRequest", self.resourceRequest);
    field("resourceTake", self.resourceTake);
    field("globalChatIntroduce", self.globalChatIntroduce);
    field("playerBadges", self.playerBadges);
    field("games", self.games);
    field("versusEventFragment", self.versusEventFragment);
    field("versusEventMapFragment", self.versusEventMapFragment);
  }
};

// Those that each game makes for itself.
struct ClanExternalFragments : GameCore::Features::Screens::ExternalFragments {
  std::string battleEvent;

  static void Fields(auto& self, auto& field) {
    ExternalFragments::Fields(self, field);
    field("battleEvent", self.battleEvent);
  }
};

// The template of a row for each type of item.
struct ClanChatMessagePrefabsContainer {
  std::string textMessage, stickerMessage, photoMessage, resourceRequestMessage;
  std::string joinRequestMessage, joinConfirmedMessage, userLeftMessage, userKickedMessage;
  std::string userAcceptedMessage, userPromotedMessage, userDemotedMessage;
  std::string administrationMessage, newLeaderMessage, ratingRiseMessage, pvpBattleMessage;
  std::string spendPerk, spentPerk, playerBadge, clanBadge;

  static void Fields(auto& self, auto& field) {
    field("textMessage", self.textMessage);
    field("joinRequestMessage", self.joinRequestMessage);
    field("joinConfirmedMessage", self.joinConfirmedMessage);
    field("userLeftMessage", self.userLeftMessage);
    field("userKickedMessage", self.userKickedMessage);
    field("userAcceptedMessage", self.userAcceptedMessage);
    field("userPromotedMessage", self.userPromotedMessage);
    field("userDemotedMessage", self.userDemotedMessage);
    field("administrationMessage", self.administrationMessage);
    field("newLeaderMessage", self.newLeaderMessage);
    field("ratingRiseMessage", self.ratingRiseMessage);
    field("photoMessage", self.photoMessage);
    field("resourceRequestMessage", self.resourceRequestMessage);
    field("pvpBattleMessage", self.pvpBattleMessage);
    field("spendPerk", self.spendPerk);
    field("spentPerk", self.spentPerk);
    field("stickerMessage", self.stickerMessage);
    field("playerBadge", self.playerBadge);
    field("clanBadge", self.clanBadge);
  }
};

struct GlobalChatMessagePrefabsContainer {
  std::string globalMessage, clanMessage;

  static void Fields(auto& self, auto& field) {
    field("globalMessage", self.globalMessage);
    field("clanMessage", self.clanMessage);
  }
};

// How the names of those in charge stand out.
struct ChatRoleParams {
  engine::Color adminNickColor{238 / 255.f, 196 / 255.f, 35 / 255.f, 1};
  engine::Color moderatorNickColor{230 / 255.f, 136 / 255.f, 75 / 255.f, 1};
  std::string roleAdminSpriteName = "Screens-ClanInfo-clan-info-rank-admin";
  std::string roleModeratorSpriteName = "Screens-ClanInfo-clan-info-rank-moderator";

  static void Fields(auto& self, auto& field) {
    field("adminNickColor", self.adminNickColor);
    field("moderatorNickColor", self.moderatorNickColor);
    field("roleAdminSpriteName", self.roleAdminSpriteName);
    field("roleModeratorSpriteName", self.roleModeratorSpriteName);
  }
};

struct FilterOptionsData {
  std::string optionString;                          // the key of a text
  std::vector<std::string> additionalOptionStrings;  // keys of those that fill its places

  static void Fields(auto& self, auto& field) {
    field("optionString", self.optionString, {.required = true});
    field("additionalOptionStrings", self.additionalOptionStrings);
  }
};

// Basic: hide, show. Extended: hide, only the player's own, all.
enum class FilterKind : int32_t { Basic, Extended };
inline engine::NameTable<FilterKind> EnumNames(FilterKind) {
  return {{"basic", FilterKind::Basic}, {"extended", FilterKind::Extended}};
}

// A type of item that the player can hide in his clan's chat.
struct FilterData {
  ClanChatFeedItemType feedItemType{};
  FilterKind filterChecker = FilterKind::Basic;
  int32_t defaultFilterStatus = 0;
  std::vector<FilterOptionsData> options;  // one for each state
  bool isLocal = false;                    // applied to loaded pages; else the server is told
  std::string savingKey;                   // in the preferences

  static void Fields(auto& self, auto& field) {
    field("feedItemType", self.feedItemType, {.required = true});
    field("filterChecker", self.filterChecker);
    field("defaultFilterStatus", self.defaultFilterStatus, {.min = 0, .max = 2});
    field("options", self.options, {.required = true});
    field("isLocal", self.isLocal);
    field("savingKey", self.savingKey, {.required = true});
  }
};

struct FeedFiltersConfiguration {
  std::vector<FilterData> filtersData;

  static void Fields(auto& self, auto& field) { field("filtersData", self.filtersData); }
};

struct PushConfig {
  struct Option {
    PushType index = PushType::Disabled;
    std::string optionKey;

    static void Fields(auto& self, auto& field) {
      field("index", self.index, {.required = true});
      field("optionKey", self.optionKey, {.required = true});
    }
  };
  std::vector<Option> options;

  static void Fields(auto& self, auto& field) { field("options", self.options); }
};

// The global chat's panel in landscape.
struct GlobalChatConfiguration {
  AddressableSprites::AddressableSprite landscapeBackground;
  float aspectRatio = 1;

  static void Fields(auto& self, auto& field) {
    field("landscapeBackground", self.landscapeBackground);
    field("aspectRatio", self.aspectRatio, {.min = 0});
  }
};

// Each of its levels costs the same and brings the same.
struct PerkDefinition {
  int64_t id = 0;
  std::string descriptionKey, iconTemplate, blockedIconText;
  int64_t levelPrice = 1;
  double levelBonus = 0;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true, .min = 0});
    field("descriptionKey", self.descriptionKey, {.required = true});
    field("iconTemplate", self.iconTemplate);
    field("blockedIconText", self.blockedIconText);
    field("levelPrice", self.levelPrice, {.min = 0});
    field("levelBonus", self.levelBonus);
  }
};

struct PerksConfig {
  std::vector<PerkDefinition> perks;
  GameCore::PredefinedIconsContainer perkIcons;
  GameCore::SpritePack spherePack, pointPack;
  AddressableSprites::AddressableSprite pointLargeIcon;

  static void Fields(auto& self, auto& field) {
    field("perks", self.perks);
    field("perkIcons", self.perkIcons);
    field("spherePack", self.spherePack);
    field("pointPack", self.pointPack);
    field("pointLargeIcon", self.pointLargeIcon);
  }
};

struct ClanModulesConfig {
  bool clanBadgesModuleEnable = false;
  bool userBadgesModuleEnable = false;
  bool stickersModuleEnable = false;
  bool warehouseModuleEnable = false;
  bool globalChatModuleEnable = true;
  bool perksModuleEnable = false;
  bool eventsModuleEnable = false;

  static void Fields(auto& self, auto& field) {
    field("clanBadgesModuleEnable", self.clanBadgesModuleEnable);
    field("userBadgesModuleEnable", self.userBadgesModuleEnable);
    field("stickersModuleEnable", self.stickersModuleEnable);
    field("warehouseModuleEnable", self.warehouseModuleEnable);
    field("globalChatModuleEnable", self.globalChatModuleEnable);
    field("perksModuleEnable", self.perksModuleEnable);
    field("eventsModuleEnable", self.eventsModuleEnable);
  }
};

struct ClansConfiguration {
  std::string serverApiVersion = "1.0.0";
  ClanModulesConfig modulesConfig;
  GameCore::PredefinedIconsContainer clanIcons;
  PerksConfig perksConfig;

  ClanPanels panels;
  ClanFragments fragments;
  ClanExternalFragments externalFragments;
  std::string landingGameSection;                // the template of the game's own part of the landing panel
  bool clanInfoFragmentSkipContextMenu = false;  // a tap on a player opens his profile at once
  // What a founder can ask of those who join.
  double minScoreInviteRequirement = 0, maxScoreInviteRequirement = 0, stepScoreInviteRequirement = 0;
  // Which cards lead to the platform's services.
  bool playerCenterEnabled = false, gamesServiceEnabled = false, storePageEnabled = false;

  ClanChatMessagePrefabsContainer clanChatMessages;
  GlobalChatMessagePrefabsContainer globalChatMessages;
  ChatRoleParams chatRoleConfiguration;
  FeedFiltersConfiguration feedFilterConfiguration;
  PushConfig pushConfiguration;
  GlobalChatConfiguration globalChatConfiguration;

  // Content files, for Content::ReadRecord: their records are known only to those who use them.
  std::string playerBadgesConfig, clanBadgesConfig, clanEvents, emojiSpritesConfig,
      feedCustomActionController;

  static void Fields(auto& self, auto& field) {
    field("serverApiVersion", self.serverApiVersion);
    field("modulesConfig", self.modulesConfig);
    field("clanIcons", self.clanIcons);
    field("perksConfig", self.perksConfig);
    field("panels", self.panels);
    field("fragments", self.fragments);
    field("externalFragments", self.externalFragments);
    field("landingGameSection", self.landingGameSection);
    field("clanInfoFragmentSkipContextMenu", self.clanInfoFragmentSkipContextMenu);
    field("minScoreInviteRequirement", self.minScoreInviteRequirement, {.min = 0});
    field("maxScoreInviteRequirement", self.maxScoreInviteRequirement, {.min = 0});
    field("stepScoreInviteRequirement", self.stepScoreInviteRequirement, {.min = 0});
    field("playerCenterEnabled", self.playerCenterEnabled);
    field("gamesServiceEnabled", self.gamesServiceEnabled);
    field("storePageEnabled", self.storePageEnabled);
    field("clanChatMessages", self.clanChatMessages);
    field("globalChatMessages", self.globalChatMessages);
    field("chatRoleConfiguration", self.chatRoleConfiguration);
    field("feedFilterConfiguration", self.feedFilterConfiguration);
    field("pushConfiguration", self.pushConfiguration);
    field("globalChatConfiguration", self.globalChatConfiguration);
    field("playerBadgesConfig", self.playerBadgesConfig);
    field("clanBadgesConfig", self.clanBadgesConfig);
    field("clanEvents", self.clanEvents);
    field("emojiSpritesConfig", self.emojiSpritesConfig);
    field("feedCustomActionController", self.feedCustomActionController);
  }
};

// ---- What the makers change from afar: content/config/remote/clans_defaults.json ----
// Times are seconds, prices hard currency.

struct WarehouseConfig {
  int64_t blockRequestInterval = 0;  // between two requests of the player
  // One gift is what was asked for, times the multiplier, by the count.
  double resourceRequestCommonMultiplier = 0;
  int32_t resourceDonationMaxCount = 0;           // gifts of one player to one request
  double resourceRequestRewardCPSMultiplier = 0;  // a giver gets the coins of so many seconds
  int64_t donateInfoLifeTime = 0;                 // for which his gifts to a request are remembered
  int64_t incomeDonationOldTime = 0;              // for which a gift to him is shown as new
  int64_t incomeDonationForgetTime = 0;           // in which he has to take it
  int64_t invalidateInterval = 0;                 // between two unasked looks at the server

  static void Fields(auto& self, auto& field) {
    field("block_request_interval", self.blockRequestInterval);
    field("resource_request_common_multiplier", self.resourceRequestCommonMultiplier, {.required = true});
    field("resource_request_reward_cps_multiplier", self.resourceRequestRewardCPSMultiplier,
          {.required = true});
    field("resource_donation_max_count", self.resourceDonationMaxCount);
    field("max_donate_info_life_time", self.donateInfoLifeTime);
    field("income_donation_old_time", self.incomeDonationOldTime);
    field("income_donation_forget_time", self.incomeDonationForgetTime);
    field("invalidate_interval", self.invalidateInterval);
  }
};

struct GlobalChatConfig {
  int32_t sendMessageInterval = 0;
  int32_t introduceFreeMessages = 0;
  int32_t buyMessagesCount = 0, buyMessagesPrice = 0;

  static void Fields(auto& self, auto& field) {
    field("send_message_interval", self.sendMessageInterval);
    field("introduce_free_messages", self.introduceFreeMessages);
    field("buy_messages_count", self.buyMessagesCount, {.required = true, .min = 0});
    field("buy_messages_price", self.buyMessagesPrice, {.required = true, .min = 0});
  }
};

struct PerksStorageConfig {
  int64_t validateInterval = 0;
  double perksResetCost = 0;
  int64_t defaultMaxSpheres = 0;  // until the server has said it

  static void Fields(auto& self, auto& field) {
    field("validate_interval", self.validateInterval);
    field("perks_reset_cost", self.perksResetCost, {.required = true, .min = 0});
    field("default_max_spheres", self.defaultMaxSpheres);
  }
};

struct PingParams {
  bool Enabled = false;
  int64_t PingCooldown = 0;  // for each player on his own

  static void Fields(auto& self, auto& field) {
    field("enabled", self.Enabled);
    field("cooldown", self.PingCooldown);
  }
};

struct BadgeParams {
  bool StoreEnabled = false;
  bool StartWithBlockedPeriodicCheck = false;
  float UpdateInterval = 0;  // seconds of game time; at least 1 is waited
  engine::Json BadgesData;   // by id, for CoreBadge::FromJson

  static void Fields(auto& self, auto& field) {
    field("store_enabled", self.StoreEnabled);
    field("start_with_blocked_check", self.StartWithBlockedPeriodicCheck);
    field("update_interval", self.UpdateInterval);
    field("badges", self.BadgesData);
  }
};

struct ClanParams {
  std::string server;
  bool purchaseConfirmationEnabled = false;
  double updatePlayerCost = 0, createClanCost = 0, updateClanCost = 0;
  float updateRequestDelay = 0, updateRequestImportantDelay = 0;  // between two uploads of the score
  bool enablePushToggle = false;
  WarehouseConfig warehouse;
  GlobalChatConfig globalChat;
  PerksStorageConfig perksStorage;
  std::vector<Bundler::BundleInfo> stickersBundleInfo;
  engine::Json events;  // its module reads it
  BadgeParams playerBadges;
  PingParams ping;

  static void Fields(auto& self, auto& field) {
    field("server", self.server);
    field("purchase_confirmation_enabled", self.purchaseConfirmationEnabled);
    field("update_player_cost", self.updatePlayerCost, {.required = true, .min = 0});
    field("create_clan_cost", self.createClanCost, {.required = true, .min = 0});
    field("update_clan_cost", self.updateClanCost, {.required = true, .min = 0});
    field("update_request_delay", self.updateRequestDelay);
    field("update_request_important_delay", self.updateRequestImportantDelay);
    field("enable_push_toggle", self.enablePushToggle);
    field("warehouse", self.warehouse);
    field("global_chat", self.globalChat, {.required = true});
    field("perks", self.perksStorage, {.required = true});
    field("sticker_pack_bundles_info", self.stickersBundleInfo);
    field("events", self.events);
    field("player_badges", self.playerBadges);
    field("ping", self.ping);
  }
};

// ---- All of it ----

struct ClanFullSettings {
  ClansConfiguration configuration;
  ClanParams parameters;
  const GameServer::ProfileConfiguration* profileConfiguration = nullptr;  // players' icons, the countries
  GameCore::SpritePack softCurPack, hardCurPack, scoreIconPack;
};

}  // namespace Tovaru::Clans
