#pragma once
#include "foundation/adapters/game_adapter.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/meta/daily_login/daily_login_config.h"

namespace Tovaru::GameCore::Features::DailyLogin {

// A calendar with a reward for each day since the game started it. Its days are those of the game's total
// time, not dates.
class DailyLoginFeature final : public Feature, public ICoreSaveable {
 public:
  explicit DailyLoginFeature(DailyLoginFeatureConfig config = {})
      : Feature(FeatureDependencyType::DailyLogin, "DailyLogin Feature"), featureConfig(std::move(config)) {}

  const DailyLoginConfig& Config() const { return config; }
  const DailyLoginViewConfig& ViewConfig() const { return featureConfig.viewConfig; }
  const RewardItemView* GetRewardViewByType(int32_t type) const;  // or none
  void ApplyConfigurationPatch(const engine::Json& node);         // a text that holds a whole file

  // ---- The calendar ----
  // The one that was started last; none before, and when the file no longer lists it.
  const DailyLoginElementConfig* CurrentElementConfig() const;
  bool IsDailyLoginActive() const;  // it has time and rewards left
  // From the second day after the end of the last one, or the next day at the latest once that is not listed.
  bool CanDailyLoginTrigger() const;
  void TriggerDailyLogin(int32_t id);

  int32_t CurrentDay() const;  // from 1
  int64_t SecondsToNextDay() const;
  int64_t SecondsToNextReward() const;  // after its last one, to the first of the next calendar
  int64_t SecondsToEnd() const;

  // ---- Its rewards ----
  const std::map<int32_t, bool>& TakedRewards() const { return state.taken; }  // true: the day's main one
  bool CheckRewardTaken(int32_t day) const { return state.taken.contains(day); }
  bool CheckCanTakeReward(int32_t day) const;
  int32_t CountUntakenDays() const;  // today and the missed ones, within its duration; 0 without a calendar
  const DailyLoginReward* RewardOf(int32_t day) const;  // what was taken, or else would be; or none
  bool TakeReward(int32_t day, bool forAds);            // once, and only of a day that is reached
  const engine::Event<>& OnTakeReward() const { return taken; }
  engine::Task<AsyncResult> ShowAds();

  // ---- For debugging; both are saved ----
  void OverrideCurrentDay(int32_t day);  // -1: the real one again
  void SubstractSeconds(int64_t seconds) { state.substractedSeconds = seconds; }

  std::vector<FeatureDependencyType> DependencyMask() const override;

  std::string SaveKey() const override { return "daily_login"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;
  void SaveNotFound() override { state = {}; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  static constexpr int32_t kNone = -1;

  struct State {
    int32_t id = kNone;
    int32_t startDay = kNone, finishedDay = kNone;  // counted in total time
    int32_t savedDay = kNone;                       // of the calendar, where spare time takes it up
    int32_t addedDays = 0, overrideDay = kNone;
    int64_t substractedSeconds = 0;
    std::map<int32_t, bool> taken;  // saved as a list, by the feature

    static void Fields(auto& self, auto& field) {
      field("id", self.id);
      field("start_day", self.startDay);
      field("current_day", self.savedDay);
      field("finished_day", self.finishedDay);
      field("added_days", self.addedDays);
      field("override_current_day", self.overrideDay);
      field("substract_seconds", self.substractedSeconds);
    }
  };

  int64_t ShiftedTime() const;
  int64_t FirstDayOfNext() const;
  bool IsMainReward(int32_t day) const;
  void BeginOn(int32_t startDay, const DailyLoginElementConfig& calendar);
  void GiveSpareTime();

  DailyLoginFeatureConfig featureConfig;
  DailyLoginConfig config;
  State state;
  Adapters::IGameAdapter* game = nullptr;  // none before it connects
  engine::EventSource<> taken;
  engine::Subscription connection;
};

}  // namespace Tovaru::GameCore::Features::DailyLogin
