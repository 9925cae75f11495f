/*
 * Turns the saved state of the event into JSON and back; the inner objects are stored as text, so
 * Read parses them separately.
 */
#include "clans/events/versus/versus_state.h"

namespace Tovaru::Clans {

using engine::Json;

// Two of its members are texts that hold JSON.
Json VersusEventState::ToJson() const {
  // Names in a JSON object are text: point 7 is written as "7", and Read turns it back into 7.
  Json locks = Json::Object();
  for (const auto& [point, time] : Info.BattleDelayTimerList)
    locks.Set(std::to_string(point), engine::Write(time));
  const Json info = Json::Object(
      {{"event_id", Info.Map.id}, {"end_data", Info.Map.endDate}, {"battle_delay_timer_list", locks}});
  return Json::Object({{"versus_event_info", info.Write()},
                       {"versus_event_energy_data", engine::Write(EnergyState).Write()},
                       {"versus_event_showed", VersusEventShowed}});
}

VersusEventState VersusEventState::Read(const Json& saved) {
  // Text that cannot be parsed gives an empty Json, so the reads below fall back to defaults, such
  // as -1 for the end date.
  const auto inner = [&](const char* key) { return Json::TryParse(saved[key].Text()).value_or(Json()); };
  const Json info = inner("versus_event_info");
  VersusEventState state{
      .Info = {.Map = {info["event_id"].AsInt(), info["end_data"].AsLong(-1)}},
      .EnergyState = engine::Read<VersusEventEnergyData>(inner("versus_event_energy_data")),
      .VersusEventShowed = saved["versus_event_showed"].AsBool()};
  for (const auto& [point, time] : info["battle_delay_timer_list"].AsObject())
    state.Info.BattleDelayTimerList[Json(point).AsInt()] = engine::Read<Chronometer::Moment>(time);
  return state;
}

}  // namespace Tovaru::Clans
