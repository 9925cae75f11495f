#pragma once
#include "framework/alerts/alerts.h"

// What an arena of player against player would ask the game to show. This game has none.
namespace Tovaru::Clans::Model {

struct PVPArenaBuyEnergyAlert final : GameCore::Features::Alerts::GameAlert {};
struct PVPArenaLeagueProgressAlert final : GameCore::Features::Alerts::GameAlert {};
struct PVPArenaOfflineBattlesAlert final : GameCore::Features::Alerts::GameAlert {};
struct PVPArenaSeasonEndAlert final : GameCore::Features::Alerts::GameAlert {};
struct PVPArenaTutorialAlert final : GameCore::Features::Alerts::GameAlert {};

}  // namespace Tovaru::Clans::Model
