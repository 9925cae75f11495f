#pragma once
#include "engine/tween/tween.h"
#include "game/api/battle_flow.h"
#include "game/battle/flow/lifecycle/battle_stage.h"
#include "game/battle/flow/rewards/currency_multiply_manager.h"
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"

namespace Tovaru::Game {

class SlotManager;
class TimeManager;

// The wish for a battle outside of the story, or for a demo behind an offer.
struct CustomBattleData {
  std::shared_ptr<LocationInfo> location;  // see Borrow
  BattleType type = BattleType::None;
  std::string castleRigId, castleUnitRigId;  // only for demos: in a battle the player's own looks hold
  std::string locationViewId;                // empty: the location's own
  std::vector<std::string> heroesId;
  MetaProperties upgrades;
  int32_t locationIndex = 0;

  const std::string& ViewId() const;
};

// Where everybody starts, pauses and leaves battles, and asks for a location behind the hub. It makes the
// records and tells of each change; the stage does what takes time, and sets the field's phase as it goes.
// Found in "core".
class BattleManager final : public IBattleFlow, public engine::Referable {
 public:
  BattleManager(IBattleStage& stage, BattleState& state, StorylineState& storyline, MetaState& meta,
                TimeManager& time);
  ~BattleManager() override;

  // ---- Battles ----
  // Nothing happens while another start is under way.
  void StartBattle(int32_t locationIndex) override;
  void StartCustomBattle(CustomBattleData data);
  void StartHellModeBattle() override;
  void StartHardModeBattle(int32_t locationIndex);
  void EndBattle(const BattleInfo& info);  // its end screen is about to open
  void TakeDoubledReward();                // which is offered there
  void CloseBattle() override;

  bool IsBattle() const override;  // from the start until the end screen
  bool IsStarting() const { return Is(FieldPhase::Starting); }
  bool IsClosing() const { return Is(FieldPhase::Closing); }
  BattleType CurrentBattleType() const override { return type; }

  // Once a battle has its result it cannot be paused any more.
  void SetPauseState(bool isPaused) override;
  bool IsPausing() const { return isPausing || isBehindAlert; }
  void SetBattleSpeed(int32_t index);
  void InitBattleSpeed();  // the default one, without a pause

  // ---- The location behind the hub; none of this replaces a battle ----
  // Sets up the story's anew, with the army as it is now and with enemies. It also happens by itself whenever
  // that army changes.
  engine::Task<> RespawnEnemyHubStoryLocation();
  engine::Task<> BringHub();  // the same where it is not there or coming; a battle that begins ends the wait
  bool IsHubChanging() const override { return Is(FieldPhase::Opening) || armyChange.IsActive(); }
  engine::Task<> OpenCustomLocation(CustomBattleData data);
  engine::Task<> CloseLocation();
  void StartSpawnHubEnemy();
  void EndSpawnHubEnemy();
  void SetDemoState(bool isOn) { isDemo = isOn; }

  bool IsLocationOpen() const override { return state.IsLocationOpen(); }
  bool IsHubSpawn() const { return Is(FieldPhase::HubSpawn); }
  bool IsDemo() const override { return isDemo; }
  void SetCastleRigId(std::string id) override;
  void SetCastleUnitRigId(std::string id) override;

  const engine::Event<int32_t>& OnStartBattle() const override { return started; }
  const engine::Event<BattleType, int32_t>& OnStartCustomBattle() const override { return startedCustom; }
  const engine::Event<const BattleProgress&>& OnEndBattle() const override { return ended; }
  const engine::Event<int32_t>& OnCloseBattle() const override { return closed; }

 private:
  bool Is(FieldPhase phase) const { return state.Phase().Get() == phase; }
  bool Start(BattleType kind, IBattleStage::MakeRecord create);
  void StartWithOwnArmy(std::shared_ptr<LocationInfo> location, BattleType kind, int32_t locationIndex);
  void CreateStorylineBattle(int32_t locationIndex);
  void CreateCustomBattle(const CustomBattleData& data, bool isDemo);
  bool IsFieldFree() const;
  void OnArmyChanged();
  void OnPhase(FieldPhase phase);
  int32_t CurrentLocation() const { return state.Info() ? state.Info()->CurrentLocation() : 0; }
  bool IsFought() const;
  void ApplySpeed();
  void HoldBehindAlert();
  void SpendDoubleSpeed();

  IBattleStage& stage;
  BattleState& state;
  StorylineState& storyline;
  MetaState& meta;
  TimeManager& time;
  BattleCurrencyManager wallet;
  BattleUpgradeManager upgrades;
  CurrencyMultiplyManager multiplier;
  LazyInject<SlotManager> slots;

  bool isPausing = false, isBehindAlert = false, isDemo = false;
  BattleType type = BattleType::None;
  int32_t speedIndex = 0;
  engine::Subscription badgeBlocker;
  engine::Tween armyChange;  // until it is shown

  engine::EventSource<int32_t> started, closed;
  engine::EventSource<BattleType, int32_t> startedCustom;
  engine::EventSource<const BattleProgress&> ended;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
