#pragma once
#include "game/battle/flow/screen_containers.h"
#include "game/battle/ui/field/reward_views.h"

namespace Tovaru::Game {

// The place of one cell in the panel. The cell slides in, counts up to the new total, and goes.
class ContainerReward final : public engine::Component {
 public:
  void Hold(IRewardItem* next);  // hidden; with none it is empty
  IRewardItem* Cell() const { return cell.Get(); }
  void ShowGain(double amount, double total);

  static void Fields(auto& self, auto& field) {
    field("startPosition", self.startPosition);
    field("endPosition", self.endPosition);
  }

 private:
  void ShowValue(double value);
  void Hide();

  engine::Ref<engine::Object> startPosition, endPosition;
  engine::Ref<IRewardItem> cell;
  double endValue = 0, currentValue = 0;
  engine::Tween move, view;
};

// At the side of the battle's screen: how much the player has of what he has just gained.
class RewardPanel final : public engine::Component, public IRewardPanel {
 public:
  void Init();
  void Disable();  // gives its cells back

  void UpdateViewItems(const BattleGains& gains, Vec2 from);
  void StartView(const Earnings& currencies, Vec2 from) override {
    UpdateViewItems(GainsOf(currencies), from);
  }
  void StartView(const std::vector<RewardPtr>& rewards, Vec2 from) override {
    UpdateViewItems(GainsOf(rewards), from);
  }

  static void Fields(auto& self, auto& field) { field("containerTemplate", self.containerTemplate); }

 private:
  engine::Ref<ContainerReward> containerTemplate;
  std::map<BattleRewardKind, engine::Ref<ContainerReward>> containers;
  LazyInject<BattleRewardViews> views;
  engine::Subscription offer;
};

}  // namespace Tovaru::Game
