/*
 * Brings the castle page, its laboratories, its alerts and the cards to the states worth a
 * picture. Where a sample needs special progress, it changes the game's state first and opens the
 * page afterwards, so that the page is built from the new values. The cards are reached by way of
 * the castle, so GoToCards depends on GoToCastle and on the waits in it.
 */
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/upgrades/meta_state.h"
#include "tests/screens/sample.h"

namespace {

using app::TestPlayer;
using namespace Tovaru;

// The page can be found before it has come to rest, hence the further second.
void GoToCastle(app::PlayedGame& game) {
  game.driver->Tap("CastleTab");
  game.driver->WaitFor("Castle/Page");
  game.driver->Wait(1);
}

void GoToCards(app::PlayedGame& game) {
  GoToCastle(game);
  game.driver->Tap("CardsButton");
}

}  // namespace

SCREEN(Castle, "progression/castle/page") { GoToCastle(game); }

SCREEN(CastleOffers, "progression/castle/page", .players = {TestPlayer::Late}) {
  auto& meta = The<Game::MetaState>();
  // Goes through the form of a save, which sets the level and the chosen upgrade in one step.
  meta.RandomHardUpgradeInfo().ReadSave(
      engine::Json::Parse(R"({"lvls_t_upgrd": 5, "upgrd_b_crystls": "attackSpeed"})"));
  meta.FreeUpgradesInfo().Add("range", 2);
  meta.FreeUpgradesInfo().Add("health", 1);
  meta.PropertiesInfo()->Find("damage")->SetBuff(0.1f, "knight");
  meta.PropertiesInfo()->Find("criticalChance")->SetLevel(1000);
  GoToCastle(game);
}

SCREEN(Laboratories, "progression/castle/page", .players = {TestPlayer::Late}) {
  GoToCastle(game);
  game.driver->Tap("LabTab/Button");
}

SCREEN(Research, "progression/castle/page", .players = {TestPlayer::Late}) {
  GoToCastle(game);
  game.driver->Tap("LabTab/Button");
  game.driver->Tap("Row[1]/Idle/Research");
}

SCREEN(FinishedLaboratories, "progression/castle/page", .players = {TestPlayer::Late}) {
  // Asks each property for its own maximum, so the sample stays right when the limits change. The
  // laboratory below gets a fixed level instead.
  for (const auto& [key, property] : The<Game::MetaState>().PropertiesInfo()->Properties())
    property->SetLevel(property->MaxLevel());
  The<Game::LabsUpgradeManager>().Labs().Find("bolts")->info->SetLevelGlobalUpgrade(7);
  GoToCastle(game);
  game.driver->Tap("LabTab/Button");
}

SCREEN(PropertyAlert, "progression/castle/property_alert", .players = {TestPlayer::PastTutorial}) {
  // Comes before the page opens, so that the alert is drawn with this money already there.
  The<Game::MetaCurrencyManager>().AddCurrency(Game::CurrencyType::Soft, 1000);
  GoToCastle(game);
  game.driver->Tap("NextGroup/Open");
}

SCREEN(CategoryAlert, "progression/castle/category_alert", .players = {TestPlayer::Late}) {
  GoToCastle(game);
  game.driver->Tap("NextGroup/Info");
}

SCREEN(Cards, "progression/cards/page") { GoToCards(game); }

SCREEN(CardDetail, "progression/cards/detail", .players = {TestPlayer::Late}) {
  GoToCards(game);
  // Three samples share the detail screen and differ in the way to it: a long hold on a card's
  // face here, then the level-up button, then a purchase.
  game.driver->Hold("Tiles/Tile[0]/Face", 1.2f);
}

SCREEN(CardLevelUp, "progression/cards/detail", .players = {TestPlayer::Late}) {
  GoToCards(game);
  game.driver->Tap("Tiles/Tile[1]/LevelUp");
}

SCREEN(CardPurchase, "progression/cards/detail", .players = {TestPlayer::Late}) {
  GoToCards(game);
  game.driver->Tap("BuyCard");
}
