#pragma once
#include "clans/core/localization_keys.h"
#include "clans/widgets/clan_screens.h"

namespace Tovaru::Clans {

class ClanChatMessage;
class FeedController;

// All that a tap in a chat can lead to. Rows and bars open no screen and ask no server themselves. Menus
// unfold from where the pointer is.
class ChatCommandHandler final : public engine::Referable {
 public:
  ChatCommandHandler(FeedController& feed, ClanPanel& panel) : feed(feed), panel(panel) {}

  ClanCore& Core() const { return panel.Core(); }
  std::string CurrentPlayerId() const;
  std::string AmountToPrettyString(double amount) const;

  // ---- Screens ----
  void OpenPlayerProfile(const std::string& playerId, const ClanPtr& clan);
  void OpenPlayerProfile(const std::string& playerId, const std::string& clanId);  // "" for none
  void OpenPlayerClan(const std::string& clanId);
  void OpenClanInfo(const ClanPtr& clan);
  void OpenClanUpgrades();
  void OpenRequests() { panel.Fragments()->ShowFragment(ClanFragmentKind::ResourceRequest); }
  void OpenStorage() { panel.Fragments()->ShowFragment(ClanFragmentKind::ResourceTake); }
  void ShowPhoto();

  // ---- Deeds ----
  void ReloadFeed();
  void AnswerToPlayer(int64_t messageId, const std::string& playerId, const std::string& playerMessage);
  // It tells the player how it went; `done` gets nothing after a failure.
  void SendResource(const ClanChatFeedInfo& request, Block<std::optional<ResourceTransition>> done);
  void PlayerAccept(ClanChatMessage& joinRequest);
  void PlayerDeny(ClanChatMessage& joinRequest);

  // ---- Menus ----
  Menu::Builder BuildChatContextMenu(const ClanChatFeedItem& item, const std::string& playerId);
  void TryShowContextMenu(const ClanChatFeedItem& item, const std::string& playerId);
  void TryShowGlobalContextMenu(const std::string& playerId, const std::string& clanId);
  // False for one who is no moderator. Without `onExpand` it does not offer that.
  bool TryShowPinnedMessageContextMenu(engine::Vec2 point, Block<> onExpand);

 private:
  struct Command {
    const char* name;  // for the log
    bool showsLoader = false;
    const char* failureKey = LocalizationKeys::ErrorCommonDescription;
    Block<> onFail;
  };
  static engine::Task<> OpenWithClan(engine::Ref<ChatCommandHandler> self, std::string clanId,
                                     Block<ClanPtr> open);
  static engine::Task<> Run(engine::Ref<ChatCommandHandler> self, Command command, Outcome asking);
  void Kick(const std::string& playerId, Command command);
  void AddPlayerItems(Menu::Builder& menu, const ClanChatFeedItem& item, const std::string& playerId);
  void AddUnpinItem(Menu::Builder& menu);
  const IState& State() const { return panel.State(); }

  FeedController& feed;  // owns this
  ClanPanel& panel;
  int32_t screensAsked = 0;  // a clan that comes after the player has gone on opens none
};

}  // namespace Tovaru::Clans
