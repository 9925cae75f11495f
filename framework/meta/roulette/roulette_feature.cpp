/*
 * Runs a wheel of reward slots by seasons: it prices the spins, draws the winning slot and keeps
 * the takes left. With the config and any save loaded, TriggerRoulette starts or continues a
 * season, and Initialize then builds the slots from both. The state is what gets saved, while
 * items is the wheel built from it, and SetRouletteItem updates the two together.
 */
#include "framework/meta/roulette/roulette_feature.h"

#include <numeric>

#include "engine/core/random.h"
#include "foundation/base/logger.h"
#include "framework/core/feature_storage.h"
#include "framework/core/remote_files.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Roulette {

using engine::The;

size_t GetRandomIndexFromProbabilityArray(std::span<const float> weights, float draw) {
  float left = std::accumulate(weights.begin(), weights.end(), 0.0f) * draw;
  // With weights 0, 1, 3 and a draw of 0.25, left starts at 1: the second weight brings it to 0,
  // which is not yet below, so the third wins. The strict comparison also keeps a leading weight
  // of 0 from winning at a draw of 0.
  for (size_t i = 0; i < weights.size(); ++i) {
    if ((left -= weights[i]) < 0) return i;
  }
  return 0;
}

std::vector<FeatureDependencyType> RouletteFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {CoreDefaults, PELX, PELXFiles, Chronometer};
}

engine::Task<AsyncResult> RouletteFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  engine::Json file;
  config = ReadRemoteFile<RouletteConfig>(storage, settings.paramsFileName, &file);
  if (file.Size() == 0) co_return AsyncResult(kLocalFailure, "There is no sound " + settings.paramsFileName);
  co_return {};
}

engine::Json RouletteFeature::GenerateSaveData() const { return engine::Write(state); }

void RouletteFeature::PrepareFromSave(const engine::Json& section) {
  // The whole state is replaced, but items stays as it was until Initialize builds it anew.
  state = engine::Read<RouletteState>(section);
}

// ---- Seasons ----

int64_t RouletteFeature::SecondsToEnd() const {
  return state.EndTime - The<Tovaru::Chronometer::TimeModule>().TotalTime();
}

void RouletteFeature::TriggerRoulette(int32_t seasonId, int64_t secondsToEnd, int64_t) {
  // A repeated call during a season changes nothing, so its spins and takes survive.
  if (seasonId == SeasonId() && SecondsToEnd() > 0) return;
  // The season is set first, because CurrentElementConfig finds the duration by this id.
  state.SeasonId = config.FindSeason(seasonId) ? seasonId : DefaultSeason;
  if (secondsToEnd == kAsConfigured && CurrentElementConfig())
    secondsToEnd = CurrentElementConfig()->Duration;
  state.EndTime = The<Tovaru::Chronometer::TimeModule>().TotalTime() + secondsToEnd;
  ResetState();
}

// ---- The wheel ----

void RouletteFeature::Initialize(const IRouletteAdapter& game) {
  adapter = &game;
  InitializeState();
}

void RouletteFeature::ResetState() {
  state.SlotInfo.clear();
  state.SpinCount = 0;
  // Refills a wheel that is already built; clearing SlotInfo alone would show only after the next
  // Initialize.
  for (ItemData& item : items) item.TakeCount = item.MaxTakeCount;
}

void RouletteFeature::InitializeState() {
  items.clear();
  if (!CurrentElementConfig()) return;
  for (const RouletteRewardsConfig& slot : CurrentElementConfig()->Rewards) {
    // Takes are saved and found by slot id, so two slots with one id would share them.
    if (std::ranges::count(items, slot.Id, &ItemData::Id) > 0) {
      Logger::Warning(Name(), engine::Format("The slot {0} stands there twice", slot.Id));
      continue;
    }
    const RouletteItem* saved = GetSlotInfo(slot.Id);
    // TakenCount means the takes left in a saved slot but the full number in the config, so a slot
    // without a save begins full.
    items.push_back({slot.Id, saved ? saved->TakenCount : slot.TakenCount, slot.TakenCount, slot.MainReward,
                     slot.AlternativeReward});
  }
}

void RouletteFeature::LeaveOut(int32_t slotId) {
  // Later slots move up a place, so an index drawn before this may no longer fit.
  std::erase_if(items, [&](const ItemData& item) { return item.Id == slotId; });
}

const RouletteItem* RouletteFeature::GetSlotInfo(int32_t slotId) const {
  const auto at = std::ranges::find(state.SlotInfo, slotId, &SavedSlot::id);
  return at == state.SlotInfo.end() ? nullptr : &at->slot;
}

void RouletteFeature::SetRouletteItem(int32_t slotId, int32_t takenCount, bool mainReward) {
  // takenCount is the number of takes left. It is saved even for a slot that was left out of
  // items.
  const auto saved = std::ranges::find(state.SlotInfo, slotId, &SavedSlot::id);
  (saved == state.SlotInfo.end() ? state.SlotInfo.emplace_back() : *saved) = {slotId,
                                                                              {takenCount, mainReward}};
  if (const auto item = std::ranges::find(items, slotId, &ItemData::Id); item != items.end())
    item->TakeCount = takenCount;
}

// ---- Spins ----

int32_t RouletteFeature::GetSpinPrice() const {
  const auto& prices = config.SpinPriceConfigs;
  // The first tier in file order wins, so tiers have to ascend by BeforeSpin. With price 10 before
  // 3 spins and 20 before 10, the fourth spin costs 20 + 5 * 3 = 35, and after 10 spins it is 1 +
  // 5 * 10 = 51.
  const auto tier = std::ranges::find_if(prices, [&](auto& each) { return each.BeforeSpin > SpinCount(); });
  return (tier == prices.end() ? 1 : tier->Price) + AdditionalPrice * SpinCount();
}

std::optional<size_t> RouletteFeature::GetSlotIndex(size_t currentIndex) const {
  const auto range = size_t(std::max(CurrentElementConfig() ? CurrentElementConfig()->SlotRange : 1, 1));
  std::vector<size_t> candidates;
  std::vector<float> weights;
  for (size_t step = 0; step < items.size() && candidates.size() < range; ++step) {
    const size_t index = (currentIndex + step) % items.size();
    // A used-up slot takes no place in the range, while one that weighs 0 does. With six slots, a
    // range of 3 and a used-up slot at the starting index 4, the candidates are 5, 0 and 1.
    if (items[index].TakeCount < 1) continue;
    candidates.push_back(index);
    weights.push_back(WeightOf(items[index]));
  }
  if (candidates.empty()) return std::nullopt;
  // Both lists grew together, so a place in weights is also one in candidates. If all of them
  // weigh 0, the draw gives place 0, the nearest candidate.
  return candidates[GetRandomIndexFromProbabilityArray(weights, The<engine::Random>().Value())];
}

float RouletteFeature::WeightOf(const ItemData& item) const {
  // Items exist only once Initialize has set the adapter, so it is not null here. When the game
  // cannot take the main reward, the rarity of the alternative counts.
  const bool isMain = item.MainReward && adapter->CanTakeMainReward(*item.MainReward);
  const auto& reward = isMain ? item.MainReward : item.AlternativeReward;
  return reward ? config.WeightOf(reward->Rarity) : 0;
}

void DeclareRoulette() {
  The<FeatureCatalogue>().Add<RouletteFeature, RouletteFeatureConfig>(FeatureDependencyType::Roulette);
}

}  // namespace Tovaru::GameCore::Features::Roulette
