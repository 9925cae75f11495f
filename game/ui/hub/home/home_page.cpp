#include "game/ui/hub/home/home_page.h"

#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

using GameCore::TQGC;
using GameCore::Features::BackPress::BackPressFeature;
using Managers::Router::RoutKeys::Hub::hubHeroesPage;

engine::Task<> HomePage::Init() {
  co_await PageCanvas::Init();
  topBar->Init(disp);
  disp += OnBack().Subscribe([] { TQGC::GetFeature<BackPressFeature>()->AskToLeave(); });
  disp += heroes->OnClick().Subscribe([this] { router->GoTo(hubHeroesPage); });
  disp += settingsButton->OnClick().Subscribe([] {
    if (auto* screens = GameCore::Features::Screens::CoreScreens()) screens->OpenSettings();
  });
  disp += battle->OnClick().Subscribe([this] {
    router->SetBackPressState(false);
    router->SetUserControlState(false);
    battles->StartBattle(DI::Get<ActivitiesState>()->Storyline().GetNextLocation());
  });
  ShowLocation();
  try {
    co_await battles->RespawnEnemyHubStoryLocation();
  } catch (const engine::Cancelled&) {
    co_return;  // a battle or another location has taken its place
  }
  cameras->SetVirtualCamera(VirtualType::Hub, {0.5f, 0.54f});
}

void HomePage::ShowLocation() {
  const StorylineState& storyline = DI::Get<ActivitiesState>()->Storyline();
  const LocationInfo* current = storyline.CurrentLocation();
  if (!current) return;
  const int32_t passed = std::min(current->LastPassedWave(), current->CountWaves());
  location->SetKey("LOCATION_" + current->Data().id);
  wave->SetKey("WAVE_OF", std::min(passed + 1, current->CountWaves()), current->CountWaves());
  progress->SetShare(float(passed) / float(std::max(1, current->CountWaves())));
}

}  // namespace Tovaru::Game
