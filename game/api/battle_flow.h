#pragma once
#include "engine/core/event.h"
#include "game/api/battle.h"

namespace Tovaru::Game {

// Battles from their start to their end, as the rules around them see it. Found in "core" once the game's
// scene is loaded, which is after all managers were made. Screens use the BattleManager itself.
class IBattleFlow : public IBattleManager {
 public:
  virtual void StartBattle(int32_t locationIndex) = 0;
  virtual void StartHellModeBattle() = 0;
  virtual void CloseBattle() = 0;  // leaves it for the hub
  virtual void SetPauseState(bool isPaused) = 0;

  virtual const engine::Event<int32_t>& OnStartBattle() const = 0;  // of the story; with the location
  virtual const engine::Event<BattleType, int32_t>& OnStartCustomBattle() const = 0;
  virtual const engine::Event<const BattleProgress&>& OnEndBattle() const = 0;  // IsBattle is still true
  virtual const engine::Event<int32_t>& OnCloseBattle() const = 0;
  virtual BattleType CurrentBattleType() const = 0;  // of the one that was started last

  // The location behind the hub.
  virtual bool IsLocationOpen() const = 0;
  virtual bool IsHubChanging() const = 0;  // it is being set up

  // Looks in the record of the battle or location that is there; nothing without one.
  virtual void SetCastleRigId(std::string id) = 0;
  virtual void SetCastleUnitRigId(std::string id) = 0;
};

}  // namespace Tovaru::Game
