#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "framework/router/rout_container.h"

namespace Tovaru::Game {

class BattleManager;
class CamerasController;

// Where the player comes home to: the castle at the place that he fights for, and the ways to everything
// else.
class HomePage final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("location", self.location, {.required = true});
    field("wave", self.wave, {.required = true});
    field("progress", self.progress, {.required = true});
    field("battle", self.battle, {.required = true});
    field("heroes", self.heroes, {.required = true});
    field("settingsButton", self.settingsButton, {.required = true});
  }

 private:
  void ShowLocation();
  engine::Ref<engine::ui::Label> location, wave;
  engine::Ref<engine::ui::Slider> progress;
  engine::Ref<engine::ui::Button> battle, settingsButton, heroes;
  LazyInject<BattleManager> battles;
  LazyInject<CamerasController> cameras;
};

}  // namespace Tovaru::Game
