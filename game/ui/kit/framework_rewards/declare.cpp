/*
 * Registers the reward view among the engine's component types, under the name given as a string.
 */
#include "game/ui/kit/framework_rewards/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/framework_rewards/framework_reward_view.h"

namespace Tovaru::Game {

void DeclareFrameworkRewardViews() {
  engine::The<engine::ComponentTypes>().Add<FrameworkRewardView>("FrameworkRewardView");
}

}  // namespace Tovaru::Game
