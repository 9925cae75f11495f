/*
 * Binds a view to one unit, keeps it up to date and takes it off the field again. InjectActivation
 * gives the mover and the picture the same shared state, and holding that state is what marks the
 * view as bound: Disable drops it, and a late frame without it does nothing. The fades further
 * down depend on the picture being fully set up before they touch its colour.
 */
#include "game/battle/view/units/unit_controller.h"

#include "game/battle/view/units/unit_movers.h"

namespace Tovaru::Game {

void PoolRelease::Release(IUnitController& view) {
  // The pool is forgotten before it is called, so a second release does nothing, even one that
  // comes from within the first.
  if (UnitViewPool* home = std::exchange(pool, nullptr).Get()) home->Release(view);
}

void TemplateRelease::Release(IUnitController& view) {
  if (std::exchange(isRelease, true)) return;
  engine::Object* home = parent.Get();  // disabling the view may end this action
  view.Disable();
  view.SceneObject()->SetActive(false);
  view.SceneObject()->SetParent(home);
}

}  // namespace Tovaru::Game

namespace Tovaru::Game::Controllers {

void UnitController::OnCreated() {
  unitViewController = GetObject().Find<Animation::UnitViewController>();
  moveController = GetObject().Find<IUnitMoveController>();
  if (!moveController) moveController = &GetObject().Add<UnitMoveController>();
}

void UnitController::InjectActivation(Entity unit, std::shared_ptr<UnitTempState> setUp,
                                      std::shared_ptr<const AnimTempState> look) {
  entity = unit;
  state = std::move(setUp);
  moveController->InjectActivation(unit, state);
  if (unitViewController) unitViewController->InjectActivation(unit, state, std::move(look));
}

void UnitController::ChangeLook(std::shared_ptr<const AnimTempState> look) {
  // Binds the picture again with the same unit and state. The mover is left out, so a walk goes on
  // undisturbed.
  if (state && unitViewController) unitViewController->InjectActivation(entity, state, std::move(look));
}

// Releasing can lead to Disable, which drops the state and with it the action that is still
// running. The copied pointer keeps the action alive until it returns.
void UnitController::OnLateFrame() {
  if (!state) return;
  // A unit that went along with its owner was never seen to go by the system that takes views back.
  if (!entity.IsAlive() && state->releaseAction) return std::shared_ptr(state->releaseAction)->Release(*this);
  if (unitViewController) unitViewController->OnUpdate();
}

void UnitController::Disable() {
  // A second call ends here, so the picture and the mover are disabled once for each binding.
  if (!std::exchange(state, nullptr)) return;
  if (unitViewController) unitViewController->Disable();
  moveController->Disable();
  // It stood on a building.
  if (auto* follower = GetObject().Find<engine::BoneFollower>()) follower->Destroy();
  GetObject().SetRotation(0);
}

void UnitController::SetTarget(std::optional<Entity> target) {
  if (state) state->target = target;
}

void UnitController::SetPosition(Vec3 position) {
  GetObject().SetPosition(position);
  // The agent has to move too, or the next FollowAgent would pull the object back to the old
  // place. The object goes first because the mover keeps the depth that it finds there.
  moveController->Place(position);
}

void CastleController::InjectActivation(Entity unit, std::shared_ptr<UnitTempState> setUp,
                                        std::shared_ptr<const AnimTempState> look) {
  UnitController::InjectActivation(unit, std::move(setUp), std::move(look));
  if (rangeView) rangeView->Init();
}

void CastleController::Disable() {
  if (rangeView) rangeView->Dispose();
  UnitController::Disable();
}

// ---- Fades ----

engine::Routine FadeShowUnitViewController::FadeIn() {
  const engine::Ref<IUnitViewController> view = GetObject().Find<IUnitViewController>();
  while (view && !view->IsAllInit()) co_await engine::NextFrame();
  if (!view) co_return;
  auto setAlpha = [view](float alpha) {
    if (view) view->SetColor(view->GetColor().WithAlpha(alpha));
  };
  // This has to wait for the picture, since UnitViewController ignores colours until it is set up.
  setAlpha(0);
  fade = engine::Tween::Value(0.0f, 1, time, setAlpha).SetRealTime(!isScalable).SetTarget(*this);
}

void FadeSpriteViewController::OnCreated() {
  spriteRenderer = GetObject().Find<engine::SpriteRenderer>();
  viewController = GetObject().FindAbove<IUnitViewController>();
  SetAlpha(0);
}

void FadeSpriteViewController::OnLateFrame() {
  // Until the picture is set up the drawing keeps the alpha of 0 that it got in OnCreated.
  if (viewController && viewController->IsAllInit()) SetAlpha(viewController->GetColor().a);
}

void FadeSpriteViewController::SetAlpha(float alpha) const {
  if (spriteRenderer) spriteRenderer->SetColor(spriteRenderer->GetColor().WithAlpha(alpha));
}

}  // namespace Tovaru::Game::Controllers
