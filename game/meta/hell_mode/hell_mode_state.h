#pragma once
#include "game/core/configs/hell_mode_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// The energy that battles of hell mode take, one each, and how many waves the player has beaten there.
class HellModeState final : public StateOf<HellModeState>, public IOfflineStateTick {
 public:
  explicit HellModeState(const HellModeConfig& config) : config(config), energyCount(config.maxEnergy) {}
  std::string Key() const override { return "hll_mdd"; }

  const HellModeConfig& Config() const { return config; }
  int32_t WaveRecord() const { return waveRecord; }
  void TryToSetWaveRecord(int32_t wave) { waveRecord = std::max(waveRecord, wave); }
  // An old record may count waves that had only begun. They pay once they are beaten.
  int32_t LastPaidWave() const { return waveRecord - 1 - unpaidWaves; }
  void NotePaidWave(int32_t wave) { unpaidWaves = std::max(0, waveRecord - 1 - wave); }
  bool FirstInfoAlertShowed() const { return firstInfoAlertShowed; }
  void SetFirstInfoAlertShowed(bool isShown) { firstInfoAlertShowed = isShown; }

  int32_t EnergyCount() const { return energyCount; }
  double EnergyRestoreTime() const { return energyRestoreTime; }  // seconds until the next unit
  double AdsRestoreTime() const { return adsRestoreTime; }        // seconds until an ad refills again
  bool HasEnergyToAttack() const { return energyCount > 0; }
  bool CanAdsRestore() const { return adsRestoreTime <= 0; }

  bool SpendEnergy();                        // false without any
  bool RestoreEnergy(bool fromAds);          // all of it; false for an ad that comes too early
  void OnItemPurchased(int32_t shopItemId);  // one item of the shop refills it
  void Tick(double seconds);
  void OfflineTick(float timeOffline) override { Tick(timeOffline); }

  static void Fields(auto& self, auto& field) {
    field("wave_record", self.waveRecord);
    field("unpaid_waves", self.unpaidWaves, {.min = 0});
    field("energy_record", self.energyCount);
    field("energy_restore_time", self.energyRestoreTime);
    field("ads_restore_time", self.adsRestoreTime);
    field("first_info_alert_showed", self.firstInfoAlertShowed);
  }

 protected:
  void AfterRead() override;

 private:
  const HellModeConfig& config;
  int32_t waveRecord = 0, unpaidWaves = 0;  // those next below the record
  int32_t energyCount;
  double energyRestoreTime = 0, adsRestoreTime = 0;
  bool firstInfoAlertShowed = false;
};

}  // namespace Tovaru::Game
