#pragma once
#include "game/api/battle.h"
#include "game/meta/versus/clans_versus_state.h"

namespace Tovaru::Game {

// The game's side of the wars between clans, as far as the player's own progress goes.
class ClansVersusManager final : public IClansVersusManager {
 public:
  ClansVersusManager(const ClansVersusState& state, const ActivitiesState& activities)
      : state(state), activities(activities) {}
  void Init(const ClansVersusConfig& config) { openLocation = config.openClansId; }

  bool IsClansOpen() const { return activities.Storyline().LastPassedLocation() >= openLocation; }
  bool StartBattle() const override { return state.CurrentBattleId().has_value(); }

  // Of the calendar as it was loaded last, whatever the types of its events.
  int32_t CountRewardAvailable() const;
  bool IsRewardAvailable() const { return CountRewardAvailable() > 0; }
  bool IsAnyOfCurrentsEventsStarted() const;

 private:
  const ClansVersusState& state;
  const ActivitiesState& activities;
  int32_t openLocation = 0;
};

}  // namespace Tovaru::Game
