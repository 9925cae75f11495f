#pragma once
#include "engine/render/world.h"
#include "engine/tween/tween.h"

namespace Tovaru::Game {

// Fades the parts of an effect in and out as a group, and sizes them.
class VfxViewContainer final : public engine::Component {
 public:
  enum class State : int32_t { Visible = 0, InVisible = 1 };
  friend engine::NameTable<State> EnumNames(State) {
    return {{"Visible", State::Visible}, {"InVisible", State::InVisible}};
  }

  void SwitchState(State state);
  void SetScale(float scale);
  void OnActivated() override;  // it is visible again, in the size that its template has

  static void Fields(auto& self, auto& field) { field("param", self.parts); }

 private:
  struct Part {
    engine::Ref<engine::Object> container;
    State state = State::Visible;  // in which it is shown
    float fadeDuration = 0;

    static void Fields(auto& self, auto& field) {
      field("container", self.container);
      field("state", self.state);
      field("fadeDuration", self.fadeDuration, {.min = 0});
    }
  };

  std::vector<Part> parts;
  std::vector<engine::Tween> fades;
  std::optional<float> authoredScale;
};

}  // namespace Tovaru::Game
