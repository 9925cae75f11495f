#pragma once
#include "framework/core/battle_passes.h"
#include "game/core/configs/main_config.h"
#include "game/core/saved_state.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

using GameCore::Features::BattlePass::IBattlePasses;
using GameCore::Features::BattlePass::IBattlePassInstance;

class INavigation;
class ITimeManager;

// Remembers which battle passes the player has ever had. Without the feature it keeps what was saved.
class BattlePassInfo final : public StateOf<BattlePassInfo, BaseSubState> {
 public:
  explicit BattlePassInfo(const IBattlePasses* passes) : passes(passes) {}
  std::string Key() const override { return "bp_stt"; }
  bool Contains(int32_t id) const {
    return std::find(history->begin(), history->end(), id) != history->end();
  }

  static void Fields(auto& self, auto& field) { field("bp_hstry", self.history); }

 protected:
  void AfterRead() override;

 private:
  void NoteStarted();
  const IBattlePasses* passes;
  InText<std::vector<int32_t>> history;
  engine::Bag bag;
};

// Starts battle passes when what their triggers ask for has happened.
class BattlePassManager {
 public:
  // Any of the passes may be none: then nothing starts.
  BattlePassManager(const MainConfig& config, const StorylineState& storyline, const BattlePassInfo& history,
                    const IBattlePasses* passes, const ITimeManager& time);

  void Init() { TryActivateBattlePass(); }
  void TryActivateBattlePass();
  void PayEnded() const;  // what was earned in passes that are over, and not taken in time
  bool CheckCondition(const BPTrigger* trigger) const;
  std::optional<int32_t> LocationOfFirstPass() const;  // that the player has still to pass

 private:
  bool IsPlayerAtHome() const;
  IBattlePassInstance* Find(int32_t id) const;
  bool IsPassed(int32_t location) const { return storyline.GetNextLocation() > location; }
  bool CanFollow(const BPTrigger& own, int32_t other) const;

  const MainConfig& config;
  const StorylineState& storyline;
  const BattlePassInfo& history;
  const IBattlePasses* passes;
  LazyInject<INavigation> navigation;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
