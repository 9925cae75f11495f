#pragma once
#include "clans/core/results.h"
#include "clans/events/clan_event.h"
#include "clans/events/versus/game_module.h"
#include "clans/events/versus/versus_state.h"
#include "clans/events/versus/view_config.h"
#include "framework/meta/events/events_feature.h"

namespace Tovaru::Clans {

class ClanCore;
struct Deal;

// Three clans fight over the points of a map. An attack costs energy and is a battle of the game, whose stars
// count for the clan. When the map ends, each player may take the chest of his clan's place.
//
// While it is switched off, or no game has brought its module, whatever would ask the server fails.
class VersusEvent final : public ClanEvent,
                          public GameCore::Features::Events::IEventRouteHandler,
                          public GameCore::Features::Events::IEventRewardHandler {
 public:
  using CalendarItem = GameCore::Features::Events::EventsItemData;

  VersusEvent(ClanCore& core, bool isEnabled, const VersusEventViewConfig& views)
      : core(core), isEnabled(isEnabled), views(views) {}
  ~VersusEvent() override;
  void Initialize(IVersusEventGameModule& module, VersusEventConfig given);  // before the game connects
  void OnGameConnected();

  EventType Type() const override { return EventType::Versus; }
  bool EventInProcess() const override { return TimeLeft() > 0; }
  bool IsVersusEnabled() const { return isEnabled; }
  ClanCore& Core() const { return core; }
  const VersusEventViewConfig& EventViewConfig() const { return views; }
  IVersusEventGameModule* GameModule() const { return game.Get(); }

  // ---- The map ----
  // None before the first answer. Each answer brings a new one, whole, with its players and clans.
  const VersusDataPtr& Data() const { return data; }
  const VersusEventState& State() const { return state; }
  // Callers share one request, and go on in their order before OnEventStateChanged. A failure keeps the data.
  Outcome GetMainInfo();
  int64_t TimeLeft() const;  // seconds of the battle phase; none or less once it is over, or unknown
  // By the clock the phase has ended or energy has grown, and the data don't say so.
  bool IsOutOfDate() const;
  int32_t GetCurrentPlaceByClan() const;  // 0 when it has none

  void MarkShowed() { state.VersusEventShowed = true; }
  bool TakeStarsToShow() { return std::exchange(state.Info.NeedToShowStars, false); }  // once after a win

  // ---- Battles ----
  int64_t LockLeft(int32_t pointId) const;  // seconds; 0 when it may be attacked
  // Over when the game has been handed the battle, or the server has refused it.
  Outcome StartBattle(int32_t pointId, Block<> onEnd = {}, bool canDecreaseEnergy = true);
  engine::Task<> SendBattleFinished(int32_t pointId, std::string battleId, bool win, int32_t score);
  Outcome ConfirmBattleEnd();                     // calls onEnd, and hands the game the data after the battle
  bool LoadBattle() const { return loadBattle; }  // a start waits for the server
  bool BattleStarted() const { return battleStarted; }

  // ---- Energy ----
  const VersusEventEnergyData& Energy() const { return state.EnergyState; }
  int64_t RegenLeft() const;  // seconds until the next unit
  int32_t EnergyRestoreCount() const { return int32_t(config.TimeEnergyRestorePrices.size()); }
  double GetEnergyResetPriceById(int32_t index) const;  // beyond the list, the last one
  Outcome BuyFullEnergy(double price);
  // Asks first how many are left. It also succeeds, for nothing, when it turns out that no refill is left.
  Outcome PurchaseEnergy(int32_t index);
  const engine::Event<>& OnEnergyStateChanged() const { return stateRead; }  // out of the save

  // ---- The prize. A claim pays at once; an alert then presents the chest ----
  // The result says whether there was one to pay. `onTaken` is for the player's answer to that alert.
  Reply<bool> GetReward(Block<> onTaken = {});

  // ---- For the calendar ----
  int32_t EventTypeId() const override { return Calendar::Constants::VersusEvent; }
  bool IsRouteAvailable() const override { return IsAtWork(); }  // a map that is not there yet loads itself
  void OpenEvent(const CalendarItem&) override;
  void TakeEventReward(const CalendarItem& item, Block<> onGranted) override;
  bool IsRewardTaken(int64_t endDate) const {
    return calendar && calendar->IsContainsInRewardsTaken(endDate);
  }
  static void OpenMap();

  engine::Json ToJson() const;
  void FromJson(const engine::Json& section);

 private:
  using Calendar = GameCore::Features::Events::EventsFeature;

  void ExecuteEvent() override;
  bool IsAtWork() const { return isEnabled && game && isConnected; }
  std::string PlayerId() const;
  std::string ClanId() const;
  engine::Task<> AnswerCallers();
  Reply<engine::Json> AskInfo();
  Reply<VersusDataPtr> LoadData();
  Outcome Publish(VersusDataPtr next);
  void TakeEnergy(const engine::Json& response);
  Outcome ReportBattle(Deal deal);
  Outcome GoOnWithPrize(Deal deal);
  bool PayPrize(const engine::Json& terms, const VersusEventData* map, Block<> onTaken);
  bool AwardPrize(int32_t place, Block<> onTaken);
  void CountForBadges(const VersusEventData* map) const;

  ClanCore& core;
  bool isEnabled, isConnected = false;
  const VersusEventViewConfig& views;
  engine::Ref<IVersusEventGameModule> game;
  VersusEventConfig config;
  engine::Ref<Calendar> calendar;

  VersusEventState state;
  IVersusGeneratedEventState* generatedEventState = nullptr;  // the game's
  engine::Json generatedEventStateSave;
  VersusDataPtr data;
  std::optional<engine::Completion<AsyncResult>> callers;  // of the request that is under way
  bool loadBattle = false, battleStarted = false, isPurchasing = false;
  Block<> endBattle;
  engine::EventSource<> stateRead;
  engine::Subscription clanChanges;
};

}  // namespace Tovaru::Clans
