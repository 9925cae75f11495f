/*
 * Draws a reward on a screen of the framework: the base class draws it first, then a reward that
 * wraps one of the game's own gets its count text and icon from the wrapped one.
 */
#pragma once
#include "framework/meta_ui/rewards/reward_controllers.h"
#include "framework/ui/widgets/sprite_views.h"
#include "game/meta/rewards/framework_rewards.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

// Any of the game's rewards on a screen of the framework.
class FrameworkRewardView final : public GameCore::Features::Rewards::NumericRewardController {
 public:
  static void Fields(auto& self, auto& field) {
    NumericRewardController::Fields(self, field);
    field("icon", self.icon);
  }

 private:
  void UpdateView() override {
    BaseRewardController::UpdateView();
    const auto* own = dynamic_cast<const FrameworkReward*>(Reward());
    // Other rewards, or none at all, keep what the base class has drawn.
    if (!own) return;
    countLabel->SetText(BaseRewardExtension::GetAmountFormat(own->reward.get()));
    icon->SetSprite(BaseRewardExtension::GetSpriteRewardIcon(own->reward.get())).Forget();
  }

  engine::Ref<GameCore::AddressableSpriteView> icon;
};

}  // namespace Tovaru::Game
