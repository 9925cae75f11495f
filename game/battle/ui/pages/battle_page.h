#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "framework/router/rout_container.h"

namespace Tovaru::Game {

class BattleController;
class BattleState;
class CamerasController;

// Lies over the field while a battle is fought: which wave it is, and the way to give up.
class BattlePage final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void OnFrame() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("wave", self.wave, {.required = true});
    field("progress", self.progress, {.required = true});
    field("giveUp", self.giveUp, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> wave;
  engine::Ref<engine::ui::Slider> progress;
  engine::Ref<engine::ui::Button> giveUp;
  int32_t shownWave = -1;
  LazyInject<BattleController> battle;
  LazyInject<BattleState> state;
  LazyInject<CamerasController> cameras;
};

}  // namespace Tovaru::Game
