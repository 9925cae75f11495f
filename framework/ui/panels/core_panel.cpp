/*
 * Runs a panel from its injection to its destruction. Show and Hide each start one transition,
 * whose end calls Showed or Hided; Hided tells the controller and destroys the object. From Show
 * until Showed a request to close is refused. FragmentsPanel leaves its end to the stack instead:
 * Hide closes all fragments, and the stack's Closed event calls Hided.
 */
#include "framework/ui/panels/core_panel.h"

#include "engine/ui/ui_tweens.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/panels_controller.h"

namespace Tovaru::GameCore::Features::Screens {

void CorePanel::Inject(PanelsController& owner, const FragmentsSystemFactory& factory) {
  controller = &owner;
  // Overrides of InjectFinished may use the fragments, so their system has to exist before that
  // call.
  if (fragmentsController) fragmentsSystem = factory.Create(fragmentsController.Get());
  InjectFinished();
}

PanelsController* CorePanel::Controller() const { return controller.Get(); }

// Its fragments come later, and so are asked for the key before it.
void CorePanel::InjectFinished() {
  if (auto* backPress = FindThe<BackPress::BackPressFeature>())
    bag += backPress->AddListener([this] { return IsActive() && ProcessBackPress(); });
  if (closeButton) bag += closeButton->OnClick().Subscribe([this] { CloseRequest(); });
}

bool CorePanel::ProcessBackPress() {
  CloseRequest();
  return true;
}

bool CorePanel::CloseRequest() {
  if (processing) return false;
  // A panel that is already closing accepts the request too, but its slide does not start again.
  if (!closing) Hide(true);
  return true;
}

engine::Vec2 CorePanel::PlaceBelow() const {
  if (!contentRoot) return {};
  // Twice the height down: content 800 high waits at -1600.
  return {contentRoot->Rect().AnchoredPosition().x, -2 * contentRoot->Rect().Size().y};
}

void CorePanel::Move(float alpha, engine::Vec2 position, engine::Ease ease) {
  engine::Sequence steps;
  // The empty step gives the others something to run beside, and keeps the transition's length
  // when there is neither group nor root.
  steps.Append(engine::Tween::After(transitionStep, {}));
  for (const auto& group : {backgroundGroup, contentGroup}) {
    if (group) steps.Join(engine::ui::Fade(*group, alpha, transitionStep));
  }
  if (contentRoot)
    steps.Join(engine::Tween::MoveAnchored(*contentRoot, position, transitionStep).SetEase(ease));
  transition = steps.SetRealTime().SetTarget(*this);
}

void CorePanel::Show(bool notify) {
  // A Hide that still runs would destroy the panel at its end, though it is wanted again.
  CancelTransition();
  processing = true;
  closing = false;
  if (backgroundGroup) backgroundGroup->SetAlpha(0);
  if (contentGroup) contentGroup->SetAlpha(0), contentGroup->SetBlocksTouches(true);
  if (contentRoot) contentRoot->Rect().SetAnchoredPosition(PlaceBelow());
  Move(1, {}, contentEase);
  // Only after Move, which replaces the transition.
  if (notify) transition.OnDone([this] { Showed(); });
}

void CorePanel::Hide(bool notify) {
  CancelTransition();
  closing = true;
  if (contentGroup) contentGroup->SetBlocksTouches(false);
  Move(0, PlaceBelow(), engine::Ease::OutQuad);
  if (notify) transition.OnDone([this] { Hided(); });
}

void CorePanel::Hided() {
  if (controller) controller->PanelClosed(*this);
  GetObject().Destroy();
}

void FragmentsPanel::InjectFinished() {
  CorePanel::InjectFinished();
  bag += fragmentsController->Closed().Subscribe([this] { Hided(); });
}

void FragmentsPanel::Hide(bool) { fragmentsController->CloseAll(); }

// Only asked while its fragment has not started yet, or slides out.
bool FragmentsPanel::ProcessBackPress() {
  // The key counts as used even when there was no fragment to close.
  CloseCurrentFragment();
  return true;
}

}  // namespace Tovaru::GameCore::Features::Screens
