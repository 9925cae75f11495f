/*
 * Runs the mine's screen. Init subscribes the buttons, takes the building's view model from the
 * route's arguments and binds the gold and the payout text to it; a successful ad then takes the
 * reward. OnHide ends what Init subscribed.
 */
#include "game/ui/hub/mine/mining_canvas.h"

#include "foundation/base/logger.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/meta/mine/mine_manager.h"

namespace Tovaru::Game {

using namespace Managers::Router;

engine::Task<> MiningCanvas::Init() {
  co_await UICanvas::Init();
  disp += closeButton->OnClick().Subscribe([this] { GoBack(); });
  disp += OnBack().Subscribe([this] { GoBack(); });
  skinsContainer->Init();
  cameraPosition->Init();
  if (auto* sfx = FindThe<ISfxManager>()) sfx->Play(SfxKeys::toMine);
  topBar->Init(disp);
  BindViewModel();
  adsButton->Dispose();
  adsButton->Init("offline_gold_x2", tips);
  disp += adsButton->OnSuccess().Subscribe([] { The<IMineManager>().TakeReward(true); });
}

void MiningCanvas::BindViewModel() {
  // Without a view model the gold and the rate stay unbound, and the rest of the screen is still
  // set up.
  viewModel = router->GetRoutArgData(RoutArgKeys::Hub::Mining::viewModel);
  if (!viewModel) return DebugUtils::Error("MiningCanvas", "view model is null");
  viewModel->Init(The<IMineManager>());
  const auto describe = [this](const std::string&) {
    descText->SetText({viewModel->CurrentTickSoftSize().Get(), viewModel->CurrentTickSoftTime().Get()});
  };
  disp += viewModel->CurrentSoft().Subscribe([this](double) { progress->Show(*viewModel); });
  disp += viewModel->CurrentTickSoftSize().Subscribe(describe);
  disp += viewModel->CurrentTickSoftTime().SubscribeToChanges(describe);
}

void MiningCanvas::OnHide() {
  // The view model is shared with the building and may outlive this visit, so the subscriptions
  // that capture this screen must end here.
  disp.Clear();
  adsButton->Disable();
  skinsContainer->Disable();
}

void MiningCanvas::GoBack() {
  // The close button and the back key both come here; a second press does nothing while the first
  // is still on its way.
  if (wayHome.IsDone())
    wayHome = router->GoToAsync(RoutKeys::Hub::hubBattlePage, LoadingScreenKeys::loading, true);
}

UIButton* MiningCanvas::GetTriggerTarget(TutorialTriggerKey key) {
  if (key == TutorialTriggerKey::Close) return closeButton.Get();
  return key == TutorialTriggerKey::Reward ? adsButton->TutorialButton() : nullptr;
}

}  // namespace Tovaru::Game
