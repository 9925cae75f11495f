#pragma once
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

namespace engine::ui {

// Draws nothing and takes touches:  "touchArea": {}
class EmptyGraphic final : public Graphic {};

// A button that begins the writing in a field.
class InputFieldButton final : public Component {
 public:
  void Activate() { inputField->Focus(); }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("inputField", self.inputField);
  }

 private:
  Ref<Button> button;
  Ref<InputField> inputField;
};

// Makes the way after which a press becomes a drag equally long on all screens, and then goes.
class DragCorrector final : public Component {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) { field("basePPI", self.basePPI, {.min = 1}); }

 private:
  int32_t basePPI = 210;  // the density for which the threshold was chosen
};

namespace FakePointerEventData {
// An event at the first finger that is on the screen, for menus that are opened outside a pointer's handler.
PointerEvent Generate();
}  // namespace FakePointerEventData

}  // namespace engine::ui
