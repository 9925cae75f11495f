/*
 * Decides from the host's next location whether quests are open at all and which daily locations
 * are current. A daily trigger reads its location from the configuration, asks the gates when it
 * is started and keeps a yes in isStart, which its save carries over a restart.
 */
#include "game/quests/periods/location_triggers.h"

#include "game/quests/model/trigger_parameters.h"

namespace Tovaru::Game::Quests {

namespace {
constexpr const char* kLocationStartedKey = "sSrt";
constexpr int kDailyLocations = 2;
}  // namespace

bool LocationGates::TryOpen() {
  if (!isOpen && host.NextLocation() >= openLocation) isOpen = true;
  return isOpen;
}

bool LocationGates::IsCurrentDailyLocation(int32_t location) const {
  // The set runs downwards, so this finds the highest location that is not above the next one.
  // With 3, 5, 8 and 12 configured and 9 next, 8 and 5 are current.
  auto reached = dailyLocations.lower_bound(host.NextLocation());
  for (int i = 0; i < kDailyLocations && reached != dailyLocations.end(); ++i, ++reached) {
    if (*reached == location) return true;
  }
  return false;
}

CheckLocationDailyQuestTrigger::CheckLocationDailyQuestTrigger(const TriggerData& data,
                                                               const LocationGates& gates)
    : MainAvailableQuestsTrigger(data.id), gates(gates) {
  if (const auto values = LevelValues(data, 0, 1); !values.empty()) {
    locationIndex = ConvertItem<int32_t>(values[0]);
  } else {
    LogUnreadableParameters(data);
  }
}

bool CheckLocationDailyQuestTrigger::TryStartTrigger() {
  isStart = isStart || gates.IsCurrentDailyLocation(locationIndex);
  return isStart;
}

engine::Json CheckLocationDailyQuestTrigger::CreateSave(bool) const {
  return engine::Json::Object({{kLocationStartedKey, isStart}});
}

void CheckLocationDailyQuestTrigger::LoadSave(const engine::Json& node) {
  isStart = node[kLocationStartedKey].AsBool();
}

}  // namespace Tovaru::Game::Quests
