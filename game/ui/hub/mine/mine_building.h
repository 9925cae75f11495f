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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("text", self.text, {.required = true});
    field("bar", self.bar, {.required = true});
    field("processState", self.processState);
    field("completeState", self.completeState);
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("openMine", self.openMine, {.required = true});
    field("gold", self.container, {.required = true});
    field("activeState", self.activeState, {.required = true});
    field("lockedState", self.lockedState, {.required = true});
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
