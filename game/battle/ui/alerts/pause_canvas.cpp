/*
 * Holds the battle while the player chooses what to do next. PostInit subscribes the buttons, sets
 * the pause and binds the settings switches, all without waiting, so it returns a finished task.
 * Continue lifts the pause and goes back, and GiveUp passes through it before ending the battle as
 * a defeat.
 */
#include "game/battle/ui/alerts/pause_canvas.h"

#include "framework/core/tqgc.h"
#include "framework/ui/settings/settings_feature.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/core/configs/main_config.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/tutorial_target.h"

namespace Tovaru::Game {

engine::Task<> PauseCanvas::PostInit() {
  namespace RoutKeys = Managers::Router::RoutKeys;
  SetShown(debug, The<MainConfig>().debugMode);
  disp += giveUp->OnClick().Subscribe([this] { GiveUp(); });
  disp += goOn->OnClick().Subscribe([this] { Continue(); });
  disp += wiki->OnClick().Subscribe([this] { router->GoTo(RoutKeys::Alerts::battleWiki); });
  disp += debug->OnClick().Subscribe([this] { router->GoTo(RoutKeys::Battle::debug); });
  disp += OnBack().Subscribe([this] {
    // During a tutorial the back action is ignored; the continue button still works.
    if (!IsTutorialActive()) Continue();
  });
  The<BattleManager>().SetPauseState(true);
  BindSwitches();
  return engine::Task<>::Done();
}

void PauseCanvas::BindSwitches() {
  using GameCore::Features::Settings::SettingsFeature;
  SettingsFeature* settings = FindThe<SettingsFeature>();
  // Without the settings feature the switches stay unbound, and the rest of the canvas works as
  // usual.
  if (!settings) return;
  const auto bind = [&](GameCore::ToggledItem& item, bool isOn, void (SettingsFeature::*set)(bool)) {
    // The stored state is shown before subscribing, so setting it does not come back as a change
    // by the player.
    item.SetActivity(isOn);
    // The pointer and the setter are captured by value because the handler outlives this function.
    // The feature itself must live as long as the subscription.
    disp += item.OnValueChanged().Subscribe([settings, set](bool on) { (settings->*set)(on); });
  };
  bind(*sound, settings->SfxEnabled(), &SettingsFeature::SetSfxEnabled);
  bind(*music, settings->MusicEnabled(), &SettingsFeature::SetMusicEnabled);
  bind(*vibration, settings->VibrationEnabled(), &SettingsFeature::SetVibrationEnabled);
}

void PauseCanvas::Continue() {
  The<BattleManager>().SetPauseState(false);
  GoBack();
}

void PauseCanvas::GiveUp() {
  // The pause is lifted and the canvas left first, so the reward does not begin in a held battle.
  Continue();
  auto& battle = The<BattleController>();
  battle.SetBattleResult(BattleResult::Defeat);
  battle.ShowReward(0).Forget();
}

}  // namespace Tovaru::Game
