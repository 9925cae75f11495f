#pragma once
#include "engine/ui/drop_down.h"
#include "engine/ui/toggle.h"

namespace Tovaru::GameCore {

// A toggle whose meaning may be the opposite of its position, and something that is seen while it means "on".
class ToggledItem final : public engine::Component {
 public:
  bool IsOn() const { return toggle->IsOn(); }  // its position
  bool IsInverse() const { return isInverse; }
  bool IsInteractable() const { return toggle->IsInteractable(); }
  void SetInteractable(bool on) { toggle->SetInteractable(on); }
  bool GetActivity() const { return IsOn() != isInverse; }
  void SetActivity(bool value);  // listeners hear it twice when it changes, and once when not
  const engine::Event<bool>& OnValueChanged() const { return changes; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("toggle", self.toggle);
    field("item", self.item, {.optional = true});
    field("isInverse", self.isInverse);
  }

 private:
  void Changed();
  engine::Ref<engine::ui::Toggle> toggle;
  engine::Ref<engine::Object> item;
  bool isInverse = false;
  engine::EventSource<bool> changes;
};

// Tells whether the list of the drop-down on its object is open: when it starts, and at each change.
class DropdownEvents final : public engine::Component {
 public:
  const engine::Event<bool>& OnDropdownStateChanged() const { return changes; }
  void OnStarted() override;

 private:
  engine::EventSource<bool> changes;
};

}  // namespace Tovaru::GameCore
