/*
 * Takes the taps and the back key from the player and gives them back. The blocker object is the
 * shared state: Block switches it, and both the back key and the stranded check read it. Release
 * lifts the block and resets the screen that was told of it.
 */
#include "game/ui/tutorial/tutorial_hold.h"

#include "framework/router/rout_container.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/ui/kit/basics/tutorial_target.h"

namespace Tovaru::Game {

void TutorialHold::Block(bool isBlocked) {
  blocker->SetActive(isBlocked);
  // The blocker is switched first, as TakeBackKey reads it: passing false keeps the key only while
  // the blocker is on.
  TakeBackKey(false);
}

void TutorialHold::TakeBackKey(bool isTaken) {
  backKey = isTaken || IsBlocked() ? router->HoldBackKey() : engine::Subscription();
}

void TutorialHold::PauseBattle(bool isPaused) const {
  if (The<BattleState>().Info() && !battles->IsLocationOpen()) battles->SetPauseState(isPaused);
}

void TutorialHold::TellScreen(TutorialTriggerKey key) {
  const Managers::Router::RoutRef& current = router->CurrentRout().Get();
  auto* screen = dynamic_cast<ITutorialDataReceiver*>(current.Get());
  if (!screen) return;
  key == TutorialTriggerKey::Reset ? screen->Reset() : screen->SetStartEvent(key);
  if (key == TutorialTriggerKey::Block) blockedScreen = current;
}

bool TutorialHold::IsStranded(const RoutKey& lesson, float seconds) {
  constexpr float kLongest = 3;  // real seconds
  const RoutKey current = navigation->CurrentRout();
  const bool isMoving = router->IsOrderLoading() || router->IsLoadingActive() || battles->IsStarting();
  const bool isAway = !lesson.IsEmpty() && !current.IsEmpty() && current != lesson;
  // A call adds 0.1 s at most, so one long frame cannot reach the limit; it takes about 30 calls.
  strandedSeconds = IsBlocked() && isAway && !isMoving ? strandedSeconds + std::min(seconds, 0.1f) : 0;
  return strandedSeconds >= kLongest;
}

void TutorialHold::Release() {
  Block(false);
  if (auto* screen = dynamic_cast<ITutorialDataReceiver*>(blockedScreen.Get())) screen->Reset();
}

}  // namespace Tovaru::Game
