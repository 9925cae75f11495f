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

  static void Fields(auto& self, auto& field) {
    field("kind", self.typeOfBattlePass);
    field("inactiveState", self.inactiveState);
    field("activeState", self.activeState);
    field("progress", self.activeProgressSlider);
    field("timerText", self.timerText, {.optional = true});
    field("button", self.button);
    field("counter", self.counterContainer);
    field("counterText", self.counterText);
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

  static void Fields(auto& self, auto& field) {
    field("bigBattlePass", self.bigBattlePass);
    field("battlePass", self.battlePass);
    field("goldBattlePass", self.goldBattlePass);
  }

 private:
  void ShowRunning() const;

  engine::Ref<BattlePassButtonController> bigBattlePass, battlePass, goldBattlePass;
};

// By how much the player's gold is multiplied, and for how long. Not shown without any bonus.
class GoldBonusController final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  static bool ExplainMadness();  // once for each gold madness; true when its window opens

  static void Fields(auto& self, auto& field) {
    field("defaultState", self.defaultState);
    field("goldMadnessState", self.goldMadnessState);
    field("factorText", self.factorText);
    field("timerText", self.timerText);
    field("timerContainer", self.timerContainer);
    field("button", self.button);
  }

 private:
  void UpdateView() const;

  engine::Ref<engine::Object> defaultState, goldMadnessState, timerContainer;
  engine::Ref<engine::ui::Label> factorText, timerText;
  engine::Ref<UIButton> button;
};

}  // namespace Tovaru::Game
