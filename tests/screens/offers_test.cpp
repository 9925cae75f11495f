/*
 * Registers samples of the offer screens: two set several offers running and look at the page that
 * holds them, and the rest open a single offer by its id. SCREEN turns each body into a function
 * and registers it as a test before main runs. The offers opened through WatchDemo use the late
 * player and get extra time.
 */
#include "app/testing/running_offers.h"
#include "tests/screens/sample.h"

namespace {

using app::TestPlayer;
using namespace Tovaru::Game;

// Lets five more seconds pass after opening, on top of the wait that every sample gets before it
// is looked at.
void WatchDemo(app::PlayedGame& game, const std::string& id) {
  OpenOffer(game, id);
  game.driver->Wait(5);
}

}  // namespace

SCREEN(MiniOffers, "hub/home/page", .players = {TestPlayer::Late}) {
  RunOffers({"starter", "wizard", "gothic", "treasure"});
}

SCREEN(OffersInShop, "shop/page", .players = {TestPlayer::Late}) {
  RunOffers({"wizard", "starter"});
  game.driver->Tap("ShopTab");
}

SCREEN(StarterOffer, "shop/offers/screen", .players = {TestPlayer::PastTutorial}) {
  OpenOffer(game, "starter");
}

SCREEN(WizardOffer, "shop/offers/screen", .players = {TestPlayer::PastTutorial}) {
  OpenOffer(game, "wizard");
}

SCREEN(TreasureOffer, "shop/offers/screen", .players = {TestPlayer::PastTutorial}) {
  OpenOffer(game, "treasure");
}

SCREEN(WarChestOffer, "shop/offers/screen", .players = {TestPlayer::PastTutorial}) {
  OpenOffer(game, "war_chest");
}

SCREEN(GothicOffer, "shop/offers/screen", .players = {TestPlayer::Late}) { WatchDemo(game, "gothic"); }

SCREEN(LightArchersOffer, "shop/offers/screen", .players = {TestPlayer::Late}) {
  WatchDemo(game, "light_archers");
}

SCREEN(BlastingBoltsOffer, "shop/offers/screen", .players = {TestPlayer::Late}) {
  WatchDemo(game, "blasting_bolts");
}

SCREEN(FireRingOffer, "shop/offers/screen", .players = {TestPlayer::Late}) { WatchDemo(game, "fire_ring"); }
