#pragma once
#include "game/core/configs/hub_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// Fills with a share of the keys that battles bring. When it is full, the player has a while to buy it.
class KeysBoxInfo final : public StateOf<KeysBoxInfo, BaseSubState> {
 public:
  explicit KeysBoxInfo(const KeysBoxConfig& config) : config(config) {}
  std::string Key() const override { return "kb_strg"; }

  const KeysBoxConfig& Config() const { return config; }
  int32_t Count() const { return count; }
  int64_t CompleteTime() const { return completeTime; }  // game seconds; 0 before it is full
  bool IsFull() const { return count == config.maxKeys; }
  bool IsTimeCompleted() const;  // also for one that is not full
  bool IsAlertDue() const;       // that it is full, or of the last chance
  // Whether these alerts have been shown.
  bool ShowFullAlert() const { return showFullAlert; }
  bool ShowLastChanceAlert() const { return showLastChanceAlert; }

  void Add(int32_t keys);
  void AddShareOf(double wonKeys);
  // A save counts in the share of the keys that a battle has yet to pay, as the wallet's does with the keys.
  void CountInUnpaid(std::function<double()> keys) { unpaidKeys = std::move(keys); }
  engine::Json CreateSave() override;
  void ResetBox();
  void SetCompleteTime(int64_t time) { completeTime = time; }
  void SetFullAlertState(bool isShown) { showFullAlert = isShown; }
  void SetLastChanceAlertState(bool isShown) { showLastChanceAlert = isShown; }

  static void Fields(auto& self, auto& field) {
    field("ks_cnt_nw", self.count);
    field("kb_cmplt_tm", self.completeTime);
    field("kb_sh_fll_alrt", self.showFullAlert);
    field("kb_sh_lst_chnc_alrt", self.showLastChanceAlert);
  }

 protected:
  void AfterRead() override;

 private:
  void TryResetBoxOnStartGame();

  const KeysBoxConfig& config;
  int32_t count = 0;
  int64_t completeTime = 0;
  bool showFullAlert = false, showLastChanceAlert = false;
  std::function<double()> unpaidKeys;
};

// A limit on the keys won within a period, which is switched off: all keys are credited and none is counted.
// What a save holds of it still runs out.
class KeysStorageInfo final : public StateOf<KeysStorageInfo, BaseSubState>, public IOfflineStateTick {
 public:
  explicit KeysStorageInfo(const KeysStorageConfig& config) : config(config) {}
  std::string Key() const override { return "ks_strg"; }

  const KeysStorageConfig& Config() const { return config; }
  int32_t Count() const { return count; }
  double DailyTimer() const { return dailyTimer; }  // seconds left of the period
  bool IsFull() const { return count >= config.maxKeys; }
  bool IsAdsAvailable() const { return isAdsAvailable; }
  bool ShowFullAlert() const { return showFullAlert; }  // it has been shown

  int32_t Add(int32_t amount) const { return amount; }  // how many of them to credit
  void Reset(bool resetAds);
  void SetFullAlertState(bool isShown) { showFullAlert = isShown; }
  void SetAdsAvailableState(bool isAvailable) { isAdsAvailable = isAvailable; }
  void Tick(float seconds);
  void OfflineTick(float timeOffline) override { Tick(timeOffline); }

  static void Fields(auto& self, auto& field) {
    field("ks_cnt_nw", self.count);
    field("ks_dl_tmr", self.dailyTimer);
    field("kb_sh_fll_alrt", self.showFullAlert);
    field("ks_ads_avlbl", self.isAdsAvailable);
  }

 private:
  const KeysStorageConfig& config;
  int32_t count = 0;
  double dailyTimer = 0;
  bool showFullAlert = false, isAdsAvailable = true;
};

}  // namespace Tovaru::Game
