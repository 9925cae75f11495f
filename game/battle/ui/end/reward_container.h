/*
 * Declares the list of battle earnings and the switch for its ads item. Init comes first and
 * decides whether the ads container is shown; SetStateAdsRewardsItem then changes the look of what
 * is there. The container keeps the items it has borrowed, and their click subscriptions, until
 * the next Init.
 */
#pragma once
#include "game/battle/ui/field/reward_views.h"
#include "game/ui/kit/widgets/tips.h"

namespace Tovaru::Game {

// The list of what a battle has earned: currencies, those of skills, chests by tier, and what the reward
// button would add.
class RewardContainer final : public engine::Component {
 public:
  void Init(const BattleResultInfo& earned, engine::Ref<TipsAnimationContainer> tips);
  // Invisible hides the whole container, but no other state brings it back; that happens in Init.
  void SetStateAdsRewardsItem(RewardItemParamState state) const {
    if (state == RewardItemParamState::Invisible) adsContainer->SetActive(false);
    if (rewardAdsItem) rewardAdsItem->SetState(state);
  }

  static void Fields(auto& self, auto& field) {
    field("rootItems", self.rootItems);
    field("rewardAdsItem", self.rewardAdsItem, {.optional = true});
    field("adsContainer", self.adsContainer);
    field("ignoredCurrencies", self.ignoredCurrencies);
    field("chestEntities", self.chestEntities, {.required = true});
  }

 private:
  void ClearItems();
  void ShowAdsReward(const Earnings& offered) const;
  void ShowCurrencies(const Earnings& earned, EndBattleRewardType type,
                      engine::Ref<TipsAnimationContainer> tips);
  void ShowChests(const BattleResultInfo::Chests& chests);
  IRewardItem* CreateItem(EndBattleRewardType type);

  engine::Ref<engine::Object> rootItems, adsContainer;
  engine::Ref<RewardAdsItem> rewardAdsItem;
  // Left out of the battle and skill currencies; the ads item does not consult this list.
  std::vector<CurrencyType> ignoredCurrencies;
  std::vector<ChestEntity> chestEntities;
  // What CreateItem has handed out and ClearItems must give back.
  std::vector<engine::Ref<IRewardItem>> items;
  LazyInject<BattleRewardViews> views;
  engine::Bag clicks;
};

}  // namespace Tovaru::Game
