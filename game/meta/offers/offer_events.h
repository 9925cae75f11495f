/*
 * Defines the events by which play reaches the offers, and the functions that send them. An
 * event's base class decides which of the two register functions takes it. The structs only carry
 * values: a caller builds one in place and passes it by reference.
 */
#pragma once
#include "framework/core/offer_events.h"
#include "framework/meta/events/events_data.h"
#include "game/api/keys.h"

// How the game tells the offers what the player does. Without offers the event is dropped.
//
//   OfferEvents::RegisterTriggerEvent(SlotLevelUpTriggerEvent(index, level));
namespace Tovaru::Game {

using GameCore::Features::Offers::OfferLifetimeEvent;
using GameCore::Features::Offers::OfferTriggerEvent;

namespace OfferEvents {
void RegisterTriggerEvent(const OfferTriggerEvent& event);
void RegisterLifetimeEvent(const OfferLifetimeEvent& event);
void RefreshActivations();
}  // namespace OfferEvents

struct BattleStartTriggerEvent final : OfferTriggerEvent {};  // comes when a battle of the story ends

struct ChestOpenTriggerEvent final : OfferTriggerEvent {};

struct LocationPassedTriggerEvent final : OfferTriggerEvent {
  explicit LocationPassedTriggerEvent(int32_t location) : locationIndex(location) {}
  int32_t locationIndex;
};

struct WavePassedTriggerEvent final : OfferTriggerEvent {
  // Location first, then wave: both are int32_t, so a swapped call compiles without complaint.
  WavePassedTriggerEvent(int32_t location, int32_t wave) : locationIndex(location), waveId(wave) {}
  int32_t locationIndex, waveId;
};

struct PropertyLevelUpTriggerEvent final : OfferTriggerEvent {
  // The id is taken by value and moved in, so the event owns its text and does not depend on the
  // caller's string.
  PropertyLevelUpTriggerEvent(std::string id, int32_t level)
      : propertyId(std::move(id)), propertyLevel(level) {}
  std::string propertyId;
  int32_t propertyLevel;
};

struct BuyPackOfStatsTriggerEvent final : OfferTriggerEvent {
  explicit BuyPackOfStatsTriggerEvent(std::string group) : groupId(std::move(group)) {}
  std::string groupId;
};

struct SlotLevelUpTriggerEvent final : OfferTriggerEvent {
  // The index comes before the level, and as they share a type the compiler cannot notice an
  // exchange.
  SlotLevelUpTriggerEvent(int32_t index, int32_t level) : slotIndex(index), slotLevel(level) {}
  int32_t slotIndex, slotLevel;
};

struct VersusEventTriggerEvent final : OfferTriggerEvent {
  explicit VersusEventTriggerEvent(GameCore::Features::Events::EventKey war) : war(war) {}
  GameCore::Features::Events::EventKey war;
};

// This one goes through RegisterLifetimeEvent, unlike the trigger events above.
struct CategoryUpgradeLifetimeEvent final : OfferLifetimeEvent {
  explicit CategoryUpgradeLifetimeEvent(UnitPropertyCategoryKey key) : categoryKey(std::move(key)) {}
  UnitPropertyCategoryKey categoryKey;
};

}  // namespace Tovaru::Game
