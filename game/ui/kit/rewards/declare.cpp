#include "game/ui/kit/rewards/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/rewards/quest_reward_item.h"

namespace Tovaru::Game {

void DeclareRewardViews() { engine::The<engine::ComponentTypes>().Add<QuestRewardItem>("QuestRewardItem"); }

}  // namespace Tovaru::Game
