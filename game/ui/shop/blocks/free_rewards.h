#pragma once
#include "game/meta/free_rewards/free_info.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/rewards/reward_item.h"

namespace Tovaru::Game {

// A gift as its card shows it. Only money has a picture and an amount.
class FreeRewardViewModel {
 public:
  explicit FreeRewardViewModel(const FreeBaseReward& reward) : reward(reward) {}

  Picture GetIcon() const;
  std::string GetRewardText() const;
  std::string GetTimerResetText() const;
  RewardItemParamState GetState() const;

 private:
  const FreeBaseReward& reward;
};

// A gift that waits, or the time until the next one.
class FreeBaseShopCardItem : public engine::Component, public IRewardItem {
 public:
  engine::Component& SceneComponent() override { return *this; }
  void Init(const Picture& picture, const std::string& text) override;
  void SetState(RewardItemParamState state) override { viewParam.Show(state); }

  virtual void Bind(FreeBaseReward& reward);
  virtual void Disable();
  void UpdateTimer() const;

  static void Fields(auto& self, auto& field) {
    field("viewParam", self.viewParam.states);
    field("icon", self.icon);
    field("rewardText", self.rewardText);
    field("timerText", self.timerText);
  }

 protected:
  void ApplyRewards() const;

  engine::Bag disp;

 private:
  StateObjects<RewardItemParamState> viewParam;
  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Label> rewardText, timerText;
  FreeBaseReward* freeReward = nullptr;
};

// Taken by a plain button, as the free and the pro gift are.
class FreeShopCardItem final : public FreeBaseShopCardItem {
 public:
  void Bind(FreeBaseReward& reward) override;

  static void Fields(auto& self, auto& field) {
    FreeBaseShopCardItem::Fields(self, field);
    field("take", self.freeButton);
  }

 private:
  engine::Ref<UIButton> freeButton;
};

// A card of the shop that gives something for a tap.
class FreeAdsShopCardItem final : public FreeBaseShopCardItem {
 public:
  void Bind(FreeBaseReward& reward) override;
  void Disable() override;

  static void Fields(auto& self, auto& field) {
    FreeBaseShopCardItem::Fields(self, field);
    field("take", self.adsButton);
  }

 private:
  engine::Ref<AdsButton> adsButton;
};

// Has a card for each kind of gift that it does not exclude, and renews the gifts while it is shown.
class FreeContainer final : public engine::Component {
 public:
  engine::Task<> InitAsync();
  void Disable();
  void OnFixedStep() override;

  static void Fields(auto& self, auto& field) {
    field("items", self.itemsRoot);
    field("excludeRewards", self.excludeRewards);
  }

 private:
  void WatchRewards();
  void UpdateSpawnedItems() const;

  engine::Ref<engine::Object> itemsRoot;
  std::vector<FreeRewardType> excludeRewards;
  std::map<FreeRewardType, engine::Ref<FreeBaseShopCardItem>> spawnedItems;
  FreeInfo* gifts = nullptr;  // while it is bound
  float updateTimeCache = 0;
  engine::CancelSource loading;
  engine::Subscription renewals;
  engine::Bag rewards;
};

}  // namespace Tovaru::Game
