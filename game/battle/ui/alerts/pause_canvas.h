#pragma once
#include "framework/router/rout_container.h"
#include "framework/ui/widgets/toggled_item.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// Holds the battle: go on, give up, look at the enemies, switch the sound.
class PauseCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> PostInit() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("giveUp", self.giveUp, {.required = true});
    field("continue", self.goOn, {.required = true});
    field("wiki", self.wiki, {.required = true});
    field("debug", self.debug, {.required = true});
    field("music", self.music, {.required = true});
    field("sound", self.sound, {.required = true});
    field("vibration", self.vibration, {.required = true});
  }

 private:
  void BindSwitches();
  void Continue();
  void GiveUp();

  engine::Ref<UIButton> giveUp, goOn, wiki, debug;
  engine::Ref<GameCore::ToggledItem> music, sound, vibration;
};

}  // namespace Tovaru::Game
