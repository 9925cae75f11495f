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
  void SetMeaning(TapMeaning next) { meaning = std::move(next); }  // when it does something else from now on

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent&) override { Click(); }
  TapMeaning Meaning() const override { return meaning; }
  void OnFrame() override;
  void BeginDraw(DrawState& state) override;

  static void Fields(auto& self, auto& field) {
    Selectable::Fields(self, field);
    field("sound", self.sound);
    field("shrink", self.shrink);
    field("means", self.meaning.word);
    field("effect", self.meaning.effect);
  }

 protected:
  void ShowLook(Look look, bool atOnce) override;
  virtual void SoundClick();
  const std::string& Sound() const { return sound; }

  EventSource<> clicks, presses, releases;

 private:
  std::string sound = "tap";  // in content/sound; "" for none
  bool shrink = true;
  TapMeaning meaning;
  float depth = 0;  // how far it is pressed in, on its way to 0 or 1
};

}  // namespace engine::ui
