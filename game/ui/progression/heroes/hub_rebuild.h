#pragma once
#include "engine/tween/tween.h"
#include "foundation/base/di.h"

namespace Tovaru::Game {

class BattleManager;

// Sets the location behind the hub up again, with the heroes who are in the slots now. A burst of requests
// is one rebuild, rebuilds never overlap, and none touches a battle.
class HubRebuild final : public engine::Referable {
 public:
  void Request();
  bool IsBusy() const { return isRunning || delay.IsActive(); }
  engine::Task<> ShowLoader();  // for as long as it is busy

 private:
  engine::Task<> Run();
  engine::Task<> Rebuild();
  engine::Task<bool> WaitForLocation(bool isOpen);
  bool MayRebuild() const;

  LazyInject<BattleManager> battles;
  engine::Tween delay;
  bool isRunning = false, isWantedAgain = false;
};

}  // namespace Tovaru::Game
