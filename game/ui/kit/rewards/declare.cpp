/*
 * Registers the reward components with the engine, each under a name.
 */
#include "game/ui/kit/rewards/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/kit/rewards/chest_card.h"
#include "game/ui/kit/rewards/chest_info_rows.h"
#include "game/ui/kit/rewards/late_rewards_alert.h"
#include "game/ui/kit/rewards/quest_reward_item.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

// The names are plain strings, so renaming a class does not change them. ChestCardFace is abstract
// and is not added, only its three final faces are. RewardItem is added beside RewardTipsItem,
// which derives from it, because it also serves as a component by itself.
void DeclareRewardViews() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<QuestRewardItem>("QuestRewardItem");
  types.Add<RewardItem>("RewardItem");
  types.Add<RewardAwardsController>("RewardAwardsController");
  types.Add<RewardTipsItem>("RewardTipsItem");
  types.Add<RewardAdsItem>("RewardAdsItem");
  types.Add<ChestRewardItem>("ChestRewardItem");
  types.Add<HeroRewardChestContainer>("HeroRewardChestContainer");
  types.Add<CurrencyRewardChestContainer>("CurrencyRewardChestContainer");
  types.Add<CastleSkinRewardChestContainer>("CastleSkinRewardChestContainer");
  types.Add<ChestInfoCardController>("ChestInfoCardController");
  types.Add<ChestInfoResourceController>("ChestInfoResourceController");
}

}  // namespace Tovaru::Game
