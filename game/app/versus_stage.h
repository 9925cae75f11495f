#pragma once
#include "engine/core/task.h"
#include "game/meta/versus/versus_stage.h"

namespace Tovaru::Game {

// Alerts that are open meanwhile are hidden, and come back afterwards.
class VersusStage final : public IVersusStage {
 public:
  using IsOffered = void;

  void StartBattle(VersusPointInfo& point, std::string battleId, BattleCalls calls) override {
    Fight(&point, std::move(battleId), std::move(calls)).Forget();
  }
  bool ShowChest(ChestTakeResult chest) override;

 private:
  static engine::Task<> Fight(VersusPointInfo* point, std::string battleId, BattleCalls calls);
  static engine::Task<> VisitChest(ChestTakeResult chest);
};

}  // namespace Tovaru::Game
