#pragma once
#include "engine/core/numbers.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::Game {

// One card of a testers' screen; its template builds on "hub/debug/panel". What is no number, or names
// nothing, does nothing.
class DebugPanel : public engine::Component {
 public:
  void Init();  // at each opening of its screen

  static void Fields(auto& self, auto& field) {
    field("choice", self.choice, {.optional = true});
    field("secondChoice", self.secondChoice, {.optional = true});
    field("input", self.input, {.optional = true});
    field("secondInput", self.secondInput, {.optional = true});
    field("result", self.result);
  }

 protected:
  virtual void Bind() = 0;

  void OnTap(std::string_view buttonName, Block<> action);  // until the next Init
  void ShowResult(std::string text) const;

  template <class Number = int32_t>
  static std::optional<Number> NumberIn(const engine::Ref<engine::ui::InputField>& field) {
    return engine::ParseNumber<Number>(field->Text());
  }
  template <class Items, class NameOf>
  static void List(engine::ui::DropDown& list, const Items& items, NameOf name) {
    std::vector<engine::ui::DropDown::Option> options;
    for (const auto& item : items) options.push_back({std::invoke(name, item)});
    list.SetOptions(std::move(options));
  }
  // Lists the items in `choice`. The button is given the chosen one.
  template <class Item, class NameOf, class Action>
  void OnChosen(std::string_view buttonName, std::vector<Item> items, NameOf name, Action action) {
    List(*choice, items, name);
    OnTap(buttonName, [this, items = std::move(items), action] {
      if (const auto index = size_t(choice->Value()); index < items.size()) action(items[index]);
    });
  }

  engine::Ref<engine::ui::DropDown> choice, secondChoice;
  engine::Ref<engine::ui::InputField> input, secondInput;

 private:
  engine::Ref<engine::ui::Label> result;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
