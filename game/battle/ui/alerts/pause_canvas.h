#pragma once
#include "framework/router/rout_container.h"
#include "framework/ui/widgets/toggled_item.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// Holds the battle: go on, give up, look at the enemies, switch the sound.
class PauseCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> PostInit() override;

  static void Fields(auto& self, auto& field) {
    field("giveUp", self.giveUp);
    field("continue", self.goOn);
    field("wiki", self.wiki);
    field("debug", self.debug);
    field("music", self.music);
    field("sound", self.sound);
    field("vibration", self.vibration);
  }

 private:
  void BindSwitches();
  void Continue();
  void GiveUp();

  engine::Ref<UIButton> giveUp, goOn, wiki, debug;
  engine::Ref<GameCore::ToggledItem> music, sound, vibration;
};

}  // namespace Tovaru::Game
