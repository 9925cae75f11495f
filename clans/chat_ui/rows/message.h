#pragma once
#include "clans/core/clan_core.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::Clans {

class ChatCommandHandler;
using FeedItemPtr = std::shared_ptr<FeedItem>;

AddressableSprites::AddressableSprite CoreSprite(const std::string& name);  // nothing for ""

// Where a row shows one player.
struct PlayerSlot {
  engine::Ref<engine::ui::Label> name;
  engine::Ref<GameServer::PredefinedIconView> icon;
  engine::Ref<GameCore::AddressableSpriteView> badge;

  void ShowUnknown(const std::string& playerId) const;  // a made-up name, and no pictures
  void Show(const GameServer::IPlayerProfile& profile, const ClanCore& core) const;

  static void Fields(auto& self, auto& field) {
    field("name", self.name, {.optional = true, .byName = false});
    field("icon", self.icon, {.optional = true, .byName = false});
    field("badge", self.badge, {.optional = true, .byName = false});
  }
};

// Gives the names of those in charge of the player's clan their colour and their mark.
class FeedMessageRoleViewer {
 public:
  void ApplyDefaultViews();
  void UpdateViews(const std::string& playerId, const ClanCore& core);

  static void Fields(auto& self, auto& field) {
    field("nicknameText", self.nicknameText, {.optional = true, .byName = false});
    field("roleIcon", self.roleIcon, {.optional = true, .byName = false});
    field("keepsDefaultLook", self.keepsDefaultLook);
  }

 private:
  void Apply(engine::Color color, const std::string& iconName) const;

  engine::Ref<engine::ui::Label> nicknameText;  // without one the row has no such look
  engine::Ref<GameCore::AddressableSpriteView> roleIcon;
  bool keepsDefaultLook = false;
  std::optional<engine::Color> defaultNickColor;
};

// One row of a chat. It is bound to one item after the other, and may be bound before it is first switched
// on.
class Message : public engine::Component {
 public:
  virtual int32_t MessageType() const = 0;  // of the items that it shows

  void Inject(ChatCommandHandler& handler);
  void SetData(FeedItemPtr next, bool groupHead, bool playerMessage);
  virtual void Clear();  // whatever it still waits for is dropped

  const FeedItemPtr& Item() const { return item; }
  bool IsGroupHead() const { return isGroupHead; }
  bool IsPlayerMessage() const { return isPlayerMessage; }
  bool InputBlocked() const { return inputBlocked || !item; }
  bool Interactable() const { return interactable; }
  void SetInteractable(bool on);
  ChatCommandHandler& Commands() const;

  // The action for a late answer. It does nothing once the row has gone, or shows another item.
  template <class Action>
  auto WhileBound(Action action) {
    return [self = engine::Ref<Message>(this), serial = binding, action](auto&&... values) {
      if (self && self->binding == serial) action(values...);
    };
  }

  static void Fields(auto& self, auto& field) {
    field("roleView", self.roleView);
    field("playerMessageMark", self.playerMessageMark, {.optional = true, .byName = false});
    field("othersMarks", self.othersMarks);
    field("ownStandsRight", self.ownStandsRight);
    field("header", self.header);
    field("dateText", self.dateText, {.optional = true, .byName = false});
    field("landscapeLeftPadding", self.landscapeLeftPadding);
    field("landscapeRightPadding", self.landscapeRightPadding);
  }

 protected:
  virtual void OnFirstInject() {}
  virtual void UpdateViews();  // what depends on its place in a group
  virtual void UpdateInteractableViews() {}

  const ClanCore& Core() const;
  const IState& State() const { return Core().State(); }
  engine::ui::LayoutGroup* Layout() const { return GetObject().Find<engine::ui::LayoutGroup>(); }
  void OnTap(const engine::ui::Button& button, Block<> action);  // but not while it is swiped
  // When the profile cannot be loaded, the answer is what is known of it.
  void GetProfile(const std::string& playerId, Block<const GameServer::IPlayerProfile&> show);
  // `then` follows when a profile with a name has come.
  void ShowPlayer(const PlayerSlot& slot, const std::string& playerId,
                  Block<const GameServer::IPlayerProfile&> then = {});
  void ShowAuthor(const PlayerSlot& slot);  // with his role
  void ShowRoleOf(const std::string& playerId) { roleView.UpdateViews(playerId, Core()); }

  bool inputBlocked = false;

 private:
  static constexpr int32_t kWithoutHeadPadding = 4;

  FeedMessageRoleViewer roleView;
  engine::Ref<engine::Object> playerMessageMark;
  std::vector<engine::Ref<engine::Object>> othersMarks;  // seen while that is not
  bool ownStandsRight = false;
  std::vector<engine::Ref<engine::Object>> header;  // seen at the head of a group
  engine::Ref<engine::ui::Label> dateText;
  int32_t landscapeLeftPadding = 0, landscapeRightPadding = 0;

  engine::Ref<ChatCommandHandler> commands;
  FeedItemPtr item;
  int64_t binding = 0;
  bool isGroupHead = false, isPlayerMessage = false, interactable = true;
  int32_t withHeadPadding = 0;
};

// A kind of row for one type of item.
template <class Base, auto kType>
class MessageOf final : public Base {
 public:
  int32_t MessageType() const override { return int32_t(kType); }
};

// The template for each type of item that takes a row.
using MessageTemplates = std::map<int32_t, std::string>;
MessageTemplates TemplatesOf(const ClanChatMessagePrefabsContainer& rows);
MessageTemplates TemplatesOf(const GlobalChatMessagePrefabsContainer& rows);

// The rows that one feed has no use for just now.
class MessageStorage {
 public:
  MessageStorage() = default;
  explicit MessageStorage(MessageTemplates templates) : templates(std::move(templates)) {}

  Message* PrepareMessageForFeedItem(const FeedItem& item, engine::Object& parent);  // none: it takes no row
  void ReturnMessage(Message& message);
  void ClearCache();

 private:
  MessageTemplates templates;
  std::map<int32_t, std::vector<engine::Ref<Message>>> free;
};

}  // namespace Tovaru::Clans
