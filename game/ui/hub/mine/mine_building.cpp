/*
 * Shows the mine on the home page and leads to its screen. InitOnHome fills the view model from
 * the mine manager, and each change of its gold then redraws the progress. A tap hands the same
 * view model to the router as an argument, so building and screen read one state.
 */
#include "game/ui/hub/mine/mine_building.h"

#include "foundation/base/amounts.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

using namespace Managers::Router;

namespace {

constexpr float kCameraArrivalSeconds = 0.8f;

// The hold on the input lives in this coroutine, so it lasts until the route call ends or throws.
// The caller forgets the task, so a failure has to be caught here.
engine::Task<> GoToMineAsync(std::shared_ptr<IMineContainerViewModel> viewModel) {
  const LazyInject<IRouter> router;
  const engine::Subscription input = router->HoldInput();
  const RoutArgs arguments{RoutArgKeys::Hub::Mining::viewModel(std::move(viewModel))};
  try {
    co_await router->GoToAsync(RoutKeys::Hub::mining, {}, false, arguments);
  } catch (...) {
    engine::LogCaught("The mine cannot be opened");
  }
}

}  // namespace

// 250 of 1000 is a share of 0.25, which shows the filling look and both numbers. 1000 of 1000
// shows the full look and, unless keepsCapacity is set, the gold alone.
void GoldProgressContainer::Show(const IMineContainerViewModel& mine) const {
  const bool isFull = mine.Share() >= 1;
  SetShown(processState, !isFull);
  SetShown(completeState, isFull);
  bar->SetShare(mine.Share());
  text->SetText(isFull && !keepsCapacity ? Utils::AmountUtils::ToPrettyString(std::floor(mine.CurrentSoft()))
                                         : mine.GoldOfCapacity());
}

void MiningBuildContainer::InitOnHome(engine::Bag& disp) {
  // Otherwise a repeated call would make the new offer while the old one still stood.
  offered.End();
  offered = DI::Offer<IMineViewModelSource>(this);
  viewModel->Init(The<IMineManager>());
  disp += viewModel->CurrentSoft().Subscribe([this](double) { container->Show(*viewModel); });
  disp += openMine->OnClick().Subscribe([this] { GoToMineAsync(viewModel).Forget(); });
  // -2 locks the mine, -1 and above open it.
  SwitchState(The<ActivitiesState>().Storyline().LastPassedLocation() < -1 ? State::Locked : State::Active);
  Appear();
}

// It stands on the page, not in the world, so it waits until the ground has stopped moving.
void MiningBuildContainer::Appear() {
  engine::Object& building = GetObject();
  appearance.Kill();
  building.SetActive(false);
  building.SetScale(0.6f);
  appearance = engine::Sequence()
                   .Wait(kCameraArrivalSeconds)
                   .Call([&building] { building.SetActive(true); })
                   .Append(engine::Tween::Scale(building, 1, 0.2f).SetEase(engine::Ease::OutBack))
                   .SetRealTime()
                   .SetTarget(*this);
}

void MiningBuildContainer::SwitchState(State state) const {
  activeState->SetActive(state == State::Active);
  lockedState->SetActive(state == State::Locked);
  openMine->SetInteractableState(state == State::Active);
}

UIButton* MiningBuildContainer::GetTriggerTarget(TutorialTriggerKey) {
  appearance.Complete();  // what is pointed at has to be there
  return openMine.Get();
}

}  // namespace Tovaru::Game
