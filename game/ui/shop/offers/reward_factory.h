#pragma once
#include "game/meta/view_config/shop_view_config.h"
#include "game/ui/shop/offers/reward_views.h"

namespace Tovaru::Game {

// Hands out a view for each reward of an offer. Views are never destroyed, only hidden and used again.
class OfferRewardFactory : public engine::Component {
 public:
  void ReleaseAllRewards();
  // Behind those handed out before. None for a reward that it has no view for.
  BaseOfferRewardItem* GetRewardController(const BaseReward& reward);

  static void Fields(auto& self, auto& field) {
    field("parentToSpawn", self.parentToSpawn);
    field("templates", self.templates);
  }

 protected:
  virtual BaseOfferRewardItem* CategoryUpgrade(const CategoryUpgradeReward& reward) {
    return Show<CategoryUpgradeOfferRewardItem>(reward);
  }
  virtual BaseOfferRewardItem* Hero(const HeroReward& reward) { return Show<HeroOfferRewardItem>(reward); }

  template <class View, class Reward>
  View* Show(const Reward& reward) {
    auto* view = dynamic_cast<View*>(GetItem(View::kType));
    if (view) view->Init(reward);
    return view;
  }

 private:
  BaseOfferRewardItem* GetItem(RewardType type);

  engine::Ref<engine::Object> parentToSpawn;
  std::vector<Shop::UI::ItemTemplateConfig<RewardType>> templates;
  std::vector<engine::Ref<BaseOfferRewardItem>> spawnedList;
};

// For offers that hold a group of properties and a hero together: one tile for each.
class BoomCrossbowOfferRewardFactory final : public OfferRewardFactory {
 protected:
  BaseOfferRewardItem* CategoryUpgrade(const CategoryUpgradeReward& reward) override {
    return Show<CategoryUpgradeOneIconOfferRewardItem>(reward);
  }
  BaseOfferRewardItem* Hero(const HeroReward& reward) override {
    return Show<HeroOfferWithCountNoSkillRewardItem>(reward);
  }
};

}  // namespace Tovaru::Game
