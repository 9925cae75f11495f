/*
 * Runs the strip in which a player writes, and follows his text until the feed tells how the
 * sending went. OnWriteMessageRequest opens and focuses the field. Leaving it by Enter hands the
 * text to the feed, leaving it otherwise closes the writing. The feed answers through
 * MessageSendingSuccess or MessageSendingFailed, which use the copy in sentText to tell the sent
 * text from a newer one. Inject must come first, as it sets the feed and makes the subscriptions.
 */
#include "clans/chat_ui/input/chating_control.h"

#include "clans/chat_ui/feed/feed_controller.h"
#include "engine/core/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_tweens.h"

namespace Tovaru::Clans {

using engine::The;

void ChatingControl::Inject(FeedController& owner) {
  feed = &owner;
  bag += The<engine::ui::ScreenKeyboard>().OnHeightRatio().Subscribe(
      [this](float ratio) { OnHeightRatioChanged(ratio); });
  bag += writeMessageButton->OnClick().Subscribe([this] { OnWriteMessageRequest(); });
  bag += messageInputField->OnChanged().Subscribe([this](const std::string&) { ShowUnsentText(); });
  bag += messageInputField->OnLeft().Subscribe([this](const std::string&) {
    if (!HasEnded()) OnInputFieldLostFocus(messageInputField->IsSubmitting());
  });
  messageInputField->TextLabel()->GetObject().Get<EmojiText>().Follow(*messageInputField);
  ConnectStickers();
  ShowUnsentText();
  ShowWriting(false);
}

void ChatingControl::ConnectStickers() {
  // Dropping the reference here lets one check of stickerPanelController stand for both cases, a
  // layout without the panel and a state without stickers.
  if (!feed->State().StickersStorage()) stickerPanelController = nullptr;
  if (openStickerPanelButton) openStickerPanelButton->GetObject().SetActive(bool(stickerPanelController));
  if (!stickerPanelController) return;
  stickerPanelController->Inject(feed->Core());
  bag += openStickerPanelButton->OnClick().Subscribe([this] { stickerPanelController->OpenPanel(); });
  bag += stickerPanelController->OnStickerMessageSent().Subscribe(
      [this](bool sent) { feed->OnMessageSent(sent); });
  bag += feed->State().OnClanChanged().Subscribe(
      [this](const ClanPtr&) { stickerPanelController->ClosePanel(); });
}

// ---- Writing ----

void ChatingControl::OnFrame() {
  auto& keys = The<engine::ui::Pointers>();
  for (const char* key : {"Return", "Keypad Enter"}) {
    if (!feed || !keys.WentDown(key) || keys.Focus() || !CanBeReached()) continue;
    // The press is taken before the field gets the focus, or the same Enter could reach the field
    // and submit it at once.
    keys.TakeKey(key);
    OnWriteMessageRequest();
  }
}

// The key does what a tap would, so nothing while a page, an alert, a menu or the loader lies above.
bool ChatingControl::CanBeReached() const {
  const engine::Object& button = writeMessageButton->GetObject();
  const auto& canvases = The<engine::ui::Canvases>();
  const engine::Object* top =
      canvases.ObjectAt(canvases.ToWindow(button, button.Rect().WorldBounds().Center()));
  return top && top->IsBelow(button);
}

void ChatingControl::OnWriteMessageRequest() {
  // OnHeightRatioChanged passes over a bar that is switched off, so the bar must be on, though
  // invisible, before the keyboard rises. The old move is killed because its end could switch the
  // bar off again.
  if (mentionedPlayer && answerText) {
    answerMove.Kill();
    answerFader->SetAlpha(0);
    answerFader->GetObject().SetActive(true);
  }
  ShowWriting(true);
  messageInputField->Focus();
}

void ChatingControl::ShowWriting(bool on) {
  buttonsContainer->SetActive(!on);
  inputContainer->SetActive(on);
  if (stickerPanelController) stickerPanelController->ShowGraphics(!on);
}

void ChatingControl::ShowUnsentText() {
  // Text of nothing but spaces counts as blank and shows the placeholder, yet it stays in the
  // field untrimmed.
  const bool isBlank = engine::Trim(CurrentText()).empty();
  messageText->SetText(CurrentText());
  messageText->GetObject().SetActive(!isBlank);
  placeholderText->SetActive(isBlank);
}

void ChatingControl::OnInputFieldLostFocus(bool byEnter) {
  if (!byEnter) return CloseWriting();
  const MentionedPlayer answered = mentionedPlayer.value_or(MentionedPlayer());
  // BeginSending stores its copy before the feed is called, so an answer that comes within the
  // call finds it.
  feed->SendMessageRequest({BeginSending(), answered.Id, answered.MessageId});
}

void ChatingControl::CloseWriting() {
  mentionedPlayer.reset();
  ShowWriting(false);
}

void ChatingControl::MessageSendingSuccess() {
  const std::optional<std::string> sent = std::exchange(sentText, std::nullopt);
  // A focused field means that the player is writing again, so his text and whom he answers are
  // left alone.
  if (messageInputField->IsFocused()) return;
  // If "hi" was sent and the field still says "hi", it is cleared. If it says "hi there" by now,
  // it stays.
  if (sent == CurrentText()) ClearText();
  CloseWriting();
}

void ChatingControl::MessageSendingFailed() {
  const std::optional<std::string> unsent = std::exchange(sentText, std::nullopt);
  if (CurrentText().empty() && unsent) messageInputField->SetText(*unsent);
  // CloseWriting would also forget the answered player, and a second try would then go out as a
  // plain message.
  if (!messageInputField->IsFocused()) ShowWriting(false);
}

// ---- Answering ----

void ChatingControl::AnswerToPlayer(MentionedPlayer player, const std::string& playerMessage) {
  if (!answerFader) return;
  if (answerText) answerText->SetText(player.Nickname + ": " + playerMessage);
  mentionedPlayer = std::move(player);
  OnWriteMessageRequest();
}

// The bar is seen only once it stands above the keyboard.
void ChatingControl::OnHeightRatioChanged(float heightRatio) {
  if (!answerFader || !answerFader->GetObject().IsSwitchedOn()) return;
  engine::Object& bar = answerFader->GetObject();
  const bool isUp = heightRatio > 0 && mentionedPlayer;
  // With a parent 2000 high and a ratio of 0.4 the bar rises by 800. A ratio below 0 gives 0.
  const float lift = std::max(0.0f, bar.Parent()->Rect().Size().y * heightRatio);
  answerMove.Kill();
  // Going up, the fade waits for the move: with the default steps it runs from 0.5 to 0.6 seconds.
  // Going down, it starts at once, and the bar is switched off after 0.1 seconds while the move
  // still runs.
  answerMove =
      engine::Sequence()
          .Append(engine::Tween::MoveAnchoredY(bar, lift, transitionStep).SetEase(engine::Ease::InOutQuad))
          .Insert(isUp ? transitionStep : 0,
                  Fade(*answerFader, isUp ? 1 : 0, fadeStep).OnDone([&bar, isUp] { bar.SetActive(isUp); }))
          .SetRealTime()
          .SetTarget(*this);
}

}  // namespace Tovaru::Clans
