#pragma once
#include "foundation/base/object_pool.h"
#include "game/ui/kit/rewards/chest_card.h"

namespace engine::ui {
class GridLayout;
}

namespace Tovaru::Game {

// The cards that have come out of a chest. The more there are, the smaller they lie. All moves in real time.
class ChestRewardsContainer final : public engine::Component {
 public:
  void Init(size_t expectedCards);  // takes the cards off the table
  void Dispose();
  ChestRewardItem& AddRewardItem(const RewardChestData& data);
  void FlyIn(const ChestRewardItem& card, float delay);  // out of the chest
  bool IsPlaying() const;
  void ForceComplete();

  static void Fields(auto& self, auto& field) {
    field("table", self.table);
    field("template", self.pattern);
    field("startPos", self.startPos);
  }

 private:
  ChestRewardItem* CreateRewardItem();
  void MoveUpFrom(std::span<const engine::Vec2> places);

  engine::Ref<engine::ui::GridLayout> table;
  engine::Ref<ChestRewardItem> pattern;
  engine::Ref<engine::Object> startPos;
  ObjectPool<ChestRewardItem> pool{{.create = [this] { return CreateRewardItem(); }}};
  std::vector<engine::Ref<ChestRewardItem>> rewardItems;
  std::vector<engine::Tween> flights;
};

}  // namespace Tovaru::Game
