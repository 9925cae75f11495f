#pragma once
#include "game/core/configs/main_config.h"
#include "game/core/game_configs.h"

namespace Tovaru::Game {

MainConfig& LoadMainConfig(GameConfigs& configs);       // first, because others are loaded as it says
engine::Task<> LoadOtherConfigs(GameConfigs& configs);  // all at the same time

}  // namespace Tovaru::Game
