/*
 * Joins the saved progress of the locations with their configured data, and works out from it
 * which location comes next, which modes are open and where the hub stands. ActivitiesState::Init
 * builds the storyline from the loaded configs, and AfterRead then gives the locations their data.
 * Until that has run, nothing that looks at their waves or chests may be called.
 */
#include "game/meta/story/storyline_state.h"

#include "game/core/configs/hell_mode_config.h"

namespace Tovaru::Game {

namespace {

void Place(ByPlace<LocationInfo>& saved, const std::vector<LocationData>& configured) {
  saved.Fit(configured.size());
  // The locations keep pointers into the configured vector, so it must outlive them and must not
  // grow.
  for (size_t i = 0; i < configured.size(); ++i) saved.Placed()[i].SetData(configured[i]);
}

LocationInfo* PlacedAt(ByPlace<LocationInfo>& locations, int32_t index) {
  return index >= 0 && size_t(index) < locations.Placed().size() ? &locations.Placed()[size_t(index)]
                                                                 : nullptr;
}

}  // namespace

// With lastPassedWave 2 of 5 waves, this gathers the rewards of waves 3 and 4; a location never
// played gives those of all 5.
std::vector<RewardPtr> LocationInfo::GetSaveReward() const {
  std::vector<RewardPtr> rewards;
  for (int32_t i = 0; i < CountWaves(); ++i) {
    const auto& more = data->waves[size_t(i)].saveRewards;
    if (IsFirstPass(i)) rewards.insert(rewards.end(), more.begin(), more.end());
  }
  return rewards;
}

void LocationInfo::SetLastPassedWave(int32_t wave, bool isBonusCode) {
  if (wave >= lastPassedWave || isBonusCode) lastPassedWave = wave;
}

void LocationInfo::StartOver() {
  currentWave = lastPassedWave = battleCount = 0;
  rewardReceived = false;
}

int32_t StorylineState::GetNextLocation() const {
  // With 5 locations, -1 gives 0, 2 gives 3 and 4 stays at 4. Without locations the max yields 0,
  // which CurrentLocation turns into null.
  return std::max(0, std::min(lastPassedLocation, int32_t(maps.locations.size()) - 2) + 1);
}

const LocationInfo* StorylineState::CurrentLocation() const {
  const size_t index = size_t(GetNextLocation());
  return index < Locations().size() ? &locations.Placed()[index] : nullptr;
}

LocationInfo* StorylineState::GetLocation(int32_t index) { return PlacedAt(locations, index); }

LocationInfo* StorylineState::GetHardLocation(int32_t index) { return PlacedAt(hardLocations, index); }

float StorylineState::GetCurrentMineMax() const {
  return CurrentLocation() ? CurrentLocation()->MaxMineCapacity() : 0;
}

float StorylineState::GetLocationRewardFactor() const {
  return CurrentLocation() ? CurrentLocation()->RewardFactor() : 0;
}

int32_t StorylineState::LastPassedHardLocationIndex() const {
  // Searched from the back, so a location that was skipped further down does not matter.
  for (size_t i = HardLocations().size(); i-- > 0;) {
    if (HardLocations()[i].IsPassed()) return int32_t(i);
  }
  return -1;
}

int32_t StorylineState::GetNextHardLocation() const {
  // The lowest limit wins: with the story at 3 and hard location 4 passed, it is 3. Without hard
  // locations it is -1.
  return std::min(
      {GetNextLocation(), LastPassedHardLocationIndex() + 1, int32_t(HardLocations().size()) - 1});
}

bool StorylineState::IsOpen(BattleType mode) const {
  // Hard mode wants its openLocation passed, while hell mode is content when its own comes next:
  // for 3, that is already so once 2 is passed.
  if (mode == BattleType::HardMode) return lastPassedLocation >= hardMode.openLocation;
  if (mode == BattleType::HellMode) return GetNextLocation() >= The<HellModeConfig>().openLocation;
  return mode == BattleType::None;
}

std::vector<int32_t> StorylineState::WaitingChests() const {
  const std::span<const LocationInfo> places = ChosenLocations();
  // When nothing is passed this is -1, and the loop does not run.
  const int32_t last = isHardMode ? std::min(GetNextHardLocation(), LastPassedHardLocationIndex())
                                  : std::min(GetNextLocation(), LastPassedLocation());
  std::vector<int32_t> waiting;
  for (int32_t i = 0; i <= last && i < std::ssize(places); ++i) {
    if (places[size_t(i)].HasOwnChest()) waiting.push_back(i);
  }
  return waiting;
}

int32_t StorylineState::HubLocation() const {
  if (turnedTo) return *turnedTo;
  const std::vector<int32_t> chests = WaitingChests();
  if (!chests.empty()) return chests.back();
  return isHardMode ? GetNextHardLocation() : GetNextLocation();
}

bool StorylineState::SetPassedLocation(int32_t location, bool isBonusCode) {
  if (location < 0 || size_t(location) >= Locations().size()) return false;
  if (!isBonusCode && location <= lastPassedLocation) return false;
  if (isBonusCode) {
    // The later locations must forget their waves and chests, or they would still count as passed
    // after the player is set back.
    for (size_t i = size_t(location) + 1; i < Locations().size(); ++i) locations.Placed()[i].StartOver();
  }
  lastPassedLocation = location;
  LocationInfo& passed = locations.Placed()[size_t(location)];
  // CountWaves() is one past the last index, so no wave here counts as a first pass any more.
  passed.SetLastPassedWave(passed.CountWaves(), false);
  return true;
}

bool StorylineState::SetLocationState(int32_t location, int32_t wave) {
  LocationInfo* reached = GetLocation(location);
  return reached && SetCustomLocationState(*reached, wave);
}

bool StorylineState::SetCustomPassedLocation(LocationInfo& info, bool isBonusCode) {
  if (isBonusCode) info.SetLastPassedWave(info.CountWaves(), false);
  return isBonusCode;
}

bool StorylineState::SetCustomLocationState(LocationInfo& info, int32_t wave) {
  // An equal wave is accepted and reported as true; only a lower one is refused.
  if (wave < info.CurrentWave()) return false;
  info.SetCurrentWave(wave);
  return true;
}

void StorylineState::AfterRead() {
  Place(locations, maps.locations);
  Place(hardLocations, hardMode.locations);
}

void ActivitiesState::Init() {
  const auto* maps = FindThe<MapsDataConfig>();
  const auto* hardMode = FindThe<HardModeConfig>();
  // Without them what was reached there would be forgotten, too.
  if (!maps || maps->locations.empty() || !hardMode)
    throw std::logic_error("The storyline needs its locations, which are not loaded");
  // Fields dereferences the storyline, so it has to exist before this state is read or written.
  storyline = std::make_unique<StorylineState>(*maps, *hardMode);
  BaseState::Init();
}

}  // namespace Tovaru::Game
