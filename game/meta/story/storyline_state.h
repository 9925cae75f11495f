#pragma once
#include "game/api/battle.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/configs/wave_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

class BattleResultInfo;

// A place with waves to fight, and how far the player has come there.
class LocationInfo {
 public:
  LocationInfo() = default;
  explicit LocationInfo(const LocationData& data) : data(&data) {}
  explicit LocationInfo(std::shared_ptr<const LocationData> generated)  // it keeps the waves alive
      : data(generated.get()), generated(std::move(generated)) {}
  virtual ~LocationInfo() = default;
  LocationInfo(const LocationInfo&) = default;
  LocationInfo& operator=(const LocationInfo&) = default;
  void SetData(const LocationData& next) { data = &next; }

  const LocationData& Data() const { return *data; }
  int32_t CurrentWave() const { return currentWave; }  // as many has he beaten at best
  int32_t LastPassedWave() const { return lastPassedWave; }
  bool RewardReceived() const { return rewardReceived; }
  bool HasOwnChest() const { return data->chestReward && !rewardReceived; }  // to be had, or to be won yet
  int32_t BattleCount() const { return battleCount; }
  int32_t CountWaves() const { return int32_t(data->waves.size()); }
  bool IsPassed() const { return lastPassedWave >= CountWaves() - 1; }
  // Its one-time rewards are still to be had. Who has beaten none has passed wave 0, too, as far as saves
  // say.
  bool IsFirstPass(int32_t wave) const {
    return wave > lastPassedWave || (lastPassedWave == 0 && currentWave == 0);
  }
  float RewardFactor() const { return data->rewardFactor; }
  float MaxMineCapacity() const { return data->maxMineCapacity; }
  std::vector<RewardPtr> GetSaveReward() const;  // the one-time rewards that are still to be had

  void SetCurrentWave(int32_t wave) { currentWave = wave; }
  void SetLastPassedWave(int32_t wave, bool isBonusCode);  // only a bonus code may lower it
  void SetRewardState(bool isReceived) { rewardReceived = isReceived; }
  void SetBattleCount(int32_t count) { battleCount = count; }
  void BattleComplete() { ++battleCount; }
  void StartOver();

  static void Fields(auto& self, auto& field) {
    field("wv_indx", self.currentWave);
    field("btl_cnt", self.battleCount);
    field("lst_psed_indx", self.lastPassedWave);
    field("lctn_chst_rwed_rcvd", self.rewardReceived);
  }

 protected:
  int32_t currentWave = 0, lastPassedWave = 0;

 private:
  const LocationData* data = nullptr;
  std::shared_ptr<const LocationData> generated;
  int32_t battleCount = 0;
  bool rewardReceived = false;
};

// Keys and the points of battle passes come only from the last location won and from the next one.
constexpr bool IsAtFront(int32_t location, int32_t lastPassed) {
  return location == lastPassed || location == lastPassed + 1;
}

// The way of the player through the locations of the story, and through their harder copies.
class StorylineState final : public StateOf<StorylineState, BaseSubState> {
 public:
  StorylineState(const MapsDataConfig& maps, const HardModeConfig& hardMode)
      : maps(maps), hardMode(hardMode) {}
  std::string Key() const override { return "stln"; }

  std::span<const LocationInfo> Locations() const { return locations.Placed(); }
  std::span<const LocationInfo> HardLocations() const { return hardLocations.Placed(); }
  LocationInfo* GetLocation(int32_t index);  // to be changed by its battle; none when there is no such one
  LocationInfo* GetHardLocation(int32_t index);
  int32_t LastPassedLocation() const { return lastPassedLocation; }  // -1 before the first
  int32_t GetNextLocation() const;                                   // stays at the last one
  const LocationInfo* CurrentLocation() const;
  int32_t LastPassedHardLocationIndex() const;
  int32_t GetNextHardLocation() const;  // never ahead of the story
  bool IsOpen(BattleType mode) const;
  float GetCurrentMineMax() const;  // both of the location that is played next
  float GetLocationRewardFactor() const;

  // False when it changed nothing. A bonus code may also set the player back; what comes after starts over.
  bool SetPassedLocation(int32_t location, bool isBonusCode);
  bool SetLocationState(int32_t location, int32_t wave);
  // The same for the locations of other modes, which only a bonus code marks as passed.
  bool SetCustomPassedLocation(LocationInfo& info, bool isBonusCode);
  bool SetCustomLocationState(LocationInfo& info, int32_t wave);

  // These two last for one run.
  const std::shared_ptr<const BattleResultInfo>& LastBattleResult() const { return lastResult; }
  void UpdateLastResult(std::shared_ptr<const BattleResultInfo> result) { lastResult = std::move(result); }
  bool IsHardMode() const { return isHardMode; }  // it is the chosen one
  void SetActiveState(bool isActive) {
    isHardMode = isActive;
    turnedTo.reset();
  }

  // Of the chosen mode.
  std::span<const LocationInfo> ChosenLocations() const { return isHardMode ? HardLocations() : Locations(); }
  std::vector<int32_t> WaitingChests() const;  // of locations that are won, ascending
  // Behind the hub: where the player has turned to, or else the last of those, or else the next battle.
  int32_t HubLocation() const;
  void TurnTo(std::optional<int32_t> location) { turnedTo = location; }

  bool IsShowHardMode() const { return isShowHardMode; }  // its explanation has been seen
  void SetShowHardModeState(bool isSeen) { isShowHardMode = isSeen; }

  static void Fields(auto& self, auto& field) {
    field("hrd_loc_s", self.hardLocations);
    field("is_shw_hrd_inf", self.isShowHardMode);
    field("loc_s", self.locations);
    field("lst_loc_indx", self.lastPassedLocation);
  }

 protected:
  void AfterRead() override;

 private:
  const MapsDataConfig& maps;
  const HardModeConfig& hardMode;
  ByPlace<LocationInfo> locations, hardLocations;
  int32_t lastPassedLocation = -1;
  bool isShowHardMode = false, isHardMode = false;
  std::optional<int32_t> turnedTo;
  std::shared_ptr<const BattleResultInfo> lastResult;
};

class ActivitiesState final : public StateOf<ActivitiesState> {
 public:
  std::string Key() const override { return "sadfsdf"; }
  void Init() override;
  StorylineState& Storyline() { return *storyline; }  // after Init
  const StorylineState& Storyline() const { return *storyline; }

  static void Fields(auto& self, auto& field) { field(*self.storyline); }

 private:
  std::unique_ptr<StorylineState> storyline;
};

}  // namespace Tovaru::Game
