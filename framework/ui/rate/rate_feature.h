/*
 * Lets the game ask a player for a rating and says what came of it. The settings name the pictures
 * and the parameter file, the parameters hold the thresholds and the reward, and a small saved
 * state remembers the answer, the postponement and the payment. TryToOpenRate is the way in from
 * outside, and its status tells the caller which condition held the question back. Whether a
 * reward is due depends on both the parameters and the saved state.
 */
#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/native_utils.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/time/moment.h"

namespace Tovaru::GameCore::Features::Rate {

struct RateFeatureConfig {
  AddressableSprites::AddressableSprite bgSprite, gameSprite, likeButtonSprite, rewardSprite;
  std::string paramsFileName = "rt_defaults.json";

  // Self is deduced, so the same list serves const and non-const objects.
  static void Fields(auto& self, auto& field) {
    field("bgSprite", self.bgSprite);
    field("gameSprite", self.gameSprite);
    field("likeButtonSprite", self.likeButtonSprite);
    field("rewardSprite", self.rewardSprite);
    field("paramsFileName", self.paramsFileName);
  }
};

// Times are seconds.
struct RateParams {
  double RateRewardCount = 0;
  int64_t MinSessionTime = 0, MinOnlineTime = 0, MinSessionsCount = 0;
  int64_t LateMinSpan = 0;  // after a postponement
  bool EnableInAppReview = false, EnableReward = false, ForceShowRate = false, IgnoreRewardedCheck = false;

  static void Fields(auto& self, auto& field) {
    field("min_session_time", self.MinSessionTime);
    field("min_online_time", self.MinOnlineTime);
    field("min_sessions_count", self.MinSessionsCount);
    field("late_min_span", self.LateMinSpan);
    field("enable_in_app_review", self.EnableInAppReview);
    field("enable_reward", self.EnableReward);
    // The requirement is worked out from EnableReward when this line runs, so enable_reward has to
    // be visited first. A count below 0 is outside the permitted range.
    field("rate_reward_count", self.RateRewardCount, {.required = self.EnableReward, .min = 0});
    field("force_show_rate", self.ForceShowRate);
    field("ignore_rewarded_check", self.IgnoreRewardedCheck);
  }
};

// Only ShowingAlert means that the question is being shown. The other values are reasons for a
// refusal.
enum class RateRequestStatus : int32_t {
  GameNotConnected,
  DisabledInPelx,
  NotEnoughSessionTime,
  NotEnoughTimeAfterResume,
  NotEnoughOnlineTime,
  NotEnoughSessionsCount,
  NotEnoughTimePassedAfterPreviousRate,
  AlreadyRated,
  ShowingAlert,
};

// The platform's own review, or the page in the store where it has none. The feature always takes the page.
void RequestInAppReview(const RateData& store);

// Asks a player who has played enough whether he likes the game, and then for a review.
class RateFeature final : public Feature, public ICoreSaveable {
 public:
  explicit RateFeature(RateFeatureConfig config = {})
      : Feature(FeatureDependencyType::Rate, "Rate Feature"), config(std::move(config)) {}

  const RateFeatureConfig& Config() const { return config; }
  bool IsRatingEnabledOnPELX() const;
  RateRequestStatus TryToOpenRate();  // at any good moment; it says why not

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "rt"; }
  engine::Json GenerateSaveData() const override { return engine::Write(state); }
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  static constexpr int64_t kNever = -1;
  struct State {
    int64_t RateDate = 0;          // Unix seconds of the answer
    Chronometer::Moment LateDate;  // of the postponement
    bool Rewarded = false;

    // These short names are the keys in the player's save. If one is renamed, the value in older
    // saves is no longer found under it.
    static void Fields(auto& self, auto& field) {
      field("rtdt", self.RateDate);
      field("ltdt", self.LateDate);
      field("rwrdd", self.Rewarded);
    }
  };

  RateRequestStatus CheckGates() const;
  // With the reward enabled, a player who was already paid gets false, unless IgnoreRewardedCheck
  // is set. With the reward disabled, that flag changes nothing.
  bool GetCanTakeReward() const {
    return params.EnableReward && (params.IgnoreRewardedCheck || !state.Rewarded);
  }
  void Continue();
  void TakeReward();
  void AskForReview();
  void OnRateApp(bool isGood);
  void Postpone();
  void Record(int64_t rateDate, int64_t lateDate, bool isGood);

  RateFeatureConfig config;
  RateParams params;
  // Both dates start at -1 in place of the default 0 of RateDate, so a new player has neither
  // answered nor postponed.
  State state{kNever, kNever};
};

void DeclareRate();

}  // namespace Tovaru::GameCore::Features::Rate
