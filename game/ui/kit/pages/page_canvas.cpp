/*
 * Gives the hub's pages what they share: the wiring of the tab bar, the way back to the battle
 * tab, sounds, settings and the question before leaving. Sounds, screens and back press are looked
 * up at each use and skipped when missing. IsUncovered also serves StartleWhoSees, which acts only
 * on what the player can see.
 */
#include "game/ui/kit/pages/page_canvas.h"

#include "engine/ui/pointer.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/sound.h"

namespace Tovaru::Game {

engine::Task<> PageCanvas::Init() {
  // The base's task is handed to the caller, not awaited, so the tab bar is wired without waiting
  // for it to end.
  const engine::Task<> screen = UICanvas::Init();
  hubContainer->InjectActivation(disp);
  return screen;
}

void PageCanvas::GoBack() {
  if (!IsTutorialActive()) hubContainer->SwitchTab(HubPageType::Battle);
}

void PageCanvas::PlaySfx(const SfxKey& key) {
  if (const LazyInject<ISfxManager> sounds; sounds) sounds->Play(key);
}

void PageCanvas::OpenSettings() {
  auto* screens = GameCore::Features::Screens::CoreScreens();
  if (!screens) return;
  GameCore::Features::Screens::SettingsFragmentOptions options;
  options.ActionButtonLocalisationKey = "SETTINGS_EXIT";
  options.ActionInvocationHandler = AskToLeave;
  screens->OpenSettings(options);
}

void PageCanvas::AskToLeave() {
  if (auto* backPress = FindThe<GameCore::Features::BackPress::BackPressFeature>()) backPress->AskToLeave();
}

bool IsUncovered() {
  const auto* screens = GameCore::Features::Screens::CoreScreens();
  const auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>();
  // A missing feature counts as covering nothing.
  return !(screens && screens->IsAnyPanelOpened()) && !(alerts && alerts->IsHasAnyAlert());
}

void StartleWhoSees(const engine::Component& moved) {
  const auto& screen = The<Managers::Router::IRouter>().CurrentRout().Get();
  if (screen && moved.GetObject().IsBelow(screen->GetObject()) && IsUncovered())
    The<engine::ui::Pointers>().Startle();
}

}  // namespace Tovaru::Game
