#pragma once
#include "clans/chat_ui/emoji/emoji_text.h"
#include "clans/widgets/parts/sliding_views.h"

namespace Tovaru::Clans {

class ChatCommandHandler;
class IFeedCustomActionProvider;
class Warehouse;

// Tells where it was tapped, so that a menu can open there.
class ButtonWithEventData final : public engine::Component, public engine::ui::IPointerClick {
 public:
  const engine::Event<const engine::ui::PointerEvent&>& OnClick() const { return clicks; }
  void OnPointerClick(const engine::ui::PointerEvent& event) override { clicks.Raise(event); }

 private:
  engine::EventSource<const engine::ui::PointerEvent&> clicks;
};

// The pinned message, as far as one line holds it. A tap unrolls the rest, or gives a moderator a menu.
class PinnedMessageBarController final : public engine::Component {
 public:
  void Inject(ChatCommandHandler& commands);
  void SetData(const std::string& text);  // a new one slides in, rolled up
  void Show(bool force = false) { edgeMark->Show(force); }
  void Hide(bool force = false) { edgeMark->Hide(force); }
  void OnFrame() override { rollUpButton->GetObject().SetActive(CanRolldown()); }

  static void Fields(auto& self, auto& field) {
    field("showContextMenuButton", self.showContextMenuButton);
    field("rollUpButton", self.rollUpButton);
    field("backArrowFade", self.backArrowFade);
    field("barShadow", self.barShadow);
    field("screenShadow", self.screenShadow, {.optional = true});
    field("shadowFadeAnimation", self.shadowFadeAnimation);
    field("contentRolldown", self.contentRolldown);
    field("edgeMark", self.edgeMark);
    field("messageLabel", self.messageLabel);
  }

 private:
  engine::ui::Label& Label() const { return messageLabel->GetObject().Get<engine::ui::Label>(); }
  bool CanRolldown() const { return Label().Style().wrap || Label().Layout().IsCut(); }
  void ShowText(bool whole);
  void ToggleRoll(bool force);
  void OnEdgeToggle(bool shown);
  void OnEdgeUpdate(float share);

  engine::Ref<ButtonWithEventData> showContextMenuButton;
  engine::Ref<engine::ui::Button> rollUpButton;
  engine::Ref<engine::ui::Group> backArrowFade, barShadow, screenShadow;
  bool shadowFadeAnimation = false;  // else the shadows are switched
  engine::Ref<SimpleContentRolldown> contentRolldown;
  engine::Ref<EdgeAnchoredMark> edgeMark;
  engine::Ref<EmojiText> messageLabel;
  std::string messageText;
};

// Offers to take the gifts that have come, or else to ask for some, or says how long that has to wait. It
// shows nothing until it is injected.
class RequestController final : public engine::Component {
 public:
  void Inject(Warehouse& module, ChatCommandHandler& commands, IFeedCustomActionProvider& actions);
  void OnActivated() override { updateTimer = 0; }
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("fullSize", self.fullSize, {.required = true});
    field("compact", self.compact, {.required = true});
    field("timerText", self.timerText);
  }

 private:
  struct Look {
    engine::Ref<engine::Object> container, requestLocked;
    engine::Ref<engine::ui::Button> requestButton, takeButton;

    static void Fields(auto& self, auto& field) {
      field("container", self.container);
      field("requestButton", self.requestButton);
      field("takeButton", self.takeButton);
      field("requestLocked", self.requestLocked);
    }
  };
  void UpdateView();

  Look fullSize, compact;  // the second leaves room for custom buttons
  engine::Ref<engine::ui::Label> timerText;
  engine::Ref<Warehouse> warehouse;
  IFeedCustomActionProvider* provider = nullptr;
  float updateTimer = 0;
};

}  // namespace Tovaru::Clans
