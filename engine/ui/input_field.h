#pragma once
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

namespace engine::ui {

// A text that the player writes:
//
//   "input": { "limit": 25, "text": "#Area/Text", "hint": "#Area/Hint" }
//
// The label that shows the text is seen through its parent, which gets a mask, and moves so that the caret is
// seen.
class InputField : public Selectable, public IPointerClick, public IDrag {
 public:
  const std::string& Text() const { return text; }
  void SetText(std::string value) { Replace(std::move(value), true); }
  void SetTextSilently(std::string value) { Replace(std::move(value), false); }
  int32_t Limit() const { return limit; }
  void SetLimit(int32_t units) { limit = units; }
  void SetHidden(bool on);
  // Makes rich text of what is written, for the label alone. It has to turn the letters one after the other.
  using Markup = std::function<std::string(std::string_view)>;
  void SetMarkup(Markup next);

  // Only the field with the focus gets what is typed.
  void Focus();
  void Leave();
  bool IsFocused() const { return focused; }

  // Places in the text, in bytes.
  void Select(size_t from, size_t to);
  void SelectAll() { Select(0, text.size()); }
  std::string Selected() const;

  const Event<const std::string&>& OnChanged() const { return changes; }
  const Event<const std::string&>& OnSubmitted() const { return submits; }  // Enter; it is left afterwards
  const Event<const std::string&>& OnLeft() const { return ends; }          // by Enter or otherwise
  bool IsSubmitting() const { return submitting; }  // tells listeners of OnLeft whether it was by Enter

  Label* TextLabel() const { return label.Get(); }
  Label* Hint() const { return hint.Get(); }

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;
  void OnLateFrame() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent&) override {}
  void EndDraw(const DrawState& state) override;

  static void Fields(auto& self, auto& field) {
    Selectable::Fields(self, field);
    field("value", self.text);
    field("limit", self.limit, {.min = 0});
    field("hidden", self.hidden);
    field("severalLines", self.severalLines);
    field("enterSubmits", self.enterSubmits);
    field("text", self.label, {.optional = true});
    field("hint", self.hint, {.optional = true});
  }

 protected:
  void ShowLook(Look look, bool atOnce) override;

 private:
  void Begin();
  void End();
  void Submit();
  void Replace(std::string value, bool tell);
  void Insert(std::string_view typed);
  void Edited();
  void TakeKey(const InputEvent& event);
  void TakeShortcut(const std::string& key);
  void Erase(size_t from, size_t to);
  void MoveTo(size_t place, bool selecting);
  size_t Neighbour(bool forward, bool wholeWord) const;
  size_t OnOtherLine(int lines) const;
  size_t Edge(bool last, bool wholeText) const;  // of the line, unless the whole text is meant
  std::string Clean(std::string_view typed) const;

  void StyleLabel();
  void ShowText();
  void KeepCaretSeen();
  size_t ToShown(size_t place) const;
  size_t FromShown(size_t place) const;
  size_t PlaceAt(Vec2 worldPoint) const;
  engine::Rect CaretArea() const;  // in the label's box

  std::string text;
  int32_t limit = 0;  // in units of UTF-16, as servers count; 0: none
  bool hidden = false;
  bool severalLines = false;
  bool enterSubmits = false;  // also with several lines; Shift and Enter begin a new one then
  Ref<Label> label, hint;
  Markup markup;

  bool focused = false, submitting = false;
  size_t caret = 0, anchor = 0;  // what lies between them is selected
  std::string composing;         // what the input method has not finished yet
  bool selecting = false;        // by a drag, which ends with a click
  float lastClick = -1;
  Subscription focusing, typing;
  EventSource<const std::string&> changes, submits, ends;
};

// The keyboard on the screen. A desktop has none, but its users want to know when typing begins: the share of
// the screen that it covers is then a trace above 0, and 0 again afterwards.
class ScreenKeyboard {
 public:
  ScreenKeyboard();
  float HeightRatio() const { return ratio; }
  const Event<float>& OnHeightRatio() const { return changes; }
  // A device that has one says so by telling its height.
  bool IsPresent() const { return isPresent; }
  void Report(float heightRatio);

 private:
  void Look();
  float ratio = 0;
  bool isPresent = false;
  Subscription focusing;
  EventSource<float> changes;
};

}  // namespace engine::ui
