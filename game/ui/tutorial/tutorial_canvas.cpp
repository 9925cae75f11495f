/*
 * Starts a step's overlay and turns its buttons into calls on the TutorialManager. Init stores the
 * step before Begin, which may read it.
 */
#include "game/ui/tutorial/tutorial_canvas.h"

#include "engine/tween/tween.h"

namespace Tovaru::Game {

void TutorialCanvas::Init(const TutorialStepInfo& step) {
  stepInfo = &step;
  Begin();
}

void TutorialCanvas::OnActivated() {
  if (!popUp) return;
  // Shown again quickly, the popup would otherwise be scaled by two tweens.
  engine::Tween::KillAll(*popUp);
  popUp->SetScale(0.8f);
  engine::Tween::Scale(*popUp, 1, 0.25f).SetEase(engine::Ease::OutBack).SetRealTime();
}

void TutorialAlertCanvas::Begin() {
  if (continueButton) disp += continueButton->OnClick().Subscribe([this] { manager->ApplyStep(); });
}

void TutorialChooseAlertCanvas::Begin() {
  disp += applyButton->OnClick().Subscribe([this] { manager->ApplyStep(); });
  disp += cancelButton->OnClick().Subscribe([this] { manager->CancelStep(); });
}

}  // namespace Tovaru::Game
