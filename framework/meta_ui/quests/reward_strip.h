#pragma once
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "framework/meta_ui/rewards/reward_controllers.h"

namespace Tovaru::GameCore::Features::Quests {

// Darkens the start of a strip that has been scrolled away from it.
class QuestsRewardsShadowController final : public engine::Component {
 public:
  void ResetView();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("rewardsScroll", self.rewardsScroll);
    field("scrollShadow", self.scrollShadow);
  }

 private:
  engine::Ref<engine::ui::ScrollView> rewardsScroll;
  engine::Ref<engine::ui::Image> scrollShadow;
  engine::Tween fade;
  bool isShaded = false;
};

// What a quest or a chest holds. It takes the place of the texts beside the chest: for a moment when the list
// appears, and after a tap on the chest until the next touch.
class QuestsRewardsController final : public engine::Component {
 public:
  // Only what has not been reached yet can be peeked at.
  void SetData(const Rewards::RewardSet& rewards, bool isTaken, std::function<bool()> isReached);
  void StartShowAnimation();
  void StopAnimations();
  void ResetView();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("rewardsFade", self.rewardsFade);
    field("rightContainerFade", self.rightContainerFade);
    field("shadowController", self.shadowController);
    field("rewardsRoot", self.rewardsRoot);
    field("showRewardsButton", self.showRewardsButton);
    field("startTime", self.startTime, {.min = 0});
    field("time", self.time, {.min = 0});
    field("ease", self.ease);
  }

 private:
  using View = engine::Ref<Rewards::BaseRewardController>;
  void ShowRewards(const Rewards::RewardSet& rewards);
  Rewards::BaseRewardController& TakeView(const std::string& type, const std::string& address);
  void Peek();
  void EndPeek();
  void ShowAtOnce(bool on);
  void FadeTo(bool on);

  engine::Ref<engine::ui::Group> rewardsFade, rightContainerFade;
  engine::Ref<QuestsRewardsShadowController> shadowController;
  engine::Ref<engine::Object> rewardsRoot;
  engine::Ref<engine::ui::Button> showRewardsButton;
  float startTime = 1.3f, time = 0.2f;
  engine::Ease ease = engine::Ease::OutQuad;

  std::function<bool()> isReached;
  bool isTaken = false, isPeeking = false;
  std::vector<View> shown;
  std::map<std::string, std::vector<View>> spare;  // by the type of their reward
  engine::Tween fade, showing;
  engine::Subscription nextTouch, touchEnd;
};

}  // namespace Tovaru::GameCore::Features::Quests
