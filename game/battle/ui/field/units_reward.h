#pragma once
#include "game/battle/flow/screen_containers.h"
#include "game/battle/ui/field/field_layer.h"
#include "game/battle/ui/field/reward_views.h"
#include "game/ui/kit/basics/simple_pool.h"

namespace Tovaru::Game {

// One stack: a line for each kind of reward in it. It rises and fades.
class UnitRewardItem final : public engine::Component, public IReleaseItem<UnitRewardItem> {
 public:
  struct Line {
    BattleRewardKind kind = BattleRewardKind::Soft;
    std::string text;
    Picture icon;  // none: that of its template
  };
  using Lines = std::vector<Line>;

  engine::Task<> Init() override;
  const engine::Event<UnitRewardItem&>& OnReleaseItem() const override { return faded; }
  void LocalRelease() override;
  void StartView(const Lines& lines);
  void SpawnDropReward(BattleRewardKind kind) const;  // its icon flies from here to its counter

  static void Fields(auto& self, auto& field) { field("canvasGroup", self.canvasGroup); }

 private:
  void PrepareInstances();

  engine::Ref<engine::ui::Group> canvasGroup;
  std::map<BattleRewardKind, engine::Ref<IRewardItem>> rewardInstances;
  engine::Tween sequence;
  engine::EventSource<UnitRewardItem&> faded;
};

// Shows what the battle pays at the place where it does. Stacks that wait for their turn come a second apart.
class UnitsRewardContainer final : public FieldLayer, public IUnitsRewardContainer {
 public:
  engine::Task<> InitAsync();
  void Disable();

  void CreateCanvasPositionItem(const BattleGains& gains, Vec2 point, bool isOrder);
  void CreateWorldPositionItem(const Earnings& currencies, Vec3 position, bool isOrder) override {
    CreateCanvasPositionItem(GainsOf(currencies), PointOver(position), isOrder);
  }
  void CreateWorldPositionItem(const std::vector<RewardPtr>& rewards, Vec3 position, bool isOrder) override {
    CreateCanvasPositionItem(GainsOf(rewards), PointOver(position), isOrder);
  }
  void CreatePropReward(const UnitPropertyKey& key, Vec3 position, bool isOrder) override;
  Vec2 WorldToScreenPoint(Vec3 position) const override { return PointOver(position); }

  void OnFrame() override;

  static void Fields(auto& self, auto& field) { field("containerTemplate", self.containerTemplate); }

 private:
  void Show(const UnitRewardItem::Lines& lines, Vec2 point);

  engine::Ref<UnitRewardItem> containerTemplate;
  std::optional<SimplePool<UnitRewardItem>> simplePool;
  std::deque<std::function<void()>> orders;
  float orderTime = 0;
  engine::Subscription offer;
};

}  // namespace Tovaru::Game
