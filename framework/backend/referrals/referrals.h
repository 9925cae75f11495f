#pragma once
#include "engine/core/task.h"
#include "engine/data/fields.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Adapters {
class IAnalyticsAdapter;
}

namespace Tovaru::Referrals {

struct ReferralsParameters {
  std::string Url;
  double InviteReward = 0;   // hard currency for one install
  int64_t ReloadPeriod = 0;  // seconds for which a list of installs is reused

  static void Fields(auto& self, auto& field) {
    field("url", self.Url);
    field("invite_reward", self.InviteReward, {.required = true, .min = 0});
    field("reload_period", self.ReloadPeriod);
  }
};

// One install through the player's link.
struct RewardedItem {
  std::string InstallerId, InstallationId;
  int64_t InstallTimestamp = 0;  // Unix seconds
  bool RewardTaken = false;

  void Take() { RewardTaken = true; }
  void Validate(const RewardedItem& other);  // takes over what is newly known of the same installation

  static void Fields(auto& self, auto& field) {
    field("installer_id", self.InstallerId);
    field("install_timestamp", self.InstallTimestamp);
    field("installation_id", self.InstallationId);
    field("status", self.RewardTaken);
  }
};

struct RewardTakeAnswer {
  int32_t rewardCount = 0;
  std::vector<RewardedItem> rewards;

  static void Fields(auto& self, auto& field) {
    field("reward_count", self.rewardCount);
    field("rewards", self.rewards);
  }
};

struct RewardInformation {
  std::vector<RewardedItem> rewardedItems;
  std::vector<int64_t> clickTimestamps;

  int32_t NotTakenCount() const;
  void Validate(const RewardTakeAnswer& answer);
};

// Friends whom the player has invited with his link. Whoever takes a reward pays it: CalculateReward says how
// much.
class IReferralsModule : public engine::Referable {
 public:
  template <class T>
  using Answer = engine::Task<AsyncResultOf<T>>;
  using Rewards = std::shared_ptr<RewardInformation>;

  explicit IReferralsModule(ReferralsParameters parameters) : parameters(std::move(parameters)) {}

  const std::string& ConnectionLink() const { return link; }
  bool HasConnectionLink() const { return !link.empty(); }
  double InviteReward() const { return parameters.InviteReward; }
  double CalculateReward(int32_t rewardCount) const { return std::max(0.0, InviteReward() * rewardCount); }

  // What is cached is there at once.
  virtual Answer<std::string> LoadLink(std::string playerId) = 0;
  virtual Answer<Rewards> LoadRewardInformation(std::string playerId) = 0;
  // Asked again for the same deal, the server gives the same answer: else it is lost with a connection.
  virtual Answer<RewardTakeAnswer> TakeReward(std::string playerId, std::string installationId,
                                              std::string deal) = 0;

  void OnGameConnected(GameCore::Adapters::IAnalyticsAdapter* adapter) { analytics = adapter; }
  engine::Json ToJson() const;
  void FromJson(const engine::Json& saved);

 protected:
  void CountInvitedFriend();

  const ReferralsParameters parameters;
  std::string link;

 private:
  int32_t invitedFriendsCount = 0;
  GameCore::Adapters::IAnalyticsAdapter* analytics = nullptr;
};

// Talks to the referral server. That proves its answers with the marker, a word that both know.
class ReferralsModule final : public IReferralsModule {
 public:
  ReferralsModule(ReferralsParameters parameters, std::string secret, std::string marker);

  Answer<std::string> LoadLink(std::string playerId) override;
  Answer<Rewards> LoadRewardInformation(std::string playerId) override;
  Answer<RewardTakeAnswer> TakeReward(std::string playerId, std::string installationId,
                                      std::string deal) override;

 private:
  std::string server, secret, marker;
  Rewards rewardInformation;
  int64_t rewardInfoLoadTime = 0;
};

// Makes its answers up, for work on the screens.
class ReferralsModuleMock final : public IReferralsModule {
 public:
  using IReferralsModule::IReferralsModule;

  Answer<std::string> LoadLink(std::string playerId) override;
  Answer<Rewards> LoadRewardInformation(std::string playerId) override;
  Answer<RewardTakeAnswer> TakeReward(std::string playerId, std::string installationId,
                                      std::string deal) override;
};

}  // namespace Tovaru::Referrals
