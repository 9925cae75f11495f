/*
 * Payloads of the arena alerts: plain data set by the constructors, with callbacks where the
 * player's answer matters. DeclareArenaAlerts ties them to their views. As one payload derives
 * from another, the order in which those two are declared matters.
 */
#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "framework/alerts/alerts.h"
#include "framework/ui/arena/pvp_arena.h"

namespace Tovaru::GameCore::Features::Alerts {

struct PVPArenaBadgeAlert : Alert {
  int32_t League;
  AddressableSprites::AddressableSprite Icon;

  PVPArenaBadgeAlert(int32_t league, AddressableSprites::AddressableSprite icon)
      : League(league), Icon(std::move(icon)) {}
};

struct PVPArenaTopLeagueBadgeAlert : Alert {
  int32_t League;
  AddressableSprites::AddressableSprite Icon;

  PVPArenaTopLeagueBadgeAlert(int32_t league, AddressableSprites::AddressableSprite icon)
      : League(league), Icon(std::move(icon)) {}
};

struct PVPArenaSeasonEndedWithBadgeAlert : Alert {
  int32_t Season;
  int32_t League;

  PVPArenaSeasonEndedWithBadgeAlert(int32_t season, int32_t league) : Season(season), League(league) {}
};

// Carries the same data as its base and is a type of its own so that it gets another template. It
// also passes for its base, so its row has to come first.
struct PVPArenaSeasonEndedWithoutBadgeAlert final : PVPArenaSeasonEndedWithBadgeAlert {
  using PVPArenaSeasonEndedWithBadgeAlert::PVPArenaSeasonEndedWithBadgeAlert;
};

struct PVPArenaEnergyPurchaseAlert : Alert {
  // Not owned: whoever makes the alert must keep the restorer alive for as long as the alert may
  // use it.
  PVPArena::IPVPArenaEnergyRestorer* Restorer;
  Block<> SuccessHandler;
  FailBlock FailHandler;

  PVPArenaEnergyPurchaseAlert(PVPArena::IPVPArenaEnergyRestorer* restorer, Block<> successHandler,
                              FailBlock failHandler)
      : Restorer(restorer), SuccessHandler(std::move(successHandler)), FailHandler(std::move(failHandler)) {}
};

struct PVPArenaLeagueChangedAlert : Alert {
  PVPArena::PVPArenaLeagueChange LeagueChange;
  bool CanTakeLeagueReward;

  PVPArenaLeagueChangedAlert(PVPArena::PVPArenaLeagueChange leagueChange, bool canTakeLeagueReward)
      : LeagueChange(leagueChange), CanTakeLeagueReward(canTakeLeagueReward) {}
};

void DeclareArenaAlerts();

}  // namespace Tovaru::GameCore::Features::Alerts
