#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/meta/rewards/rewards_feature.h"

namespace Tovaru::GameCore::Features::Rewards {

// Switches the ornaments around a reward on and off together.
class DecorController : public engine::Component {
 public:
  virtual void SetDecorationsActive(bool isActive);

  static void Fields(auto& self, auto& field) { field("decorations", self.decorations); }

 private:
  std::vector<engine::Ref<engine::Object>> decorations;
};

// Shows one reward.
class BaseRewardController : public engine::Component {
 public:
  virtual void SetReward(std::shared_ptr<const IReward> shown, const RewardViewConfig& config);
  const IReward* Reward() const { return reward.get(); }
  const RewardViewConfig& ViewConfig() const { return viewConfig; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("questionButton", self.questionButton, {.optional = true});
    field("questionMarkGraphics", self.questionMarkGraphics, {.optional = true});
    field("decorController", self.decorController, {.optional = true});
  }

 protected:
  virtual void UpdateView();
  virtual void ProcessQuestionButtonClick() {}

 private:
  engine::Ref<engine::ui::Button> questionButton;
  engine::Ref<engine::Object> questionMarkGraphics;
  engine::Ref<DecorController> decorController;
  std::shared_ptr<const IReward> reward;
  RewardViewConfig viewConfig;
};

// A reward that is an amount.
class NumericRewardController : public BaseRewardController {
 public:
  static void Fields(auto& self, auto& field) {
    BaseRewardController::Fields(self, field);
    field("countLabel", self.countLabel);
  }

 protected:
  void UpdateView() override;
  engine::Ref<engine::ui::Label> countLabel;
};

// A reward that is one of several things: the icon with its id is shown.
class IdRewardController : public BaseRewardController {
 public:
  static void Fields(auto& self, auto& field) {
    BaseRewardController::Fields(self, field);
    field("icons", self.icons);
  }

 protected:
  void UpdateView() override;

 private:
  std::vector<engine::Ref<engine::Object>> icons;  // by id
};

// A view below the parent for each reward that has one of this type.
void SpawnRewardViews(const RewardSet& rewards, std::string_view viewType, engine::Object& parent);

void DeclareRewards();

}  // namespace Tovaru::GameCore::Features::Rewards
