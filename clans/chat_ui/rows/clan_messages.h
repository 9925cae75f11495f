#pragma once
#include "clans/chat_ui/emoji/emoji_text.h"
#include "clans/chat_ui/rows/message.h"
#include "clans/widgets/extras/perk_views.h"
#include "engine/ui/nested_drag.h"

// The rows of a clan's chat. Their templates are in content/templates/clans/chat/rows.

namespace Tovaru::Clans {

class ClanChatMessage : public Message {
 public:
  ClanChatFeedItem& ChatItem() const { return static_cast<ClanChatFeedItem&>(*Item()); }
  ClanChatFeedInfo& Info() const { return ChatItem().info; }
};

// ---- What a player has said ----

// Somebody else's is answered by a swipe to the left.
class TextMessage : public ClanChatMessage, public engine::ui::INestedDragHelper {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::Message); }
  void Clear() override;

  bool CanInteract() const override;
  void OnInitializePotentialDrag(const engine::ui::PointerEvent&) override {}
  void OnBeginDrag(const engine::ui::PointerEvent& event) override;
  void OnDrag(const engine::ui::PointerEvent& event) override;
  void OnEndDrag(const engine::ui::PointerEvent& event) override;

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("author", self.author, {.required = true});
    field("messageText", self.messageText, {.optional = true, .byName = false});
    field("answerContainer", self.answerContainer);
    field("answerText", self.answerText);
    field("answerIcon", self.answerIcon);
    field("answerTriggerPercent", self.answerTriggerPercent, {.min = 0, .max = 1});
    field("backAnimationTime", self.backAnimationTime, {.min = 0});
    field("fullDragDistance", self.fullDragDistance, {.min = 1});
  }

 protected:
  void UpdateViews() override;

 private:
  void ShowAnswer();
  void Swipe(float share);

  PlayerSlot author;
  engine::Ref<EmojiText> messageText;  // none: the template has words of its own
  engine::Ref<engine::Object> answerContainer;
  engine::Ref<EmojiText> answerText;
  engine::Ref<engine::ui::Image> answerIcon;
  float answerTriggerPercent = 0.8f, backAnimationTime = 0.2f, fullDragDistance = 27;

  float dragStart = 0, dragPercent = 0;
  engine::Tween returning;
};

// A member has won a badge; a tap shows it.
class PlayerGotBadgeMessage final : public TextMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::PlayerBadge); }

  static void Fields(auto& self, auto& field) {
    TextMessage::Fields(self, field);
    field("badgeImage", self.badgeImage);
    field("badgeAlertButton", self.badgeAlertButton);
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  engine::Ref<GameCore::AddressableSpriteView> badgeImage;
  engine::Ref<engine::ui::Button> badgeAlertButton;
};

// A member has spent points on a perk of the clan.
class SpentPerkMessage final : public TextMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::SpentPerk); }

  static void Fields(auto& self, auto& field) {
    TextMessage::Fields(self, field);
    field("perkView", self.perkView);
  }

 private:
  void UpdateViews() override;
  engine::Ref<PerkView> perkView;
};

// A sticker that a member has sent.
class StickerMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::StickerMessage); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("author", self.author, {.required = true});
    field("stickerImage", self.stickerImage);
  }

 private:
  void UpdateViews() override;
  PlayerSlot author;
  engine::Ref<GameCore::AddressableSpriteView> stickerImage;
};

// A photo that somebody sent; a tap shows it.
class PhotoMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::PhotoMessage); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("photoButton", self.photoButton);
  }

 private:
  void OnFirstInject() override;
  engine::Ref<engine::ui::Button> photoButton;
};

// ---- Who has come and gone ----

// Names the player, and with a place for one the moderator who has dealt with him.
class AdminPlayerMessage : public ClanChatMessage {
 public:
  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("player", self.player, {.required = true});
    field("moderator", self.moderator);
  }

 protected:
  void UpdateViews() override;

 private:
  PlayerSlot player, moderator;
};

// Somebody's request to join was accepted.
using JoinConfirmedMessage = MessageOf<AdminPlayerMessage, ClanChatFeedItemType::JoinConfirmed>;
// A member has left.
using UserLeftMessage = MessageOf<AdminPlayerMessage, ClanChatFeedItemType::UserLeft>;
// Somebody has joined.
using UserAcceptedMessage = MessageOf<AdminPlayerMessage, ClanChatFeedItemType::UserAccepted>;
// A member has risen to a higher role.
using UserPromotedMessage = MessageOf<AdminPlayerMessage, ClanChatFeedItemType::UserPromoted>;
// A member has fallen to a lower role.
using UserDemotedMessage = MessageOf<AdminPlayerMessage, ClanChatFeedItemType::UserDemoted>;
// A member was thrown out.
using UserKickedMessage = MessageOf<AdminPlayerMessage, ClanChatFeedItemType::UserKicked>;

