#pragma once
#include "engine/ui/selectable.h"

namespace engine::ui {

// Shrinks a little while it is pressed and turns grey when it is off.
class Button : public Selectable, public IPointerClick {
 public:
  const Event<>& OnClick() const { return clicks; }
  const Event<>& OnPress() const { return presses; }
  const Event<>& OnRelease() const { return releases; }
  void Click();  // as if tapped: does nothing when the button is off

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent&) override { Click(); }
  double IgnoresOldTaps() const override { return ignoresOldTaps; }
  void OnFrame() override;
  void BeginDraw(DrawState& state) override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Selectable::Fields(self, field);
    field("sound", self.sound);
    field("shrink", self.shrink);
    field("ignoresOldTaps", self.ignoresOldTaps, {.min = 0});
  }

 protected:
  void ShowLook(Look look, bool atOnce) override;
  virtual void SoundClick();
  const std::string& Sound() const { return sound; }

  EventSource<> clicks, presses, releases;

 private:
  std::string sound = "tap";  // in content/sound; "" for none
  bool shrink = true;
  double ignoresOldTaps = 60;  // less for what only leads on; 0 for one of a heap that is tapped away quickly
  float depth = 0;             // how far it is pressed in, on its way to 0 or 1
};

}  // namespace engine::ui
