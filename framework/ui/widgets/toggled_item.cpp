/*
 * Passes the changes of a toggle and of a drop-down on as events of their own, after turning the
 * toggle's position into its meaning.
 */
#include "framework/ui/widgets/toggled_item.h"

namespace Tovaru::GameCore {

void ToggledItem::OnCreated() {
  bag += toggle->OnChanged().Subscribe([this](bool) { Changed(); });
}

void ToggledItem::SetActivity(bool value) {
  // With isInverse set, SetActivity(true) puts the toggle off.
  toggle->SetOn(value != isInverse);
  Changed();
}

void ToggledItem::Changed() {
  if (item) item->SetActive(GetActivity());
  changes.Raise(GetActivity());
}

void DropdownEvents::OnStarted() {
  const auto& dropDown = GetObject().Get<engine::ui::DropDown>();
  bag += dropDown.OnOpenChanged().Subscribe([this](bool isOpen) { changes.Raise(isOpen); });
  changes.Raise(dropDown.IsOpen());
}

}  // namespace Tovaru::GameCore