// Somebody wants to join; who may decide finds two buttons there.
class JoinRequestMessage final : public AdminPlayerMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::JoinRequest); }

  static void Fields(auto& self, auto& field) {
    AdminPlayerMessage::Fields(self, field);
    field("acceptButton", self.acceptButton);
    field("denyButton", self.denyButton);
  }

 private:
  void OnFirstInject() override;
  void UpdateInteractableViews() override { acceptButton->SetInteractable(Interactable()); }
  engine::Ref<engine::ui::Button> acceptButton, denyButton;
};

// ---- News of the clan ----

// The clan has climbed in the ranking.
using RatingRiseMessage = MessageOf<ClanChatMessage, ClanChatFeedItemType::RatingRise>;

// What the makers of the game tell the clan.
class AdministrationMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::AdministrationMessage); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("message", self.message);
  }

 private:
  void UpdateViews() override;
  engine::Ref<engine::ui::Label> message;
};

// One place of the list of leaders. It has a button on its object.
struct LeaderLine final : engine::Component {
  PlayerSlot player;
  engine::Ref<engine::ui::Label> scoreText;
  engine::Ref<GameCore::SpritePackView> scoreImage;

  static void Fields(auto& self, auto& field) {
    field("player", self.player, {.required = true});
    field("scoreText", self.scoreText);
    field("scoreImage", self.scoreImage);
  }
};

// The clan has another leader: the old one and the new one.
class NewLeaderMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::NewLeader); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("lines", self.lines, {.required = true});
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  std::vector<engine::Ref<LeaderLine>> lines;
};

// The clan has won a badge; a tap shows it.
class ClanGotBadgeMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::ClanBadge); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("badgeImage", self.badgeImage);
    field("badgeDescriptionText", self.badgeDescriptionText);
    field("badgeAlertButton", self.badgeAlertButton);
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  engine::Ref<GameCore::AddressableSpriteView> badgeImage;
  engine::Ref<engine::ui::Label> badgeDescriptionText;
  engine::Ref<engine::ui::Button> badgeAlertButton;
};

// The clan has points for its perks; the button leads its leaders there.
class SpendPerkMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::SpendPerk); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("pointsCountText", self.pointsCountText);
    field("perkPointIcon", self.perkPointIcon);
    field("button", self.button);
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  engine::Ref<engine::ui::Label> pointsCountText;
  engine::Ref<GameCore::SpritePackView> perkPointIcon;
  engine::Ref<engine::ui::Button> button;
};

// One side of a duel.
class PVPBattleMessageInfoController final : public engine::Component {
 public:
  const PlayerSlot& Player() const { return player; }
  void SetData(bool win, int32_t level, float health, float maximum);

  static void Fields(auto& self, auto& field) {
    field("player", self.player, {.required = true});
    field("winNameColor", self.winNameColor);
    field("defeatNameColor", self.defeatNameColor);
    field("winWaveLevelContainer", self.winWaveLevelContainer);
    field("waveLevelText", self.waveLevelText);
    field("progress", self.progress);
    field("healthAmountText", self.healthAmountText);
  }

 private:
  PlayerSlot player;
  engine::Color winNameColor = engine::kWhite, defeatNameColor = engine::kWhite;
  engine::Ref<engine::Object> winWaveLevelContainer;
  engine::Ref<engine::ui::Label> waveLevelText, healthAmountText;
  engine::Ref<engine::ui::Image> progress;
};

// How a duel of two players ended; the background turns to the winner.
class PVPBattleMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::PVPBattleMessage); }

  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("bgContainer", self.bgContainer);
    field("leftWinBGRotation", self.leftWinBGRotation);
    field("rightWinBGRotation", self.rightWinBGRotation);
    field("left", self.left);
    field("right", self.right);
  }

 private:
  void UpdateViews() override;
  engine::Ref<engine::Object> bgContainer;
  float leftWinBGRotation = 0, rightWinBGRotation = 180;  // degrees about the upright axis
  engine::Ref<PVPBattleMessageInfoController> left, right;
};

// ---- Taps that templates add ----

// On a name with a button: the player's own opens his profile, another one a menu.
class NicknameClickHandler final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) { field("adminNick", self.adminNick); }

 private:
  void OnButtonClicked() const;
  bool adminNick = false;  // it is the moderator's name, not the author's
};

// Gives a message the button that opens its menu.
class MessageWithContextMenu final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) { field("contextMenuButton", self.contextMenuButton); }

 private:
  engine::Ref<engine::ui::Button> contextMenuButton;
};

void DeclareClanMessages();

}  // namespace Tovaru::Clans
