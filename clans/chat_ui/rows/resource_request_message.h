#pragma once
#include "clans/chat_ui/rows/clan_messages.h"
#include "engine/ui/slider.h"
#include "framework/ui/widgets/button_loaders.h"

namespace Tovaru::Clans {

// What a member has asked for, how much of it has come together, and the button that gives a share.
class ResourceRequestMessage final : public ClanChatMessage {
 public:
  int32_t MessageType() const override { return int32_t(ClanChatFeedItemType::ResourceRequest); }
  void Clear() override;
  void OnActivated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Message::Fields(self, field);
    field("author", self.author, {.required = true});
    field("resourceImage", self.resourceImage, {.required = true});
    field("resourceNameText", self.resourceNameText, {.required = true});
    field("resourceCountText", self.resourceCountText, {.required = true});
    field("slider", self.slider, {.required = true});
    field("giveButtonText", self.giveButtonText, {.required = true});
    field("inactiveText", self.inactiveText, {.required = true});
    field("activeButton", self.activeButton, {.required = true});
    field("inactiveButton", self.inactiveButton, {.required = true});
    field("dataContainerLayout", self.dataContainerLayout, {.required = true});
    field("minDataContainerHeight", self.minDataContainerHeight);
    field("maxDataContainerHeight", self.maxDataContainerHeight);
    field("regularTextGiveButtonColor", self.regularTextGiveButtonColor);
    field("warningTextGiveButtonColor", self.warningTextGiveButtonColor);
    field("regularBgName", self.regularBgName);
    field("warningBgName", self.warningBgName);
    field("craftContent", self.craftContent, {.required = true});
    field("craftContentRightOffset", self.craftContentRightOffset);
    field("craftTitleText", self.craftTitleText, {.required = true});
    field("craftIconsContainer", self.craftIconsContainer, {.required = true});
    field("detailImages", self.detailImages);
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  void ShowResource();
  void UpdateSlider();
  void UpdateButtons(bool fades);
  void ShowCraft(const GameCore::Adapters::Resources::ResourceDependInfo& craft);
  void SendResource();
  void OnResourceSent(bool success);
  bool IsComplete() const { return Info().CurrentValue >= Info().value; }
  GameCore::StateButtonLoaderAnimator& Loader() const;

  PlayerSlot author;
  engine::Ref<GameCore::AddressableSpriteView> resourceImage;
  engine::Ref<engine::ui::Label> resourceNameText, resourceCountText, giveButtonText, inactiveText;
  engine::Ref<engine::ui::Slider> slider;
  engine::Ref<engine::ui::Button> activeButton;  // with a group, a picture and a loader
  engine::Ref<engine::ui::Group> inactiveButton;
  engine::Ref<engine::ui::LayoutElement> dataContainerLayout;
  float minDataContainerHeight = 0, maxDataContainerHeight = 0;  // without buttons, and with them
  engine::Color regularTextGiveButtonColor{28 / 255.f, 28 / 255.f, 59 / 255.f, 1};
  engine::Color warningTextGiveButtonColor = engine::kWhite;
  GameCore::CoreSpriteName regularBgName, warningBgName;
  // The game may warn that the player needs the resource himself.
  engine::Ref<engine::ui::LayoutGroup> craftContent;
  int32_t craftContentRightOffset = 0;
  engine::Ref<engine::ui::Label> craftTitleText;
  engine::Ref<engine::Object> craftIconsContainer;
  std::vector<engine::Ref<GameCore::AddressableSpriteView>> detailImages;

  GameCore::SpriteRequest ground;
  engine::Tween change;
  bool isGiving = false;  // until the server has answered
};

}  // namespace Tovaru::Clans
