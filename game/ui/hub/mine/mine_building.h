#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/api/hub_pages.h"
#include "game/ui/hub/mine/mine_view_model.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/pages/home_widget.h"

namespace Tovaru::Game {

// How much gold waits in the mine, with one look while it fills and another when it is full.
class GoldProgressContainer final : public engine::Component {
 public:
  void Show(const IMineContainerViewModel& mine) const;

  static void Fields(auto& self, auto& field) {
    field("text", self.text);
    field("bar", self.bar);
    field("processState", self.processState, {.optional = true});
    field("completeState", self.completeState, {.optional = true});
    field("keepsCapacity", self.keepsCapacity);
  }

 private:
  engine::Ref<engine::ui::Label> text;
  engine::Ref<engine::ui::Slider> bar;
  engine::Ref<engine::Object> processState, completeState;
  bool keepsCapacity = false;  // in its text, also when it is full
};

// The mine on the home page. A tap leads to its screen.
class MiningBuildContainer final : public engine::Component,
                                   public IHomeWidget,
                                   public ITutorialTarget,
                                   public IMineViewModelSource {
 public:
  enum class State : int32_t { Active = 0, Locked = 1 };

  void InitOnHome(engine::Bag& disp) override;
  void DisableOnHome() override { appearance.Kill(); }
  void SwitchState(State state) const;
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;
  std::shared_ptr<IMineContainerViewModel> MineViewModel() override { return viewModel; }

  static void Fields(auto& self, auto& field) {
    field("openMine", self.openMine);
    field("gold", self.container);
    field("activeState", self.activeState);
    field("lockedState", self.lockedState);
  }

 private:
  void Appear();

  engine::Ref<UIButton> openMine;
  engine::Ref<GoldProgressContainer> container;
  engine::Ref<engine::Object> activeState, lockedState;
  std::shared_ptr<IMineContainerViewModel> viewModel = std::make_shared<MineContainerViewModel>();
  engine::Tween appearance;
  engine::Subscription offered;
};

}  // namespace Tovaru::Game
