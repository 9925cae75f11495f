#pragma once
#include "clans/events/clan_event.h"
#include "clans/events/versus/game_module.h"
#include "clans/events/versus/versus_battles.h"
#include "clans/events/versus/versus_prize.h"
#include "clans/events/versus/versus_refills.h"
#include "clans/events/versus/view_config.h"
#include "engine/core/hold.h"

namespace Tovaru::Clans {

class ClanCore;

// Three clans fight over the points of a map. An attack costs energy and is a battle of the game, whose stars
// count for the clan. When the map ends, each player may take the chest of his clan's place.
//
// While it is switched off, or no game has brought its module, whatever would ask the server fails.
class VersusEvent final : public ClanEvent, public GameCore::Features::Events::IEventRouteHandler {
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

  // ---- What the player can do ----
  VersusBattles& Battles() { return battles; }
  const VersusBattles& Battles() const { return battles; }
  VersusRefills& Refills() { return refills; }
  const VersusRefills& Refills() const { return refills; }
  VersusPrize& Prize() { return prize; }

  // ---- The map ----
  // None before the first answer. Each answer brings a new one, whole, with its players and clans.
  const VersusDataPtr& Data() const { return data; }
  const VersusEventState& State() const { return state; }
  // Callers share one request, and go on in their order before OnEventStateChanged. A failure keeps the data.
  Outcome GetMainInfo();
  // Held by whoever shows results that change no more: the server may have begun the next map by then, which
  // is asked for once nobody looks at them.
  engine::Hold& Results() { return results; }
  int64_t TimeLeft() const;  // seconds of the battle phase; none or less once it is over, or unknown
  // By the clock the phase has ended or energy has grown, and the data don't say so.
  bool IsOutOfDate() const;
  int32_t GetCurrentPlaceByClan() const;  // 0 when it has none
  const VersusEventEnergyData& Energy() const { return *state.EnergyState; }
  int64_t RegenLeft() const;  // seconds until the next unit of energy
  const engine::Event<>& OnEnergyStateChanged() const { return stateRead; }  // out of the save

  void MarkShowed() { state.VersusEventShowed = true; }
  bool TakeStarsToShow() { return std::exchange(state.Info->NeedToShowStars, false); }  // once after a win

  // ---- For the calendar ----
  int32_t EventTypeId() const override { return Calendar::Constants::VersusEvent; }
  bool IsRouteAvailable() const override { return IsAtWork(); }  // a map that is not there yet loads itself
  void OpenEvent(const CalendarItem&) override;
  static void OpenMap();

  // ---- For its parts ----
  bool IsAtWork() const { return isEnabled && game && isConnected; }
  static AsyncResult Disabled();  // the answer while it is not
  const VersusEventConfig& Config() const { return config; }
  IVersusGeneratedEventState* GeneratedState() const { return generatedEventState; }
  std::string PlayerId() const;
  std::string ClanId() const;  // "" without one
  void TakeEnergy(const engine::Json& response);

  engine::Json ToJson() const;
  void FromJson(const engine::Json& section);

 private:
  using Calendar = GameCore::Features::Events::EventsFeature;

  void ExecuteEvent() override;
  engine::Task<> AnswerCallers();
  Outcome Publish(VersusDataPtr next);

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
  engine::Hold results;
  std::optional<engine::Completion<AsyncResult>> callers;  // of the request that is under way
  engine::EventSource<> stateRead;
  engine::Subscription clanChanges;

  VersusBattles battles{*this, state};
  VersusRefills refills{*this};
  VersusPrize prize{*this};
};

}  // namespace Tovaru::Clans
