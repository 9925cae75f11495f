#pragma once
#include "game/meta/chests/chests_state.h"
#include "game/meta/rewards/take_result.h"

namespace Tovaru::Game {

struct HeroData;
class HeroesState;
class StorylineState;

// Knows which chest a tier means where the player stands, and draws what chests hold. The RewardsManager pays
// it.
class ChestsManager {
 public:
  using Entries = std::vector<RewardChestData>;

  ChestsManager(ChestsState& state, const HeroesState& heroes, const StorylineState& storyline)
      : state(state), config(state.Config()), heroes(heroes), storyline(storyline) {}

  const std::vector<ChestData>& GetAllAvailableChests() const { return config.chests; }
  std::string GetLocationChestId(ChestTier tier) const;  // "" when there is none here
  ChestTier GetLocationChestTier(const std::string& id) const;

  const std::vector<ChestInfo>& GetSaveChests() const { return state.ChestsInfos(); }
  std::vector<ChestInfo> GetReadyChests() const;
  bool AddChest(const std::string& id) { return state.AddChest(id); }
  bool RemoveChest(const std::string& id) { return state.RemoveChest(id); }

  // Its fixed rewards, one random amount of money, the drawn cards and those that it always holds. None for
  // an unknown chest. One from the shop also holds heroes of locations that the player has not reached.
  std::optional<Entries> GenerateRewardChest(const std::string& id, bool isShopChest, bool isRemoveChest);
  // A reward as a chest's screen shows it; none for the kinds that it cannot show.
  std::optional<RewardChestData> GetRewardChestData(const BaseReward* reward) const;

 private:
  using Heroes = std::vector<const HeroData*>;
  int32_t Location() const;
  Heroes WithinReach(const Heroes& eligible) const;
  void AddFixedRewards(const ChestData& chest, Entries& entries) const;
  void AddRandomCurrency(const ChestData& chest, Entries& entries) const;

  ChestsState& state;
  const ChestsConfig& config;
  const HeroesState& heroes;
  const StorylineState& storyline;
};

}  // namespace Tovaru::Game
