#pragma once
#include "clans/core/model/clan.h"
#include "clans/core/results.h"
#include "clans/events/battle/battle.h"
#include "clans/events/clan_event.h"

namespace Tovaru::Clans {

class ClanCore;

// Follows the clan battle that the player's main info names. After it each clan has a reward for its place,
// and the best players one of their own.
class BattleEvent final : public ClanEvent {
 public:
  // "battle" in the "events" of the clans' parameters.
  struct Defaults {
    float timeToAlert = 0;  // seconds before the next battle from which it is announced
    int32_t numberOfPersonalPrizes = 0;
    std::map<std::string, std::string> additionalInfo;

    std::string GetAdditionalString(const std::string& key, std::string otherwise) const;
    float GetAdditionalFloat(const std::string& key, float otherwise) const;

    static void Fields(auto& self, auto& field) {
      field("time_to_alert", self.timeToAlert);
      field("pers_prizes_count", self.numberOfPersonalPrizes);
      field("additional_info", self.additionalInfo);
    }
  };

  BattleEvent(ClanCore& core, Defaults defaults) : core(core), defaults(std::move(defaults)) {}

  EventType Type() const override { return EventType::Battle; }
  bool EventInProcess() const override;  // it is near, runs, or still owes the player something
  void StopEvent() override;

  const Defaults& Params() const { return defaults; }
  const std::shared_ptr<Clans::Battle>& Battle() const { return battle; }  // or none
  int64_t NextBattleTime() const { return nextBattleTime; }
  bool HaveBattle() const { return haveBattle; }
  const std::vector<UserPtr>& LeaderTop() const { return leaderTop; }

  void UpdateBattleData(int64_t id, int64_t nextTime, bool isRunning);
  void SynchronizeBattle(bool force);  // unforced, once in two minutes; never two at a time
  bool IsSynchronizeSuccess() const { return !synchronizeFailed; }
  const engine::Event<>& OnSynchronizeFinished() const { return finished; }  // and after a claim

  // ---- Rewards ----
  bool IsBattleRewardTaken(int64_t id) const { return saved.lastTakenRewardBattleId >= id; }
  void TakeBattleReward();

  int32_t TakeRewardPosition() const;  // of the player among the leaders, from 1; or -1
  bool IsTopRewardPlace(int32_t place) const {
    return place >= 1 && place <= defaults.numberOfPersonalPrizes;
  }
  bool IsPlayerOnTop() const { return IsTopRewardPlace(TakeRewardPosition()); }
  bool IsTopRewardTaken(int64_t id) const { return saved.lastTakenTopRewardId >= id; }
  bool CanTakeTopReward() const { return battle && !IsTopRewardTaken(battle->Id()) && IsPlayerOnTop(); }
  bool IsTopRewardTakeOnProcess() const { return isClaiming; }
  engine::Task<> TakeTopReward();

  bool CanWeSendAnalytics() const { return saved.lastTopPositionIdInAnalytics < TakeRewardPosition(); }
  void ReplaceLastTopPositionIdInAnalytics() { saved.lastTopPositionIdInAnalytics = TakeRewardPosition(); }

  engine::Json ToJson() const { return engine::Write(saved); }
  void FromJson(const engine::Json& section);

 private:
  struct Saved {
    int64_t lastTakenRewardBattleId = 0, lastTakenTopRewardId = 0, lastTopPositionIdInAnalytics = 0;

    static void Fields(auto& self, auto& field) {
      field("rwrd_id", self.lastTakenRewardBattleId);
      field("rwrd_top_key", self.lastTakenTopRewardId);
      field("lst_top_anltcs_key", self.lastTopPositionIdInAnalytics);
    }
  };

  void ExecuteEvent() override { SynchronizeBattle(false); }
  engine::Task<> Synchronize();
  Outcome LoadBattle();
  Outcome LoadLeaders();

  ClanCore& core;
  Defaults defaults;
  Saved saved;
  int64_t battleId = 0, nextBattleTime = -1;
  bool haveBattle = false;
  std::shared_ptr<Clans::Battle> battle;
  std::vector<UserPtr> leaderTop;
  int64_t nextSynchronizationTime = 0;  // by itself
  bool needNotify = false;              // nobody has been told of this battle yet
  bool onSynchronize = false, synchronizeFailed = false, isClaiming = false;
  engine::EventSource<> finished;
};

}  // namespace Tovaru::Clans
