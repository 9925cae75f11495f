#pragma once
#include "clans/chat_ui/emoji/emoji_text.h"
#include "clans/chat_ui/input/sticker_panel.h"
#include "clans/core/model/feed.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

namespace Tovaru::Clans {

class FeedController;

// The strip below a feed. A button with the unsent text gives way to a field for as long as the player
// writes. Enter begins the writing, and sends.
class ChatingControl : public engine::Component {
 public:
  virtual void Inject(FeedController& owner);
  void OnWriteMessageRequest();
  void AnswerToPlayer(MentionedPlayer player, const std::string& playerMessage);
  void CloseWriting();  // the text stays
  // How the text ended that was given to the feed last. What the player has begun to write since then stays.
  void MessageSendingSuccess();
  void MessageSendingFailed();  // the text stays, and whom it answers
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("buttonsContainer", self.buttonsContainer);
    field("inputContainer", self.inputContainer);
    field("writeMessageButton", self.writeMessageButton);
    field("messageInputField", self.messageInputField);
    field("placeholderText", self.placeholderText);
    field("messageText", self.messageText);
    field("openStickerPanelButton", self.openStickerPanelButton, {.optional = true});
    field("stickerPanelController", self.stickerPanelController, {.optional = true});
    field("answerFader", self.answerFader, {.optional = true});
    field("answerText", self.answerText, {.optional = true});
    field("transitionStep", self.transitionStep, {.min = 0});
    field("fadeStep", self.fadeStep, {.min = 0});
  }

 protected:
  virtual void OnInputFieldLostFocus(bool byEnter);
  const std::string& CurrentText() const { return messageInputField->Text(); }
  void ClearText() { messageInputField->SetText(""); }
  std::string BeginSending() { return sentText.emplace(CurrentText()); }
  bool IsSending() const { return sentText.has_value(); }

  engine::Ref<FeedController> feed;

 private:
  void ConnectStickers();
  void ShowWriting(bool on);
  void ShowUnsentText();
  void OnHeightRatioChanged(float heightRatio);
  bool CanBeReached() const;

  engine::Ref<engine::Object> buttonsContainer, inputContainer, placeholderText;
  engine::Ref<engine::ui::Button> writeMessageButton, openStickerPanelButton;
  engine::Ref<engine::ui::InputField> messageInputField;  // its label shows emoji
  engine::Ref<EmojiText> messageText;
  engine::Ref<StickerPanelController> stickerPanelController;
  // The bar that quotes what is answered. A keyboard lifts it by its share of its parent's height. Without
  // one there are no answers, without the text no quote.
  engine::Ref<engine::ui::Group> answerFader;
  engine::Ref<EmojiText> answerText;
  float transitionStep = 0.5f, fadeStep = 0.1f;

  std::optional<MentionedPlayer> mentionedPlayer;
  std::optional<std::string> sentText;  // until the feed says how that went
  engine::Tween answerMove;
};

}  // namespace Tovaru::Clans
