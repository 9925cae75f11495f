#pragma once
#include "clans/chat_ui/emoji/emoji_text.h"
#include "clans/chat_ui/rows/message.h"
#include "clans/widgets/parts/clan_blocks.h"

namespace Tovaru::Clans {

// What a player has written to everybody, with his flag and his clan.
class GlobalMessage : public Message {
 public:
  int32_t MessageType() const override { return int32_t(GlobalChatFeedItemType::GlobalMessage); }
  const GlobalChatFeedItem& ChatItem() const { return static_cast<const GlobalChatFeedItem&>(*Item()); }
  std::string AuthorsClanId() const;  // or ""

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Message::Fields(self, field);
    field("author", self.author, {.required = true});
    field("playerProfileButton", self.playerProfileButton);
    field("messageText", self.messageText, {.required = true});
    field("countryImage", self.countryImage, {.required = true});
    field("clanIconView", self.clanIconView, {.required = true});
    field("landscapeClanContainer", self.landscapeClanContainer, {.required = true});
    field("clanIconViewLandscape", self.clanIconViewLandscape, {.required = true});
    field("clanNameLandscape", self.clanNameLandscape, {.required = true});
    field("layoutElement", self.layoutElement, {.required = true});
    field("contentLayoutElement", self.contentLayoutElement, {.required = true});
    field("portraitPreferredWidth", self.portraitPreferredWidth);
    field("landscapePreferredWidth", self.landscapePreferredWidth);
    field("portraitContentPreferredWidth", self.portraitContentPreferredWidth);
    field("landscapeContentPreferredWidth", self.landscapeContentPreferredWidth);
  }

 protected:
  void OnFirstInject() override;
  void UpdateViews() override;

 private:
  void ShowOrigin(const GameServer::IPlayerProfile& profile);

  PlayerSlot author;
  engine::Ref<engine::ui::Button> playerProfileButton;
  engine::Ref<EmojiText> messageText;
  engine::Ref<GameCore::AddressableSpriteView> countryImage;
  engine::Ref<GameServer::PredefinedIconView> clanIconView, clanIconViewLandscape;
  engine::Ref<engine::Object> landscapeClanContainer;
  engine::Ref<engine::ui::Label> clanNameLandscape;
  engine::Ref<engine::ui::LayoutElement> layoutElement, contentLayoutElement;
  // Below 0: as wide as what it holds.
  float portraitPreferredWidth = -1, landscapePreferredWidth = -1;
  float portraitContentPreferredWidth = -1, landscapeContentPreferredWidth = -1;
};

// The clan of an advert, as it was then; its score and its room are those of now.
class GlobalChatClanCell final : public engine::Component {
 public:
  void ClearViews();
  void SetData(const GlobalChatFeedInfo& advert, ClanPtr loaded, const ClanCore& core);
  const ClanPtr& Clan() const { return clan; }  // none until it has been loaded
  engine::ui::Button& JoinClanButton() const { return *joinClanButton; }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("titleText", self.titleText, {.required = true});
    field("countryText", self.countryText, {.required = true});
    field("placeText", self.placeText, {.required = true});
    field("scoreText", self.scoreText, {.required = true});
    field("userAmountText", self.userAmountText, {.required = true});
    field("privacyMarker", self.privacyMarker, {.required = true});
    field("iconView", self.iconView, {.required = true});
    field("scoreImage", self.scoreImage, {.required = true});
    field("clanBlockMarkController", self.clanBlockMarkController);
    field("joinClanButton", self.joinClanButton, {.required = true});
    field("requirementGraphics", self.requirementGraphics, {.required = true});
    field("requirementText", self.requirementText, {.required = true});
    field("requirementImage", self.requirementImage, {.required = true});
    field("noRequirementGraphics", self.noRequirementGraphics, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> titleText, countryText, placeText, scoreText, userAmountText,
      requirementText;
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
  int32_t MessageType() const override { return int32_t(GlobalChatFeedItemType::ClanMessage); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    GlobalMessage::Fields(self, field);
    field("clanView", self.clanView, {.required = true});
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("leftOffset", self.leftOffset);
    field("rightOffset", self.rightOffset);
  }

 private:
  int32_t leftOffset = 0, rightOffset = 0;
};

}  // namespace Tovaru::Clans
