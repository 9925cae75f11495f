/*
 * Declares the rows of the global chat and the parts that work on them. A row names by MessageType
 * the kind of feed item it draws, and its Fields function ties names to its widgets and settings.
 * GlobalClanMessage builds upon GlobalMessage, so an advert shows its author and text as a
 * player's message does, and hands the rest to a GlobalChatClanCell. The cell keeps the clan it
 * was given, and that clan is what its join button opens.
 */
#pragma once
#include "clans/chat_ui/emoji/emoji_text.h"
#include "clans/chat_ui/rows/message.h"
#include "clans/widgets/parts/clan_blocks.h"

namespace Tovaru::Clans {

// What a player has written to everybody, with his flag and his clan.
class GlobalMessage : public Message {
 public:
  int32_t MessageType() const override { return int32_t(GlobalChatFeedItemType::GlobalMessage); }
  // The cast is not checked at run time, so such a row must be given nothing but items of the
  // global feed.
  const GlobalChatFeedItem& ChatItem() const { return static_cast<const GlobalChatFeedItem&>(*Item()); }
  std::string AuthorsClanId() const;  // or ""

  // A derived class passes its own self through here, so the fields of the base and its own are
  // visited on one object, the base's first.
  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("author", self.author, {.required = true});
    field("playerProfileButton", self.playerProfileButton, {.optional = true});
    field("messageText", self.messageText);
    field("countryImage", self.countryImage);
    field("clanIconView", self.clanIconView);
    field("landscapeClanContainer", self.landscapeClanContainer);
    field("clanIconViewLandscape", self.clanIconViewLandscape);
    field("clanNameLandscape", self.clanNameLandscape);
    field("layoutElement", self.layoutElement);
    field("contentLayoutElement", self.contentLayoutElement);
    field("portraitPreferredWidth", self.portraitPreferredWidth);
    field("landscapePreferredWidth", self.landscapePreferredWidth);
    field("portraitContentPreferredWidth", self.portraitContentPreferredWidth);
    field("landscapeContentPreferredWidth", self.landscapeContentPreferredWidth);
  }

 protected:
  // An override has to call this one, as GlobalClanMessage does, or the row loses its widths and
  // the tap that opens the profile.
  void OnFirstInject() override;
  void UpdateViews() override;

 private:
  // Runs once the author's profile has come. The clan's icon and title wait for it too, though
  // they are taken from the message.
  void ShowOrigin(const GameServer::IPlayerProfile& profile);

  PlayerSlot author;
  engine::Ref<engine::ui::Button> playerProfileButton;
  engine::Ref<EmojiText> messageText;
  engine::Ref<GameCore::AddressableSpriteView> countryImage;
  engine::Ref<GameServer::PredefinedIconView> clanIconView, clanIconViewLandscape;
  engine::Ref<engine::Object> landscapeClanContainer;
  engine::Ref<engine::ui::Label> clanNameLandscape;
  // Both get a width by orientation and a height of -1. In portrait the first also gets a flexible
  // width of 1, so that it can take up spare room.
  engine::Ref<engine::ui::LayoutElement> layoutElement, contentLayoutElement;
  // Below 0: as wide as what it holds.
  float portraitPreferredWidth = -1, landscapePreferredWidth = -1;
  float portraitContentPreferredWidth = -1, landscapeContentPreferredWidth = -1;
};

// The clan of an advert, as it was then; its score and its room are those of now.
class GlobalChatClanCell final : public engine::Component {
 public:
  void ClearViews();
  // Takes over the clan and holds it until the next ClearViews or SetData. The clan must not be
  // null, while the advert is just read during the call.
  void SetData(const GlobalChatFeedInfo& advert, ClanPtr loaded, const ClanCore& core);
  const ClanPtr& Clan() const { return clan; }  // none until it has been loaded
  // The row binds the tap, since the cell has no access to the chat commands.
  engine::ui::Button& JoinClanButton() const { return *joinClanButton; }

  static void Fields(auto& self, auto& field) {
    field("titleText", self.titleText);
    field("countryText", self.countryText);
    field("placeText", self.placeText);
    field("scoreText", self.scoreText);
    field("userAmountText", self.userAmountText);
    field("privacyMarker", self.privacyMarker);
    field("iconView", self.iconView);
    field("scoreImage", self.scoreImage);
    // Optional, so SetData checks for it before refreshing it.
    field("clanBlockMarkController", self.clanBlockMarkController, {.optional = true});
    field("joinClanButton", self.joinClanButton);
    field("requirementGraphics", self.requirementGraphics);
    field("requirementText", self.requirementText);
    field("requirementImage", self.requirementImage);
    field("noRequirementGraphics", self.noRequirementGraphics);
  }

 private:
  engine::Ref<engine::ui::Label> titleText, countryText, placeText, scoreText, userAmountText,
      requirementText;
  // After SetData exactly one of the two requirement objects is on, after ClearViews neither.
  engine::Ref<engine::Object> privacyMarker, requirementGraphics, noRequirementGraphics;
  engine::Ref<GameServer::PredefinedIconView> iconView;
  engine::Ref<GameCore::SpritePackView> scoreImage, requirementImage;
  engine::Ref<ClanBlockMarkController> clanBlockMarkController;
  engine::Ref<engine::ui::Button> joinClanButton;
  ClanPtr clan;
};

// A clan that looks for members, in the global chat.
class GlobalClanMessage final : public GlobalMessage {
 public:
  // Replaces the kind that the base class gives, so adverts and plain messages are told apart
  // although one derives from the other.
  int32_t MessageType() const override { return int32_t(GlobalChatFeedItemType::ClanMessage); }

  static void Fields(auto& self, auto& field) {
    GlobalMessage::Fields(self, field);
    field("clanView", self.clanView);
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  // Not optional: both overrides above use it without a check.
  engine::Ref<GlobalChatClanCell> clanView;
};

// On a row, for the taps that nothing in it takes.
class GlobalMessageWithContextMenu final : public engine::Component, public engine::ui::IPointerClick {
 public:
  void OnPointerClick(const engine::ui::PointerEvent&) override;
};

// Gives the layout on its object other side paddings in landscape.
class LandscapeLayoutChanger final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("leftOffset", self.leftOffset);
    field("rightOffset", self.rightOffset);
  }

 private:
  // Used as they are in landscape, so a side left at 0 loses its padding there and does not keep
  // the one from the layout.
  int32_t leftOffset = 0, rightOffset = 0;
};

}  // namespace Tovaru::Clans
