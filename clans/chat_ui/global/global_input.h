#pragma once
#include "clans/chat_ui/input/chating_control.h"
#include "clans/widgets/parts/clan_blocks.h"
#include "clans/widgets/parts/sliding_views.h"
#include "engine/ui/toggle.h"
#include "framework/ui/widgets/landing_views.h"

namespace Tovaru::Clans {

// Sells a pack of messages. It stays open after a failure.
class GlobalChatBuyController final : public BottomPanelController {
 public:
  void Inject(ClanCore& core);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    BottomPanelController::Fields(self, field);
    field("buyButton", self.buyButton, {.required = true});
    field("priceText", self.priceText, {.required = true});
    field("buyMessagesCountText", self.buyMessagesCountText, {.required = true});
    field("currencyIcon", self.currencyIcon, {.required = true});
  }

 private:
  static engine::Task<> Buy(engine::Ref<GlobalChatBuyController> self, GlobalChat* chat);

  engine::Ref<engine::ui::Button> buyButton;
  engine::Ref<engine::ui::Label> priceText, buyMessagesCountText;
  engine::Ref<GameCore::SpritePackView> currencyIcon;
  bool isBuying = false;
};

// Its button turns into a countdown after each message. A member can send his text as an advert for his clan.
// A press beside the field ends the writing, so button and toggle lie outside of what that hides.
class GlobalChatChatingControl final : public ChatingControl {
 public:
  void Inject(FeedController& owner) override;
  void OnFrame() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ChatingControl::Fields(self, field);
    field("buyController", self.buyController, {.required = true});
    field("submitButton", self.submitButton, {.required = true});
    field("timerButton", self.timerButton, {.required = true});
    field("timerText", self.timerText, {.required = true});
    field("messagesCountText", self.messagesCountText);
    field("clanSendToggle", self.clanSendToggle, {.required = true});
    field("clanSendView", self.clanSendView, {.required = true});
    field("clanSendContainer", self.clanSendContainer, {.required = true});
    field("inputTextLayoutGroup", self.inputTextLayoutGroup, {.required = true});
    field("leftPaddingWithButtons", self.leftPaddingWithButtons);
    field("leftPaddingWithoutButtons", self.leftPaddingWithoutButtons);
  }

 private:
  void OnInputFieldLostFocus(bool byEnter) override;
  GlobalChat& Chat() const;
  void TrySend();
  void CheckTimerToNextMessage();
  void CheckClan();
  void UpdateMessagesCount();

  engine::Ref<GlobalChatBuyController> buyController;
  engine::Ref<engine::ui::Button> submitButton;
  engine::Ref<engine::Object> timerButton, clanSendContainer;
  engine::Ref<engine::ui::Label> timerText, messagesCountText;
  engine::Ref<engine::ui::Toggle> clanSendToggle;
  engine::Ref<ClanBlockViewController> clanSendView;
  engine::Ref<engine::ui::LayoutGroup> inputTextLayoutGroup;
  int32_t leftPaddingWithButtons = 0, leftPaddingWithoutButtons = 0;
};

// Switches between the chat of the world and that of the player's country.
class CountryButtonController final : public engine::Component {
 public:
  void Inject(const std::string& country);
  engine::ui::Toggle& Toggle() const { return *toggle; }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("toggle", self.toggle, {.required = true});
    field("countryImage", self.countryImage, {.required = true});
    field("fade", self.fade, {.required = true});
    field("disabledAlpha", self.disabledAlpha, {.min = 0, .max = 1});
    field("hintController", self.hintController, {.required = true});
    field("enabledKey", self.enabledKey);
    field("disabledKey", self.disabledKey);
  }

 private:
  engine::Ref<engine::ui::Toggle> toggle;  // its mark is the outline
  engine::Ref<GameCore::AddressableSpriteView> countryImage;
  engine::Ref<engine::ui::Group> fade;
  float disabledAlpha = 0.5f;
  engine::Ref<GameCore::HintController> hintController;
  std::string enabledKey, disabledKey;
};

}  // namespace Tovaru::Clans
