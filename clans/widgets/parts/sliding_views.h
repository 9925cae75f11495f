#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "foundation/base/callbacks.h"

// What slides and rolls into sight, in real time.

namespace Tovaru::Clans {

// A sheet that comes up from the lower edge. While it is open the back key closes it.
class BottomPanelController : public engine::Component {
 public:
  virtual void OpenPanel(Block<> onClose = {});  // an open one keeps its first callback
  virtual void ClosePanel();                     // which is called at once
  bool PanelIsOpen() const { return panelIsOpen; }
  void OnCreated() override;
  void OnActivated() override;

  static void Fields(auto& self, auto& field) {
    field("panelRoot", self.panelRoot);
    field("backgroundCanvasGroup", self.backgroundCanvasGroup, {.optional = true});
    field("contentCanvasGroup", self.contentCanvasGroup);
    field("panelContent", self.panelContent);
    field("layoutElement", self.layoutElement, {.optional = true, .byName = false});
    field("closedHeight", self.closedHeight);
    field("openedHeight", self.openedHeight);
    field("transitionTime", self.transitionTime, {.min = 0});
    field("closeButtons", self.closeButtons);
  }

 protected:
  // When it begins to move.
  virtual void PostOpenPanelRoutine() {}
  virtual void PostClosePanelRoutine() {}

 private:
  engine::Routine MoveAfterLayout();
  engine::Vec2 PositionUnderScreen() const { return {0, -panelContent->Rect().Size().y}; }

  engine::Ref<engine::Object> panelRoot, panelContent;
  engine::Ref<engine::ui::Group> backgroundCanvasGroup, contentCanvasGroup;
  engine::Ref<engine::ui::LayoutElement> layoutElement;  // with one, the sheet also makes room for itself
  float closedHeight = 0, openedHeight = 0, transitionTime = 0.2f;
  std::vector<engine::Ref<engine::ui::Button>> closeButtons;

  bool panelIsOpen = false;
  Block<> onClose;
  engine::Tween move;
  engine::Subscription backKey;
};

// Brings the mark of a row to its place, or takes it away to the right by its own width. Forced: at once.
void SlideMark(engine::Object& mark, bool in, bool force);

// Hangs on the upper or lower edge of its parent, and hides beyond it.
class EdgeAnchoredMark final : public engine::ui::RectComponent {
 public:
  void Show(bool force = false) { Slide(true, force); }  // forced: at once
  void Hide(bool force = false) { Slide(false, force); }
  bool Showed() const { return showed; }
  const engine::Event<bool>& OnObjectToggle() const { return toggled; }
  // Of a slide in either direction, from 0 to 1. A jump is 1 when it shows and 0 when it hides.
  const engine::Event<float>& OnAnimationUpdate() const { return progressed; }
  void OnActivated() override { toggled.Raise(true); }
  void OnDeactivated() override { toggled.Raise(false); }

  static void Fields(auto& self, auto& field) { field("anchoredToTop", self.anchoredToTop); }

 private:
  void Slide(bool in, bool force);

  bool anchoredToTop = false;
  bool showed = false;
  engine::Tween slide;
  engine::EventSource<bool> toggled;
  engine::EventSource<float> progressed;
};

// A block that rolls between the least height of its layout element and that of its content.
class SimpleContentRolldown final : public engine::Component {
 public:
  void ToggleRoll(bool force);  // forced: at once
  bool Opened() const { return opened; }
  const engine::Event<bool>& OnRollEnds() const { return ended; }

  static void Fields(auto& self, auto& field) {
    field("contentRect", self.contentRect);
    field("contentRootLayoutElement", self.contentRootLayoutElement);
    field("contentCanvasGroup", self.contentCanvasGroup, {.optional = true});
  }

 private:
  engine::Ref<engine::Object> contentRect;
  engine::Ref<engine::ui::LayoutElement> contentRootLayoutElement;
  engine::Ref<engine::ui::Group> contentCanvasGroup;
  bool opened = false;
  engine::Tween roll;
  engine::EventSource<bool> ended;
};

// A panel that its own buttons unfold and fold.
class RollableItem : public engine::Component {
 public:
  void SetRollup(bool isRollup, bool force);  // forced: also when it is so already
  bool IsRolledUp() const { return isRolledUp; }
  void OnCreated() override;
  void OnDeactivated() override { CancelTweenAnimations(); }

  static void Fields(auto& self, auto& field) {
    field("layoutElement", self.layoutElement);
    field("content", self.content);
    field("rolldownCanvas", self.rolldownCanvas);
    field("rolldownButton", self.rolldownButton, {.optional = true});
    field("rollupButton", self.rollupButton, {.optional = true});
    field("unrolledHeight", self.unrolledHeight);
    field("rollDownAlpha", self.rollDownAlpha, {.min = 0, .max = 1});
    field("switchButton", self.switchButton);
  }

 protected:
  virtual void RollDown();
  virtual void RollUp();
  virtual void CancelTweenAnimations();

 private:
  void ShowButtons();
  void Resize(float height);

  engine::Ref<engine::ui::LayoutElement> layoutElement;
  engine::Ref<engine::Object> content;
  engine::Ref<engine::ui::Group> rolldownCanvas;
  engine::Ref<engine::ui::Button> rolldownButton, rollupButton;
  float unrolledHeight = 0, rollDownAlpha = 0;
  bool switchButton = false;  // the two buttons take each other's place
  bool isRolledUp = true;
};

}  // namespace Tovaru::Clans
