#pragma once
#include "game/core/configs/shop_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

using PlayerStatus::StatusType;

// What the next tier takes, and how much of it the player has.
struct StatusRequirements {
  StatusType statusType{};
  StatusRequirementsType type{};
  double spent = 0;  // crystals in all, or the dollars of the largest purchase
  double needed = 0;

  bool IsRequirementsReached() const { return spent >= needed; }
};

// The tier that the player has reached by spending, and the time until its next reward.
class StatusInfo final : public StateOf<StatusInfo, BaseSubState>, public IOfflineStateTick {
 public:
  explicit StatusInfo(const ShopConfig& config) : config(config) {}
  std::string Key() const override { return "status"; }

  StatusType CurrentStatus() const { return status; }
  const StatusItemData* CurrentItem() const { return config.GetStatusItem(status); }  // or none
  std::optional<StatusRequirements> Requirements() const;           // none when there is no next tier
  double RewardTimer() const { return rewardTimer; }                // seconds; 0 or less: the reward is there
  bool IsRequiredShowAlert() const { return isRequiredShowAlert; }  // a promotion waits to be shown
  const engine::Event<StatusType>& StatusChanged() const { return changed; }  // also for mere progress

  // Counts only when the next tier asks for this kind. True when it has promoted the player.
  bool NoteSpending(StatusRequirementsType kind, double amount);
  void OverrideStatus(StatusType next);
  void OnTakeReward();
  void OnShowAlert() { isRequiredShowAlert = false; }
  void Tick(float seconds) {
    if (rewardTimer > 0) rewardTimer -= seconds;
  }
  void OfflineTick(float timeOffline) override { Tick(timeOffline); }

  static void Fields(auto& self, auto& field) {
    field("rwrd_tmr", self.rewardTimer);
    field("sts_tp", self.status);
    field("is_shw_alrt", self.isRequiredShowAlert);
    if (self.status < StatusType::Diamond) field("sts_rqrmnt", self.progress);
  }

 private:
  struct Progress {
    double spent = 0;

    static void Fields(auto& self, auto& field) { field("sts_rqrmnt_spnd", self.spent); }
  };
  bool CheckRequirements();

  const ShopConfig& config;
  StatusType status = StatusType::None;
  Progress progress;
  double rewardTimer = 0;
  bool isRequiredShowAlert = false;
  engine::EventSource<StatusType> changed;
};

}  // namespace Tovaru::Game
