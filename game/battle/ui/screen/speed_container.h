#pragma once
#include "engine/ui/label.h"
#include "foundation/base/di.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

class BattleState;

// Steps through the speeds of a battle. Where the double speed is sold as time, the choice is remembered.
class BattleSpeedContainer final : public engine::Component, public ITutorialTarget {
 public:
  void Init(engine::Bag& disp);  // of its screen
  void SetIndex(int32_t index);  // only what it shows
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("text", self.text);
    field("battleSpeedKey", self.battleSpeedKey, {.required = true});
    field("speedActiveContainers", self.speedActiveContainers);
    field("speedInactiveContainers", self.speedInactiveContainers);
  }

 private:
  void Press();
  void ChangeSpeedToNextIndex();
  void UpdateView() const;

  engine::Ref<UIButton> button;
  engine::Ref<engine::ui::Label> text;
  std::string battleSpeedKey;
  std::vector<engine::Ref<engine::Object>> speedActiveContainers, speedInactiveContainers;
  int32_t speedIndex = 0;
  LazyInject<BattleState> state;
};

}  // namespace Tovaru::Game
