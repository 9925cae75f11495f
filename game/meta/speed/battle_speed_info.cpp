#include "game/meta/speed/battle_speed_info.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

void BattleSpeedInfo::AddTime(const BattleRewardConfig& config, int32_t package) {
  if (package < 0 || package >= std::ssize(config.speedX2Time))
    return DebugUtils::Error("BattleSpeedInfo",
                             engine::Format("\"speed_x2_time\" has no entry {0}", package));
  timer += double(config.speedX2Time[size_t(package)]);
}

}  // namespace Tovaru::Game
