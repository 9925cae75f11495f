#pragma once
#include "engine/core/reactive.h"
#include "game/api/battle.h"
#include "game/core/configs/wave_config.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/story/battle_result_info.h"

namespace Tovaru::Game {

class BattlePropertiesInfo;
class LocationInfo;
class MetaState;
class StorylineState;

// The levels that the dog has given at its latest visit.
class DogUpgradesInfo {
 public:
  struct Gift {
    UnitPropertyKey key;
    std::shared_ptr<IUpgradeProperty> property;
    int32_t levels = 0;
  };
  void AddFreeUpgrade(Gift gift) {
    if (gift.property) freeUpgrades.push_back(std::move(gift));
  }
  void Clear() { freeUpgrades.clear(); }
  const std::vector<Gift>& FreeUpgrades() const { return freeUpgrades; }

 private:
  std::vector<Gift> freeUpgrades;
};

// The record of one battle: where it is fought, how far it has come and what it has earned. The location
// behind the hub has one too. Waves and steps count from 0.
class BattleInfo {
 public:
  using OpenProperties = std::vector<std::pair<UnitPropertyKey, std::shared_ptr<IUpgradeProperty>>>;
  virtual ~BattleInfo() = default;

  BattleType Type() const { return type; }
  const std::string& Guid() const { return guid; }
  void SetGuid(std::string id) { guid = std::move(id); }  // a server may have its own name for the battle
  LocationInfo& Location() const { return *location; }
  int32_t CurrentLocation() const { return progress.currentLocation; }
  bool IsAtFront() const;  // where there are keys to be had, in hard mode its own front
  const BattleProgress& Progress() const { return progress; }
  void SetCastleRigId(std::string id) { progress.castleRigId = std::move(id); }
  void SetCastleUnitRigId(std::string id) { progress.castleUnitRigId = std::move(id); }

  const OpenProperties& OpenMetaPropsCache() const { return openProperties; }
  void InitPropsCache(const BattlePropertiesInfo& properties);

  const std::vector<WaveData>& Waves() const;
  const WaveData& CurrentWaveData() const { return Waves().at(size_t(CurrentWave())); }
  int32_t CurrentWave() const { return progress.currentWave; }  // the next one comes by the clock
  int32_t BeatenWaves() const { return beatenWaves; }
  int32_t CurrentStep() const { return currentStep; }        // the next one to begin
  int32_t LastRecordWave() const { return lastRecordWave; }  // as many he had beaten here before this battle
  bool LastWave() const { return lastWave; }
  bool CheckCurrentStep() const { return currentStep < std::ssize(CurrentWaveData().steps); }
  bool CheckNextWave() const { return CurrentWave() + 1 < std::ssize(Waves()); }
  void NextStep() { ++currentStep; }
  void NextWave();
  void NoteBeatenWave(int32_t index);                     // it has been paid, also its one-time rewards
  virtual void ReportWaveComplete(bool isWin) const = 0;  // to the analytics

  BattleResultInfo& RewardInfo() { return *rewardInfo; }
  const BattleResultInfo& RewardInfo() const { return *rewardInfo; }
  std::shared_ptr<const BattleResultInfo> SharedRewardInfo() const { return rewardInfo; }
  const std::shared_ptr<CurrencyAmounts>& CurrenciesInfo() const { return currenciesInfo; }
  void AddBattleReward(CurrencyType currency, double amount) { rewardInfo->AddReward(currency, amount); }
  DogUpgradesInfo& DogUpgrades() { return dogUpgrades; }

  const engine::Observable<BattleResult>& Result() const { return result; }
  bool HasResult() const { return progress.result != BattleResult::None; }
  void SetBattleResult(BattleResult value);  // the first one holds
  bool IsCompleted() const { return isCompleted; }
  void Complete();  // enters the result in the player's progress, once

 protected:
  BattleInfo(StorylineState& storyline, MetaState& meta, std::shared_ptr<LocationInfo> location,
             BattleType type, int32_t locationIndex);
  virtual void RecordWaves(int32_t beaten) = 0;
  virtual void RecordResult(bool isWin) = 0;
  void OfferGoldForAd();

  StorylineState& storyline;

 private:
  void CacheOpen(OpenProperties properties);

  MetaState& meta;
  std::shared_ptr<LocationInfo> location;
  BattleType type;
  std::string guid;
  BattleProgress progress;
  OpenProperties openProperties;
  int32_t currentStep = 0, beatenWaves = 0, lastRecordWave;
  bool lastWave = false, isCompleted = false;
  engine::Property<BattleResult> result;
  std::shared_ptr<BattleResultInfo> rewardInfo = std::make_shared<BattleResultInfo>();
  std::shared_ptr<CurrencyAmounts> currenciesInfo = std::make_shared<CurrencyAmounts>();
  DogUpgradesInfo dogUpgrades;
};

class StorylineBattleInfo final : public BattleInfo {
 public:
  StorylineBattleInfo(StorylineState& storyline, MetaState& meta, int32_t locationIndex);
  void ReportWaveComplete(bool isWin) const override;

 private:
  void RecordWaves(int32_t beaten) override;
  void RecordResult(bool isWin) override;
};

// Hard mode, hell mode, a point of the clans' map, or a demo.
class CustomBattleInfo final : public BattleInfo {
 public:
  CustomBattleInfo(StorylineState& storyline, MetaState& meta, std::shared_ptr<LocationInfo> location,
                   BattleType type, int32_t locationIndex)
      : BattleInfo(storyline, meta, std::move(location), type, locationIndex) {}
  void ReportWaveComplete(bool isWin) const override;

 private:
  void RecordWaves(int32_t beaten) override;
  void RecordResult(bool isWin) override;
};

// For a battle at a location that a state of the save keeps for the whole run. One that is made for its
// battle is owned by the pointer instead.
inline std::shared_ptr<LocationInfo> Borrow(LocationInfo* location) {
  return {std::shared_ptr<void>(), location};
}

}  // namespace Tovaru::Game
