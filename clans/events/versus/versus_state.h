#pragma once
#include "clans/events/versus/versus_data.h"
#include "foundation/base/text_fields.h"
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
  std::string UnansweredBattle;  // the id of one that was asked for; it may have cost its energy
  // For the map's effects. They are not saved.
  Attack LastAttackedPointStatus;
  bool NeedToShowStars = false;

  static void Fields(auto& self, auto& field) {
    field("event_id", self.Map.id);
    field("end_data", self.Map.endDate);
    field("battle_delay_timer_list", self.BattleDelayTimerList);
    field("unanswered_battle", self.UnansweredBattle);
  }
};

struct VersusEventState {
  InText<VersusEventInfo> Info;
  InText<VersusEventEnergyData> EnergyState;
  bool VersusEventShowed = false;  // it has been explained to the player

  static void Fields(auto& self, auto& field) {
    field("versus_event_info", self.Info);
    field("versus_event_energy_data", self.EnergyState);
    field("versus_event_showed", self.VersusEventShowed);
  }
};

}  // namespace Tovaru::Clans
