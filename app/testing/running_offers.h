#pragma once
#include "app/testing/played_game.h"
#include "framework/core/tqgc.h"
#include "framework/time/time_module.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/offers/offers_manager.h"
#include "game/meta/offers/offers_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {

inline auto& TheOffers() { return The<GameCore::Features::Offers::OffersFeature>(); }

// The named players are through with all offers. After this they have never had one.
inline void ForgetOffers() { TheOffers().PrepareFromSave(engine::Json::Object({{"vrsn", 1}})); }

inline void OpenGroupsUpTo(const char* category, int32_t level) {
  auto& upgrades = The<MetaUpgradeManager>();
  while (upgrades.GetCategory(category)->Level() < level && upgrades.UpgradeCategory(category, true)) {
  }
}

// These run for a day from now, whatever their triggers say, and no others. The player has seen them, and has
// what they build on.
inline void RunOffers(std::initializer_list<std::string> ids) {
  engine::Json runs = engine::Json::List();
  for (const std::string& id : ids) {
    if (id == "light_archers" || id == "blasting_bolts")
      OpenGroupsUpTo("attack", id == "light_archers" ? 3 : 5);
    if (id == "fire_ring") OpenGroupsUpTo("defence", 5);
    The<OffersState>().SetOfferViewed(id);
    const int64_t now = The<Chronometer::TimeModule>().TotalTime();
    runs.Add(
        engine::Write(OfferActivation{.Id = id, .StartTime = now, .DurationOn = true, .Duration = 86400}));
  }
  // Screens look again when the refresh stops this one.
  runs.Add(engine::Write(OfferActivation{.Id = "none"}));
  TheOffers().PrepareFromSave(engine::Json::Object({{"vrsn", 1}, {"actvtns", runs}}));
  TheOffers().RefreshActivations();
}

inline void OpenOffer(app::PlayedGame& game, const std::string& id) {
  RunOffers({id});
  game.driver->Tap("MiniOffer");
  game.driver->WaitFor("OfferScreen/Page");
  game.driver->Wait(1);
}

}  // namespace Tovaru::Game
