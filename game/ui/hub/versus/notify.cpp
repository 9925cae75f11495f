/*
 * Shows that a war of the clans is on. The activation follows the event's state and switches the
 * notice on or off, while the notice itself renews its timer and mark on every frame.
 */
#include "game/ui/hub/versus/notify.h"

#include "clans/events/events_core.h"
#include "framework/localization/countdown_text.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::Game {

void ClansVersusNotify::Init() {
  using namespace GameCore::Features::Screens;
  versusEvent = Clans::FindVersusEvent();
  // Without an event the pointer stays empty, and OnFrame relies on that to return early.
  if (!versusEvent) return GetObject().SetActive(false);
  taps = button->OnClick().Subscribe([this] {
    versusEvent->GetMainInfo().Forget();  // only a map that is known can be entered
    CoreScreens()->OpenFragment(CoreFragmentKind::Events);
  });
}

void ClansVersusNotify::OnFrame() {
  if (!versusEvent) return;
  const bool isRunning = versusEvent->EventInProcess();
  counterContainer->SetActive(isRunning && versusEvent->Energy().CurrentEnergy > 0);
  timer->SetText(GameCore::CountdownText(double(versusEvent->TimeLeft())));
  const Clans::VersusDataPtr& data = versusEvent->Data();
  // After the war the notice stays as long as a reward waits; without data it hides.
  if (!isRunning && !(data && data->RewardStatus == Clans::EventRewardStatus::RewardAvailable))
    GetObject().SetActive(false);
}

void ClansVersusNotifyActivation::Init() {
  Clans::VersusEvent* event = Clans::FindVersusEvent();
  if (!event) return;
  const auto show = [this](Clans::ClanEvent& which) {
    notify->SetActive(which.EventInProcess() || which.IsExecuted());
  };
  changes = event->OnEventStateChanged().Subscribe(show);
  // The subscription reports changes only, so the present state is applied by hand.
  show(*event);
}

}  // namespace Tovaru::Game
