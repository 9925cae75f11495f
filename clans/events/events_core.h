#pragma once
#include "clans/core/modules/clan_module.h"
#include "clans/core/modules/module_roles.h"
#include "clans/events/battle/battle_event.h"
#include "clans/events/versus/versus_event.h"

namespace Tovaru::Clans {

// The file that the clans' configuration names as "clanEvents".
struct ClanEventsSettings {
  bool battleEventEnabled = false, versusEventEnabled = false;
  std::string battleEventCard, versusEventCard;  // templates
  VersusEventViewConfig eventViewConfig;

  // Whether it has a card and a screen of the game's own. The versus event brings its screens along.
  bool IsEventSupported(EventType type) const { return type == EventType::Battle && battleEventEnabled; }

  static void Fields(auto& self, auto& field) {
    field("battleEventEnabled", self.battleEventEnabled);
    field("battleEventCard", self.battleEventCard);
    field("versusEventEnabled", self.versusEventEnabled);
    field("eventViewConfig", self.eventViewConfig);
    field("versusEventCard", self.versusEventCard);
  }
};

// The module that owns both events. Each of them is there also while it is switched off.
class EventsCore final : public ClanModule, public IClanEvents {
 public:
  EventsCore(ClanCore& core, ClanEventsSettings settings);

  const ClanEventsSettings& EventSettings() const { return settings; }
  Clans::BattleEvent& BattleEvent() { return battle; }
  Clans::VersusEvent& VersusEvent() { return versus; }

  ClanEvent* GetEventWithCard();                                                        // or none
  std::string GetCardPrefabForEvent(const ClanEvent* event) const;                      // its template, or ""
  const engine::Event<EventType>& OnEventStateChanged() const { return stateChanged; }  // of supported ones

  void UpdateBattleData(int64_t battleId, int64_t nextBattleTime, bool haveBattle) override {
    battle.UpdateBattleData(battleId, nextBattleTime, haveBattle);
  }
  void OnClanLeaved() override { battle.UpdateBattleData(-1, -1, false); }

  std::string SaveKey() const override { return "evntsCr"; }
  void OnGameConnected() override { versus.OnGameConnected(); }
  engine::Json ToJson() const override;
  void FromJson(const engine::Json& section) override;

 private:
  void EventStateChanged(ClanEvent& event);

  ClanEventsSettings settings;
  Clans::BattleEvent battle;
  Clans::VersusEvent versus;
  engine::EventSource<EventType> stateChanged;
  engine::Bag bag;
};

// None without clans, or when the module is switched off.
EventsCore* FindEventsCore();
VersusEvent* FindVersusEvent();

void DeclareClanEvents();

}  // namespace Tovaru::Clans
