#pragma once
#include "engine/ui/element.h"
#include "engine/ui/pointer.h"

namespace engine::ui {

enum class Look : int32_t { Normal, Highlighted, Pressed, Selected, Disabled };

// Base of what can be tapped or chosen. It knows how it should look; derived classes and listeners show it.
class Selectable : public Element, public IPointerDown, public IPointerUp, public IPointerHover {
 public:
  bool IsInteractable() const { return interactable && IsInteractableInGroups(GetObject()); }
  bool IsInteractableItself() const { return interactable; }  // whatever the groups above say
  void SetInteractable(bool on);
  Look GetLook() const { return look; }
  const Event<Look>& OnLook() const { return looks; }
  void UpdateLook();

  void OnActivated() override;
  void OnDeactivated() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  static void Fields(auto& self, auto& field) { field("interactable", self.interactable); }

 protected:
  // Called for each change of the look; at once when the component has just come into effect.
  virtual void ShowLook(Look, bool /*atOnce*/) {}
  void SetSelected(bool on);

 private:
  Look CurrentLook() const;
  void Show(bool atOnce);

  bool interactable = true;
  bool pressed = false, hovered = false, selected = false;
  Look look = Look::Normal;
  EventSource<Look> looks;
};

}  // namespace engine::ui
