#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

using engine::Json;

namespace {

constexpr const char* kWave = "wv_indx";
constexpr const char* kBattles = "btl_cnt";
constexpr const char* kPassed = "lst_psed_indx";
constexpr const char* kReward = "lctn_chst_rwed_rcvd";

constexpr const char* kHardLocations = "hrd_loc_s";
constexpr const char* kShowHardMode = "is_shw_hrd_inf";
constexpr const char* kLocations = "loc_s";
constexpr const char* kLastPassed = "lst_loc_indx";

// One for each that is configured now; those that the save does not know yet start afresh.
std::vector<LocationInfo> ReadLocations(const std::vector<LocationData>& configured, const Json& saved) {
  std::vector<LocationInfo> locations;
  for (const LocationData& data : configured) locations.emplace_back(data, saved[locations.size()]);
  return locations;
}

Json WriteLocations(const std::vector<LocationInfo>& locations) {
  Json list = Json::List();
  for (const LocationInfo& each : locations) list.Add(each.ToJson());
  return list;
}

}  // namespace

LocationInfo::LocationInfo(const LocationData& data, const Json& saved)
    : data(&data),
      currentWave(saved[kWave].AsInt()),
      lastPassedWave(saved[kPassed].AsInt()),
      battleCount(saved[kBattles].AsInt()),
      rewardReceived(saved[kReward].AsBool()) {}

Json LocationInfo::ToJson() const {
  return Json::Object(
      {{kWave, currentWave}, {kBattles, battleCount}, {kPassed, lastPassedWave}, {kReward, rewardReceived}});
}

void LocationInfo::SetLastPassedWave(int32_t wave, bool isBonusCode) {
  if (wave >= lastPassedWave || isBonusCode) lastPassedWave = wave;
}

void LocationInfo::StartOver() {
  currentWave = lastPassedWave = battleCount = 0;
  rewardReceived = false;
}

int32_t StorylineState::GetNextLocation() const {
  return std::max(0, std::min(lastPassedLocation, int32_t(maps.locations.size()) - 2) + 1);
}

const LocationInfo* StorylineState::CurrentLocation() const {
  const size_t index = size_t(GetNextLocation());
  return index < locations.size() ? &locations[index] : nullptr;
}

int32_t StorylineState::LastPassedHardLocationIndex() const {
  for (size_t i = hardLocations.size(); i-- > 0;) {
    if (hardLocations[i].IsPassed()) return int32_t(i);
  }
  return -1;
}

int32_t StorylineState::GetNextHardLocation() const {
  return std::min({GetNextLocation(), LastPassedHardLocationIndex() + 1, int32_t(hardLocations.size()) - 1});
}

bool StorylineState::SetPassedLocation(int32_t location, bool isBonusCode) {
  if (location < 0 || size_t(location) >= locations.size()) return false;
  if (!isBonusCode && location <= lastPassedLocation) return false;
  if (isBonusCode) {
    for (size_t i = size_t(location) + 1; i < locations.size(); ++i) locations[i].StartOver();
  }
  lastPassedLocation = location;
  LocationInfo& passed = locations[size_t(location)];
  passed.SetLastPassedWave(passed.CountWaves(), false);
  return true;
}

bool StorylineState::SetLocationState(int32_t location, int32_t wave) {
  if (location < 0 || size_t(location) >= locations.size()) return false;
  LocationInfo& reached = locations[size_t(location)];
  if (wave < reached.CurrentWave()) return false;
  reached.SetCurrentWave(wave);
  return true;
}

void StorylineState::ReadSaveData(const Json& data) {
  lastPassedLocation = data[kLastPassed].AsInt(-1);
  isShowHardMode = data[kShowHardMode].AsBool();
  locations = ReadLocations(maps.locations, data[kLocations]);
  hardLocations = ReadLocations(hardMode.locations, data[kHardLocations]);
}

void StorylineState::CreateSaveData(Json& object) {
  object.Set(kHardLocations, WriteLocations(hardLocations));
  object.Set(kShowHardMode, isShowHardMode);
  object.Set(kLocations, WriteLocations(locations));
  object.Set(kLastPassed, lastPassedLocation);
}

void ActivitiesState::Init() {
  const auto* maps = DI::Get<MapsDataConfig>();
  const auto* hardMode = DI::Get<HardModeConfig>();
  // Without them what was reached there would be forgotten, too.
  if (!maps || maps->locations.empty() || !hardMode)
    throw std::logic_error("The storyline needs its locations, which are not loaded");
  storyline = std::make_unique<StorylineState>(*maps, *hardMode);
  BaseState::Init();
}

}  // namespace Tovaru::Game
