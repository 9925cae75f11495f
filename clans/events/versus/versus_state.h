#pragma once
#include "clans/events/versus/versus_data.h"

namespace Tovaru::Clans {

// What belongs to one map.
struct VersusEventInfo {
  struct Attack {
    int32_t Id = -1;
    bool Win = false;
  };

  int64_t EndDate = -1;
  std::map<int32_t, int64_t> BattleDelayTimerList;  // by point: until when it is locked
  // These two are for the map's effects, and are not saved.
  Attack LastAttackedPointStatus;
  bool NeedToShowStars = false;
};

// A prize that the server was asked for, and may have given.
struct VersusClaim {
  int64_t endDate = 0;  // of its map
  int32_t place = 0;
  bool operator==(const VersusClaim&) const = default;
};

struct VersusEventState {
  VersusEventInfo Info;
  VersusEventEnergyData EnergyState;
  bool VersusEventShowed = false;  // it has been explained to the player
  std::optional<VersusClaim> OpenClaim;

  engine::Json ToJson() const;
  static VersusEventState Read(const engine::Json& saved);  // what is missing or damaged is as at first
};

}  // namespace Tovaru::Clans
