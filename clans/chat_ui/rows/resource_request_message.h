/*
 * Binds a request for a resource in the clan's chat to its widgets and keeps the little state that
 * a gift needs. The base class supplies the item and calls the overrides, which repaint the row
 * through the private helpers. Only three members change through the row's own work: the
 * background request, the running fade and the flag of a gift under way.
 */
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

  // Ties the names in the layout data to the members; author alone is marked as required here.
  static void Fields(auto& self, auto& field) {
    Message::Fields(self, field);
    field("author", self.author, {.required = true});
    field("resourceImage", self.resourceImage);
    field("resourceNameText", self.resourceNameText);
    field("resourceCountText", self.resourceCountText);
    field("slider", self.slider);
    field("giveButtonText", self.giveButtonText);
    field("inactiveText", self.inactiveText);
    field("activeButton", self.activeButton);
    field("inactiveButton", self.inactiveButton);
    field("dataContainerLayout", self.dataContainerLayout);
    field("minDataContainerHeight", self.minDataContainerHeight);
    field("maxDataContainerHeight", self.maxDataContainerHeight);
    field("regularTextGiveButtonColor", self.regularTextGiveButtonColor);
    field("warningTextGiveButtonColor", self.warningTextGiveButtonColor);
    field("regularBgName", self.regularBgName);
    field("warningBgName", self.warningBgName);
    field("craftContent", self.craftContent);
    field("craftContentRightOffset", self.craftContentRightOffset);
    field("craftTitleText", self.craftTitleText);
    field("craftIconsContainer", self.craftIconsContainer);
    field("detailImages", self.detailImages);
  }

 private:
  void OnFirstInject() override;
  void UpdateViews() override;
  void ShowResource();
  void UpdateSlider();
  // OnResourceSent passes true, so the change after a gift may be faded; the other callers want
  // the final state at once.
  void UpdateButtons(bool fades);
  void ShowCraft(const GameCore::Adapters::Resources::ResourceDependInfo& craft);
  void SendResource();
  void OnResourceSent(bool success);
  // More than was asked for also counts as complete, and so does 0 of 0.
  bool IsComplete() const { return Info().CurrentValue >= Info().value; }
  // Looks the loader up on the active button at each call, so that button must carry one.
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
  // The right padding for a warning that is only text; with icons it is 0.
  int32_t craftContentRightOffset = 0;
  engine::Ref<engine::ui::Label> craftTitleText;
  engine::Ref<engine::Object> craftIconsContainer;
  // Their number is also the number passed along when the game is asked for its warning.
  std::vector<engine::Ref<GameCore::AddressableSpriteView>> detailImages;

  GameCore::SpriteRequest ground;
  // Kept so that UpdateButtons can stop the last fade before it starts another or sets the final
  // state.
  engine::Tween change;
  bool isGiving = false;  // until the server has answered
};

}  // namespace Tovaru::Clans
