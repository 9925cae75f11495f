#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/meta/roulette/roulette_config.h"

namespace Tovaru::GameCore::Features::Roulette {

struct RouletteFeatureConfig {
  bool enabled = true;
  std::string paramsFileName = "roulette_defaults.json";

  static void Fields(auto& self, auto& field) {
    field("enabled", self.enabled);
    field("paramsFileName", self.paramsFileName);
  }
};

// A slot of the wheel as it stands now.
struct ItemData {
  int32_t Id = 0;
  int32_t TakeCount = 0, MaxTakeCount = 0;  // how often it can still be won, and in all
  std::optional<RouletteReward> MainReward, AlternativeReward;
};

// What the save keeps of a slot.
struct RouletteItem {
  int32_t TakenCount = 0;  // takes left
  bool MainReward = false;

  static void Fields(auto& self, auto& field) {
    field("tkcnt", self.TakenCount);
    field("mnrw", self.MainReward);
  }
};

// The place of the first weight that a draw from 0 to 1 falls short of; the first of all when there is none.
size_t GetRandomIndexFromProbabilityArray(std::span<const float> weights, float draw);

// A wheel of rewards, each of which can be won a few times, at a price that rises with every paid spin. It
// chooses the winner; its screen pays him, and says so with SetRouletteItem.
class RouletteFeature final : public Feature, public IRoulette, public ICoreSaveable {
 public:
  static constexpr int32_t AdditionalPrice = 5;  // for each spin that was paid for

  explicit RouletteFeature(RouletteFeatureConfig settings = {})
      : Feature(FeatureDependencyType::Roulette, "Roulette Feature"), settings(std::move(settings)) {}

  const RouletteConfig& Config() const { return config; }
  int64_t RecoveryAdsTime() const override { return config.RecoveryAdsTime; }
  int32_t AmountSpinForAds() const override { return config.AmountSpinForAds; }

  // ---- Seasons ----
  void TriggerRoulette(int32_t seasonId, int64_t secondsToEnd, int64_t rechargeTime) override;
  int32_t SeasonId() const { return state.SeasonId; }
  int64_t SecondsToEnd() const;
  bool IsActive() const { return SeasonId() != 0 && SecondsToEnd() > 0; }
  bool IsDefaultSeason() const { return SeasonId() == DefaultSeason; }
  const RouletteElementConfig* CurrentElementConfig() const { return config.FindSeason(SeasonId()); }

  // ---- The wheel ----
  using Feature::Initialize;
  void Initialize(const IRouletteAdapter& game);  // builds it; the adapter stays while it is spun
  void ResetState();                              // all takes are back, and the first price
  const std::vector<ItemData>& Items() const { return items; }
  void LeaveOut(int32_t slotId);                          // one that cannot be shown, until it is built anew
  const RouletteItem* GetSlotInfo(int32_t slotId) const;  // none when nothing is saved of it
  void SetRouletteItem(int32_t slotId, int32_t takenCount, bool mainReward);

  // ---- Spins ----
  int32_t SpinCount() const { return state.SpinCount; }  // those paid for
  void IncreaseSpinCount() override { ++state.SpinCount; }
  int32_t GetSpinPrice() const override;
  // Draws the winner among the next slots that have takes, beginning with this one. None when none has any.
  std::optional<size_t> GetSlotIndex(size_t currentIndex) const;
  bool RewardWasTaken() const { return state.RewardWasTaken; }
  void SetRewardTaken(bool isTaken) { state.RewardWasTaken = isTaken; }

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "rltt"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  struct SavedSlot {
    int32_t id = 0;
    RouletteItem slot;

    static void Fields(auto& self, auto& field) {
      field("id", self.id);
      field("slot", self.slot);
    }
  };

  struct RouletteState {
    std::vector<SavedSlot> SlotInfo;
    int32_t SeasonId = 0;  // 0 before the first
    int64_t EndTime = 0;   // game seconds
    int32_t SpinCount = 0;
    bool RewardWasTaken = true;

    static void Fields(auto& self, auto& field) {
      field("reward_info", self.SlotInfo);
      field("reward_set_info", self.SeasonId);
      field("end_time", self.EndTime);
      field("spin", self.SpinCount);
      field("rwt", self.RewardWasTaken);
    }
  };

  void InitializeState();
  float WeightOf(const ItemData& item) const;

  RouletteFeatureConfig settings;
  RouletteConfig config;
  RouletteState state;
  std::vector<ItemData> items;
  const IRouletteAdapter* adapter = nullptr;
};

void DeclareRoulette();

}  // namespace Tovaru::GameCore::Features::Roulette
