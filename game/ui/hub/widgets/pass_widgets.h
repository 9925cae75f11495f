#pragma once
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/core/configs/common.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/pages/home_widget.h"

namespace Tovaru::GameCore::Features::BattlePass {
class IBattlePassInstance;
}

namespace Tovaru::Game {

// The running battle pass of one kind: how far the player is, what waits for him and how long it lasts.
class BattlePassButtonController final : public engine::Component {
 public:
  void Init(engine::Bag& disp);
  void UpdateData();
  void OnFrame() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("kind", self.typeOfBattlePass);
    field("inactiveState", self.inactiveState, {.required = true});
    field("activeState", self.activeState, {.required = true});
    field("progress", self.activeProgressSlider, {.required = true});
    field("timerText", self.timerText);
    field("button", self.button, {.required = true});
    field("counter", self.counterContainer, {.required = true});
    field("counterText", self.counterText, {.required = true});
  }

 private:
  GameCore::Features::BattlePass::IBattlePassInstance* Instance() const;  // or none
  void ShowActualBattlePass() const;

  TypeOfBattlePass typeOfBattlePass = TypeOfBattlePass::Base;
  engine::Ref<engine::Object> inactiveState, activeState, counterContainer;
  engine::Ref<engine::ui::Slider> activeProgressSlider;
  engine::Ref<engine::ui::Label> timerText, counterText;
  engine::Ref<UIButton> button;
  std::optional<int32_t> passId;
};

// One large button, or two small ones during gold madness. None in a game without battle passes.
class BattlePassButtons final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("bigBattlePass", self.bigBattlePass, {.required = true});
    field("battlePass", self.battlePass, {.required = true});
    field("goldBattlePass", self.goldBattlePass, {.required = true});
  }

 private:
  engine::Ref<BattlePassButtonController> bigBattlePass, battlePass, goldBattlePass;
};

// By how much the player's gold is multiplied, and for how long. Not shown without any bonus.
class GoldBonusController final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  static bool ExplainMadness();  // once for each gold madness; true when its window opens

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("defaultState", self.defaultState, {.required = true});
    field("goldMadnessState", self.goldMadnessState, {.required = true});
    field("factorText", self.factorText, {.required = true});
    field("timerText", self.timerText, {.required = true});
    field("timerContainer", self.timerContainer, {.required = true});
    field("button", self.button, {.required = true});
  }

 private:
  void OnSecondPassed() const;

  engine::Ref<engine::Object> defaultState, goldMadnessState, timerContainer;
  engine::Ref<engine::ui::Label> factorText, timerText;
  engine::Ref<UIButton> button;
};

}  // namespace Tovaru::Game
