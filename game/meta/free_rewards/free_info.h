#pragma once
#include "game/core/saved_state.h"
#include "game/meta/free_rewards/free_reward.h"

namespace Tovaru::Game {

// The shop's free slots, one of each type. Each holds a gift drawn from its list, and gets a new one a while
// after that was taken.
class FreeInfo final : public StateOf<FreeInfo, BaseSubState> {
 public:
  using Slots = engine::ReactiveMap<FreeRewardType, FreeBaseReward*>;

  explicit FreeInfo(const FreeShopConfig& config);
  std::string Key() const override { return "free_itms"; }

  const Slots& ActiveRewards() const { return slots; }
  const engine::Event<FreeBaseReward&>& OnUpdate() const { return updated; }  // it leaves or enters a slot
  void Execute();  // fills and renews the slots; those who show them call it about once a second

  static void Fields(auto& self, auto& field) { field("arr", self.saved); }

 protected:
  void AfterRead() override;
  void BeforeWrite() override;

 private:
  struct SavedReward {
    std::string id;
    engine::Json item;

    static void Fields(auto& self, auto& field) {
      field("id", self.id);
      field("free_itm", self.item);
    }
  };
  void Draw(FreeRewardType type);

  std::map<FreeRewardType, std::deque<FreeBaseReward>> rewardsByType;  // only types that have any
  Slots slots;
  ById<SavedReward> saved;
  engine::EventSource<FreeBaseReward&> updated;
};

}  // namespace Tovaru::Game
