#pragma once
#include "clans/chat_ui/input/chating_control.h"
#include "clans/widgets/parts/clan_blocks.h"
#include "clans/widgets/parts/sliding_views.h"
#include "engine/ui/toggle.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/landing_views.h"

namespace Tovaru::Clans {

// Sells a pack of messages. It stays open after a failure.
class GlobalChatBuyController final : public BottomPanelController {
 public:
  void Inject(ClanCore& core);

  static void Fields(auto& self, auto& field) {
    BottomPanelController::Fields(self, field);
    field("buyButton", self.buyButton);
    field("price", self.price);
    field("buyMessagesCountText", self.buyMessagesCountText);
    field("currencyIcon", self.currencyIcon);
  }

 private:
  static engine::Task<> Buy(engine::Ref<GlobalChatBuyController> self, GlobalChat* chat);

  engine::Ref<engine::ui::Button> buyButton;
  engine::Ref<engine::ui::Label> buyMessagesCountText;
  engine::Ref<GameCore::CrystalPrice> price;
  engine::Ref<GameCore::SpritePackView> currencyIcon;
  bool isBuying = false;
};

// Its button turns into a countdown after each message. A member can send his text as an advert for his clan.
// A press beside the field ends the writing, so button and toggle lie outside of what that hides.
class GlobalChatChatingControl final : public ChatingControl {
 public:
  void Inject(FeedController& owner) override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    ChatingControl::Fields(self, field);
    field("buyController", self.buyController);
    field("submitButton", self.submitButton);
    field("timerButton", self.timerButton);
    field("timerText", self.timerText);
    field("messagesCountText", self.messagesCountText, {.optional = true});
    field("clanSendToggle", self.clanSendToggle);
    field("clanSendView", self.clanSendView);
    field("clanSendContainer", self.clanSendContainer);
    field("inputTextLayoutGroup", self.inputTextLayoutGroup);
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

// Switches between the chat of the world and that of the player's country, where he has one.
class CountryButtonController final : public engine::Component {
 public:
  void Inject();
  void ShowFor(const std::string& country);
  engine::ui::Toggle& Toggle() const { return *toggle; }

  static void Fields(auto& self, auto& field) {
    field("toggle", self.toggle);
    field("countryImage", self.countryImage);
    field("fade", self.fade);
    field("disabledAlpha", self.disabledAlpha, {.min = 0, .max = 1});
    field("hintController", self.hintController);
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
