#pragma once
#include "game/battle/ui/field/reward_panel.h"
#include "game/battle/ui/field/units_reward.h"
#include "game/ui/kit/basics/tutorial_target.h"

namespace Tovaru::Game {

class ITimeManager;

// Where a bubble's two hops end. They are the longer the farther it is from the magnet, and never lead past
// it.
std::array<Vec2, 2> HopsTowards(Vec2 start, Vec2 magnet);

// A bubble of money that waits for a tap. It ends itself when its whole seconds are over. Those of a pause do
// not count: nobody can tap it then.
class TapRewardItem final : public engine::Component, public ITutorialTarget {
 public:
  void Init(const TapChanceData& drop, std::function<void()> onTap);
  void StartJumpAnimation(Vec2 magnet);  // in its parent's terms
  void StopTimer();                      // it stays until it is tapped, and lands also in a pause
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("button", self.button);
  }

 private:
  engine::Ref<engine::ui::Image> icon;
  engine::Ref<UIButton> button;
  std::optional<float> secondsLeft;
  engine::Tween jump;
  LazyInject<ITimeManager> time;
};

// What enemies drop. Only a tap pays it.
class TapRewardContainer final : public FieldLayer, public ITapRewardContainer, public ITutorialTarget {
 public:
  void Init();
  void Disable();  // the bubbles go unpaid

  void CreateTapItem(const TapChanceData& drop, Vec3 position) override;
  void SetLastRewardPosition(Vec2 position) override { lastRewardPos = position; }
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;  // makes a bubble when there is none

  static void Fields(auto& self, auto& field) {
    field("magnetPoint", self.magnetPoint);
    field("template", self.pattern);
    field("rewardContainer", self.rewardContainer);
    field("rewardPanel", self.rewardPanel);
  }

 private:
  void SetReward(const TapChanceData& drop, engine::Ref<TapRewardItem> item);
  void ForgetEnded();

  engine::Ref<engine::Object> magnetPoint;
  engine::Ref<TapRewardItem> pattern;
  engine::Ref<UnitsRewardContainer> rewardContainer;
  engine::Ref<RewardPanel> rewardPanel;
  std::vector<engine::Ref<TapRewardItem>> tapItems;
  Vec2 lastRewardPos{20, 20};
  engine::Subscription offer;
};

}  // namespace Tovaru::Game
