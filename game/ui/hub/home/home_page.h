#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/kit/pages/top_bar.h"

namespace Tovaru::Game {

class BattleManager;
class CamerasController;

// Where the player comes home to: the castle at the place that he fights for, and the ways to everything
// else.
class HomePage final : public PageCanvas {
 public:
  engine::Task<> Init() override;
  void OnHide() override { topBar->Disable(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PageCanvas::Fields(self, field);
    field("topBar", self.topBar, {.required = true});
    field("location", self.location, {.required = true});
    field("wave", self.wave, {.required = true});
    field("progress", self.progress, {.required = true});
    field("battle", self.battle, {.required = true});
    field("heroes", self.heroes, {.required = true});
    field("settingsButton", self.settingsButton, {.required = true});
  }

 private:
  void ShowLocation();
  engine::Ref<BattleHubTopContainer> topBar;
  engine::Ref<engine::ui::Label> location, wave;
  engine::Ref<engine::ui::Slider> progress;
  engine::Ref<engine::ui::Button> battle, settingsButton, heroes;
  LazyInject<BattleManager> battles;
  LazyInject<CamerasController> cameras;
};

}  // namespace Tovaru::Game
