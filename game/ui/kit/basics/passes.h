#pragma once
#include "game/core/configs/common.h"
#include "game/meta/shop/battle_passes.h"

namespace Tovaru::Game {

IBattlePassInstance* FindStartedPass(TypeOfBattlePass kind);  // the first one, or none

}  // namespace Tovaru::Game
