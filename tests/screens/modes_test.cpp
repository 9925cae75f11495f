/*
 * Shows the game modes, the keys, the bonuses and the debug panels that open over the home screen.
 * Samples change the shop's or the hell mode's state first, then open the panel through
 * OpenOverHome or OpenHellPanel, which wait until it is there. Several samples serve more than one
 * player and branch on IsLatePlayer, so that one picture shows the plain state and another the
 * advanced one.
 */
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/shop/shop_state.h"
#include "tests/screens/sample.h"

namespace {

namespace Routs = Tovaru::Managers::Router::RoutKeys;
using engine::The;
using Tovaru::Game::HellModeState;
using Tovaru::Game::ShopState;

// The name is that of the object which the route brings up, and has to match it, or the wait will
// not end well.
void OpenOverHome(app::PlayedGame& game, const Tovaru::RoutKey& rout, const std::string& name) {
  game.WaitForHome();
  The<Tovaru::Managers::Router::IRouter>().GoTo(rout);
  game.driver->WaitFor(name);
}

// This panel is a custom fragment and not a route, so OpenOverHome cannot open it.
void OpenHellPanel(app::PlayedGame& game) {
  game.WaitForHome();
  Tovaru::GameCore::Features::Screens::CoreScreens()->OpenCustomFragment("hell_mode");
  game.driver->WaitFor("Foot");
  game.driver->Wait(0.5f);
}

void OpenHellPanelWithoutEnergy(app::PlayedGame& game) {
  game.WaitForHome();
  while (The<HellModeState>().SpendEnergy()) continue;
  // Energy is spent until SpendEnergy refuses, whatever the player began with, and before the
  // panel opens to show it.
  OpenHellPanel(game);
}

// Waits for home before handing out the state, so that changes are made to a game that has
// finished loading.
ShopState& ShopOf(app::PlayedGame& game) {
  game.WaitForHome();
  return The<ShopState>();
}

void OpenFullKeysBox(app::PlayedGame& game, bool isLastChance) {
  Tovaru::Game::KeysBoxInfo& box = ShopOf(game).KeysBox();
  // Adding the maximum fills the box whatever it held, provided that Add stops at the limit.
  box.Add(box.Config().maxKeys);
  // With no time left on its clock, the box is at its last chance.
  if (isLastChance) box.SetCompleteTime(0);
  OpenOverHome(game, Routs::Hub::keysBoxAlert, "KeysBoxAlert");
}

// Tells the test players apart by their progress: a wave reached in hell mode marks the late one.
// It reads the loaded state, so the callers wait for home first.
bool IsLatePlayer() { return The<HellModeState>().WaveRecord() > 0; }

}  // namespace

SCREEN(HardMode, "hub/modes/hard") {
  OpenOverHome(game, Routs::Hub::hardModeInfo, "HardModeInfo");
  // The button is looked for first, since a tap on something missing would fail the sample.
  if (IsLatePlayer() && game.driver->Find("Answers/Enable")) game.driver->Tap("Answers/Enable");
}
SCREEN(HellMode, "hub/modes/hell") {
  game.WaitForHome();
  IsLatePlayer() ? OpenHellPanel(game) : OpenHellPanelWithoutEnergy(game);
}
SCREEN(HellInfo, "hub/modes/hell_info") {
  OpenHellPanel(game);
  game.driver->Tap("Container/Header/Bar/Tool");
  game.driver->WaitFor("HellModeInfo");
}
SCREEN(HellRefill, "hub/modes/hell_refill") {
  game.WaitForHome();
  // The late player's energy is restored before it is all spent again, so both players reach the
  // panel with none left.
  if (IsLatePlayer()) The<HellModeState>().RestoreEnergy(true);
  OpenHellPanelWithoutEnergy(game);
  game.driver->Tap("Restore");
  game.driver->WaitFor("HellModeRefill");
}

SCREEN(KeysStorage, "hub/keys/storage") {
  Tovaru::Game::KeysStorageInfo& storage = ShopOf(game).KeysStorage();
  // Only the late player gets a filled storage; the other sees it as it begins.
  if (IsLatePlayer()) storage.ReadSave(engine::Json::Parse(R"({"ks_cnt_nw":10,"ks_dl_tmr":4000})"));
  OpenOverHome(game, Routs::Hub::keysAlert, "KeysAlert");
}
SCREEN(KeysBox, "hub/keys/box") {
  game.WaitForHome();
  OpenFullKeysBox(game, IsLatePlayer());
}
SCREEN(KeysBoxGivenUp, "hub/keys/box", .players = {Tovaru::Game::TestPlayer::Late}) {
  OpenFullKeysBox(game, true);
  // Closing the box at its last chance is what brings up the state shown here.
  game.driver->Tap("KeysBoxAlert/Panel/Close");
}
SCREEN(KeysBoxInfo, "hub/keys/box_info") {
  ShopOf(game).KeysBox().Add(7);
  OpenOverHome(game, Routs::Hub::keysBoxInfo, "KeysBoxInfo");
}

SCREEN(PlayerStatus, "hub/bonuses/status") {
  Tovaru::Game::StatusInfo& status = ShopOf(game).Status();
  if (IsLatePlayer()) status.OverrideStatus(Tovaru::Game::StatusType::Gold);
  // Noted after the status is set, so the late player's 3200 counts towards what follows gold, and
  // the other's 20 is a first small step.
  status.NoteSpending(Tovaru::Game::StatusRequirementsType::HardCurrency, IsLatePlayer() ? 3200 : 20);
  OpenOverHome(game, Routs::Hub::playerStatus, "PlayerStatus");
}
SCREEN(GoldBonus, "hub/bonuses/gold") {
  game.WaitForHome();
  The<Tovaru::Game::GoldBonusManager>().AddGoldBonusTime(9000);
  game.driver->Step(5);
  OpenOverHome(game, Routs::Alerts::goldBonusAlert, "GoldBonusAlert");
}
SCREEN(GlobalBonuses, "hub/bonuses/global") {
  OpenOverHome(game, Routs::Hub::gBonus, "GlobalBonuses");
  // The late player also takes the reward, so the picture shows what comes after it. The wait
  // serves both cases.
  if (IsLatePlayer()) game.driver->Tap("GlobalBonuses/Panel/Answers/Reward");
  game.driver->Wait(1.5f);
}

SCREEN(HubDebug, "hub/debug/hub", .players = {Tovaru::Game::TestPlayer::Late}) {
  OpenOverHome(game, Routs::Hub::debug, "HubDebug");
}
SCREEN(BattleDebug, "hub/debug/battle", .players = {Tovaru::Game::TestPlayer::PastTutorial}) {
  // The panel belongs to a battle, so one has to be running before the route is taken.
  game.StartBattle(0);
  The<Tovaru::Managers::Router::IRouter>().GoTo(Routs::Battle::debug);
  game.driver->WaitFor("BattleDebug");
}
