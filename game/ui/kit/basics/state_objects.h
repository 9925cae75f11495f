#pragma once
#include "engine/scene/object.h"

namespace Tovaru::Game {

enum class UnlistedState { HidesAll, ChangesNothing };

// Which objects a view shows in which of its states. The enumeration has EnumNames.
//
//   StateObjects<State> looks;
//   field("looks", self.looks.states);
//   looks.Show(State::Locked);
//
//   "looks": [{ "state": "Open", "objects": ["#Icon"] },
//             { "state": "Locked", "objects": ["#Icon", "#Lock"] }]
template <class State, UnlistedState kUnlisted = UnlistedState::HidesAll>
struct StateObjects {
  struct Entry {
    State state{};
    std::vector<engine::Ref<engine::Object>> objects;

    static void Fields(auto& self, auto& field) {
      field("state", self.state, {.required = true});
      field("objects", self.objects);
    }
  };

  void Show(State state) const {
    const bool isListed = std::ranges::any_of(states, [&](const Entry& each) { return each.state == state; });
    if (!isListed && kUnlisted == UnlistedState::ChangesNothing) return;
    for (const Entry& entry : states) {
      for (const auto& object : entry.objects) {
        if (object) object->SetActive(BelongsTo(state, object));
      }
    }
  }

  std::vector<Entry> states;

 private:
  bool BelongsTo(State state, const engine::Ref<engine::Object>& object) const {
    return std::ranges::any_of(states, [&](const Entry& each) {
      return each.state == state && std::count(each.objects.begin(), each.objects.end(), object) > 0;
    });
  }
};

// Switches an object, or that of a component, which the template may have left out.
inline void SetShown(const engine::Ref<engine::Object>& object, bool on) {
  if (object) object->SetActive(on);
}
template <std::derived_from<engine::Component> T>
void SetShown(const engine::Ref<T>& part, bool on) {
  if (part) part->GetObject().SetActive(on);
}

}  // namespace Tovaru::Game
