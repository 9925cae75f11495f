#pragma once
#include "engine/ui/toggle.h"

namespace Tovaru::Clans {

// Toggles of which one is on, each for the value of its place in the list. A value may have none (null).
template <class Choice>
class ChoiceSwitch final : public engine::Component {
 public:
  Choice Chosen() const { return chosen; }
  const engine::Event<Choice>& OnChosen() const { return changes; }

  void Choose(Choice next) {
    const bool isNew = next != chosen;
    ChooseSilently(next);
    if (isNew) changes.Raise(next);
  }
  void ChooseSilently(Choice next) {
    chosen = next;
    if (engine::ui::Toggle* toggle = ToggleOf(next)) toggle->SetOnSilently(true);
  }
  void Offer(Choice choice, bool on) {
    if (engine::ui::Toggle* toggle = ToggleOf(choice)) toggle->GetObject().SetActive(on);
  }

  void OnCreated() override {
    for (size_t i = 0; i < toggles.size(); ++i) {
      if (!toggles[i]) continue;
      bag += toggles[i]->OnChanged().Subscribe([this, i](bool isOn) {
        if (isOn) Choose(Choice(i));
      });
    }
  }

  static void Fields(auto& self, auto& field) { field("toggles", self.toggles, {.required = true}); }

 private:
  engine::ui::Toggle* ToggleOf(Choice choice) const {
    return size_t(choice) < toggles.size() ? toggles[size_t(choice)].Get() : nullptr;
  }

  std::vector<engine::Ref<engine::ui::Toggle>> toggles;  // below one radio group
  Choice chosen{};
  engine::EventSource<Choice> changes;
};

}  // namespace Tovaru::Clans
