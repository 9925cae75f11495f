/*
 * Runs the way into hell mode. OnStarted subscribes the buttons and fills the energy and the
 * table; OnFrame then keeps the energy current. ShowAlert raises the block before it queues an
 * alert, and OnAlertHide lowers it shortly after the alert has gone. An empty disp marks a
 * fragment that was not started in a game or is already hiding.
 */
#include "game/ui/hub/modes/hell_mode_fragment.h"

#include "engine/core/format.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/router.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/player/player_state.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/hub/modes/hell_alerts.h"
#include "game/ui/hub/modes/hell_leaders.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

using GameCore::Features::Alerts::AlertsFeature;

void HellModePlayerController::Init(bool isSelected, const FakePlayer& player) const {
  selectedObject->SetActive(isSelected);
  countText->SetText(engine::ToText(player.wave));
  nameText->SetText(player.name);
  // With three medals, place 2 shows "2" and the second medal, while place 4 shows "#4" and no
  // medal.
  const bool hasMedal = player.place <= int32_t(medals.size());  // which the number stands on
  placeText->SetText(engine::Format(hasMedal ? "{0}" : "#{0}", player.place));
  for (size_t i = 0; i < medals.size(); ++i) medals[i]->SetActive(int32_t(i + 1) == player.place);
  const auto* players = FindThe<GameServer::GameServerFeature>();
  portrait->SetIcon(GameCore::ParseIcon(player.icon, GameCore::kDefaultIcon),
                    players ? &players->ProfileConfiguration().profileIcons : nullptr);
}

void HellModeFragment::OnStarted() {
  Fragment::OnStarted();
  if (!FindThe<HellModeState>()) return;  // its template is looked at outside a game
  block->SetActive(false);
  disp += attackButton->OnClick().Subscribe([this] { StartBattle(); });
  disp += restoreEnergyButton->OnClick().Subscribe(
      [this] { ShowAlert(std::make_shared<HellModeBuyEnergyAlert>()); });
  disp += infoButton->OnClick().Subscribe([this] {
    The<HellModeState>().SetFirstInfoAlertShowed(true);  // the home page need not tell him again
    ShowAlert(std::make_shared<HellModeInfoAlert>());
  });
  if (auto* alerts = FindThe<AlertsFeature>())
    disp += alerts->OnAlertHide().Subscribe([this](const Alert& alert) { OnAlertHide(alert); });
  UpdateData();
  SpawnPlayers();
}

void HellModeFragment::OnFrame() {
  // Without subscriptions there may be no state to read and no spawned row to compare with.
  if (disp.IsEmpty()) return;
  UpdateData();  // energy returns by itself, and a purchase may end at any time
  // The fixed row shows while his row in the table is level with it or lower, and goes once that
  // row has moved above it.
  SetShown(localPlayerController,
           spawnedLocalPlayer->GetObject().Position().y <= localPlayerController->GetObject().Position().y);
}

void HellModeFragment::Hide(Block<> onHide) {
  disp.Clear();
  // A pending unblocking would lower the block again while the fragment hides.
  unblocking.Kill();
  if (block) block->SetActive(true);
  Fragment::Hide(std::move(onHide));
}

void HellModeFragment::UpdateData() const {
  const HellModeState& state = The<HellModeState>();
  for (const auto& text : energyTexts)
    text->SetText(engine::Format("{0}/{1}", state.EnergyCount(), The<HellModeConfig>().maxEnergy));
  timerText->SetText(CountdownText(state.EnergyRestoreTime()));
  SetShown(attackButton, state.HasEnergyToAttack());
  SetShown(restoreEnergyButton, !state.HasEnergyToAttack());
}

void HellModeFragment::SpawnPlayers() {
  const PlayerState& player = The<PlayerState>();
  const HellModeLeaders leaders(
      The<HellModeConfig>(), {.name = player.Nick.empty() ? GameCore::Localize("HELL_MODE_YOU") : player.Nick,
                              .icon = player.Icon,
                              .wave = The<HellModeState>().WaveRecord()});
  for (const FakePlayer& each : leaders.rows) {
    // Compared by address, as a rival may have the same name or wave. Both references point into
    // the same rows.
    const bool isOwn = &each == &leaders.Me();
    HellModePlayerController& row = rows.Add();
    row.Init(isOwn, each);
    if (isOwn) spawnedLocalPlayer = &row;
  }
  localPlayerController->Init(true, leaders.Me());
}

void HellModeFragment::StartBattle() {
  HellModeManager& hellMode = The<HellModeManager>();
  if (!hellMode.CanStartBattle()) return;
  hellMode.HellModeBattleStart();
  CloseRequest();
}

void HellModeFragment::ShowAlert(std::shared_ptr<Alert> alert) {
  auto* alerts = FindThe<AlertsFeature>();
  // Leaves before the block is raised, since without the feature no alert would hide and lower it
  // again.
  if (!alerts) return;
  // An alert that closed a moment ago may still have its 0.2 seconds running, which would lower
  // the block under the new one.
  unblocking.Kill();
  block->SetActive(true);
  alerts->AddAlert(std::move(alert));
}

void HellModeFragment::OnAlertHide(const Alert& alert) {
  // Other alerts did not raise the block here, so their hiding must not lower it.
  if (!dynamic_cast<const HellModeBuyEnergyAlert*>(&alert) && !dynamic_cast<const HellModeInfoAlert*>(&alert))
    return;
  unblocking.Kill();
  unblocking = engine::Tween::After(0.2f, [this] { block->SetActive(false); }).SetRealTime().SetTarget(*this);
}

}  // namespace Tovaru::Game
