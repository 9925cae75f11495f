/*
 * Adds purchased double-speed time and carries the remaining time and the switch to and from JSON.
 */
#include "game/meta/speed/battle_speed_info.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

void BattleSpeedInfo::AddTime(const BattleRewardConfig& config, int32_t package) {
  // A package outside the table is logged and leaves the timer as it was.
  if (package < 0 || package >= std::ssize(config.speedX2Time))
    return DebugUtils::Error("BattleSpeedInfo",
                             engine::Format("\"speed_x2_time\" has no entry {0}", package));
  timer += double(config.speedX2Time[size_t(package)]);
}

void BattleSpeedInfo::LoadSaveData(const engine::Json& saved) {
  // Without a saved time, both fields keep their present values.
  if (!saved.Has("btl_spd_time")) return;
  timer = saved["btl_spd_time"].AsDouble();
  isActive = saved["btl_spd_active"].AsBool();
}

engine::Json BattleSpeedInfo::CreateSaveData() const {
  return engine::Json::Object({{"btl_spd_time", timer}, {"btl_spd_active", isActive}});
}

}  // namespace Tovaru::Game
