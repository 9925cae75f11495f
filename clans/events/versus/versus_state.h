#pragma once
#include "clans/events/versus/versus_data.h"
#include "framework/time/moment.h"

namespace Tovaru::Clans {

// What belongs to one map.
struct VersusEventInfo {
  struct Attack {
    int32_t Id = -1;
    bool Win = false;
  };

  GameCore::Features::Events::EventKey Map{.endDate = -1};
  std::map<int32_t, Chronometer::Moment> BattleDelayTimerList;  // by point: until when it is locked
  // These are not saved. The first is the id of a battle whose start was not answered; two are for the map's
  // effects.
  std::string UnansweredBattle;
  Attack LastAttackedPointStatus;
  bool NeedToShowStars = false;
};

struct VersusEventState {
  VersusEventInfo Info;
  VersusEventEnergyData EnergyState;
  bool VersusEventShowed = false;  // it has been explained to the player

  engine::Json ToJson() const;
  static VersusEventState Read(const engine::Json& saved);  // what is missing or damaged is as at first
};

}  // namespace Tovaru::Clans
