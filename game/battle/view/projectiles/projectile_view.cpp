/*
 * Keeps a projectile's scene object in step with its flight and dresses it in the look that an
 * attack preset names. One system asks the effects controller for views of new projectiles, and
 * another hands them back when the projectile is marked for destruction. In between, the view
 * controller loads the look, hangs it under a root, and turns, raises and mirrors it by the
 * velocity and progress of the move controller on the same object. The flight has to be updated
 * before the root, or the look points the way of the frame before.
 */
#include "game/battle/view/projectiles/projectile_view.h"

#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/fx_containers.h"
#include "game/battle/view/effects/fx_controllers.h"

namespace Tovaru::Game {

void ProjectileMoveController::Init(Vec3 start) {
  // Assigning the base part alone clears target, age and speeds but leaves the engine component as
  // it is. The scene object does not follow by itself, so it is moved separately.
  static_cast<ProjectileFlight&>(*this) = ProjectileFlight(start);
  GetObject().SetPosition(start);
}

void ProjectileMoveController::UpdatePosition() {
  ProjectileFlight::UpdatePosition();
  GetObject().SetPosition(Position());
}

void ProjectileMoveController::SetPosition(Vec3 point) {
  ProjectileFlight::SetPosition(point);
  GetObject().SetPosition(point);
}

void ProjectileMoveController::SetPositionWithAge(Vec3 point, float progress) {
  ProjectileFlight::SetPositionWithAge(point, progress);
  GetObject().SetPosition(point);
}

// ---- The look ----

namespace {

// The controller of a look that waits for its start; none for other looks.
ProjectileFxController* WaitingFxOf(const engine::Ref<engine::Object>& look) {
  auto* fx = look ? look->Find<ProjectileFxController>() : nullptr;
  return fx && fx->IsEnableAfterSetPosition() ? fx : nullptr;
}

}  // namespace

void ProjectileViewController::OnCreated() {
  move = &GetObject().Get<ProjectileMoveController>();
  // A prefab that names no root gets an empty one, so the rest of the code can use it unchecked.
  if (!rendererRoot) rendererRoot = &GetObject().AddChild("RendererRoot");
}

engine::Task<> ProjectileViewController::Init(Entity projectile,
                                              engine::Ref<BattleVfxController> controller) {
  // The view may go while the look loads; self tells of that after the wait.
  const engine::Ref<ProjectileViewController> self = this;
  entity = projectile;
  effects = controller;
  // The object comes from a pool, and its last flight may have left the root hidden, turned or
  // raised.
  rendererRoot->SetActive(true);
  rendererRoot->SetRotation(0);
  rendererRoot->SetLocalPosition({});
  const auto* asset = entity.TryGet<Components::ProjectileViewAsset>();
  choice = asset ? asset->look : FXChoice();
  if (!asset) co_return;

  // While this is set OnLateFrame does not release the view, even if the projectile is gone; the
  // release then waits for the load to end.
  isLoading = true;
  const engine::Ref<engine::Object> spawned = co_await controller->Spawn(choice.asset, loading.Token());
  if (!self) co_return;
  isLoading = false;
  look = spawned;
  // An effect that waits for its start is halted here and set going by StartPlayFx.
  if (auto* fx = WaitingFxOf(look)) fx->StopPlay();
  if (look) look->SetParent(rendererRoot.Get());
}

engine::Routine ProjectileViewController::ShowLook() {
  if (look) look->SetActive(false);
  co_await engine::NextFrame();
  // Checked again, because the look may have been released during the frame of waiting.
  if (look) look->SetActive(true);
}

engine::Routine ProjectileViewController::StartPlayFx() {
  co_await engine::NextFixedStep();
  if (auto* fx = WaitingFxOf(look)) fx->StartPlay();
}

void ProjectileViewController::Release() {
  // Both the destroying system and OnLateFrame may call this. Taking effects out first makes a
  // second call return at once, so nothing is handed back twice.
  const auto controller = std::exchange(effects, nullptr);
  if (!controller) return;
  loading.Cancel();
  isLoading = false;
  // The look hangs under this object but is an instance of its own, so it is handed back
  // separately and first.
  controller->ReleaseInstance(std::exchange(look, nullptr));
  controller->ReleaseInstance(&GetObject());
}

// A projectile that went along with its owner was never seen to go by the system that takes views back.
void ProjectileViewController::OnLateFrame() {
  if (!isLoading && !entity.IsAlive()) Release();
}

std::optional<Vec3> ProjectileViewController::Heading() const {
  // Squared, so speeds below 0.00001 count as standing still. Without a heading the callers leave
  // rotation and scale as they were.
  constexpr float kNoLengthSquared = 1e-10f;
  const Vec3 velocity = move->Velocity();
  return velocity.LengthSquared() >= kNoLengthSquared ? std::optional(velocity) : std::nullopt;
}

void ProjectileViewController::UpdateRootPosition() {
  // Only the root is raised, not the flight: with hitHeight 2, halfway there the look is 1 above
  // the flight's position.
  rendererRoot->SetLocalPosition({0, hitHeight * move->Progress()});
}

// With the mirroring below, what flies to the left is the mirror image of what flies to the right.
void ProjectileViewController::UpdateRootRotation() {
  // A velocity of (3, 3) gives 45 degrees and (-3, 3) gives -45, which points up and to the left
  // once the look is mirrored.
  if (const auto way = Heading())
    SetRotation(std::atan2(way->x > 0 ? way->y : -way->y, std::abs(way->x)) / engine::kDegrees);
}

void ProjectileViewController::UpdateScale() {
  const auto way = Heading();
  // Straight up or down counts as left, by the same test as in the rotation; the two have to
  // agree, or such a look would point the opposite way.
  if (look && way && choice.isScaleByDirection) look->SetScale({way->x > 0 ? 1.0f : -1.0f, 1, 1});
}

void ProjectileViewController::SetRotation(float degrees) {
  // UpdateRootRotation comes through here too, so a look that does not turn by direction keeps the
  // rotation of 0 from Init.
  if (choice.isRotationByDirection) rendererRoot->SetRotation(degrees);
}

void ProjectileViewController::SetActiveRender(bool isShown) {
  using enum VfxViewContainer::State;
  // A look with a container is switched through its state and the root stays active; other looks
  // are hidden together with the root.
  if (auto* container = rendererRoot->FindBelow<VfxViewContainer>())
    return container->SwitchState(isShown ? Visible : InVisible);
  rendererRoot->SetActive(isShown);
}

namespace {

// Starts emitters each time that it is shown.
class ProjectileVfxActivatorController final : public engine::Component {
 public:
  void OnActivated() override {
    for (const auto& emitter : emitters) {
      if (emitter) emitter->Play();
    }
  }

  static void Fields(auto& self, auto& field) { field("particleSystem", self.emitters); }

 private:
  std::vector<engine::Ref<engine::ParticleEmitter>> emitters;
};

// The look that an AttackFXPreset has for the projectile's side.
class ProjectileViewAssetComponent final
    : public Blueprints::TypedEcsComponent<Components::ProjectileViewAsset> {
 public:
  static void Fields(auto& self, auto& field) { field("attackFX", self.attackFX, {.required = true}); }
  Components::ProjectileViewAsset GetComponent(
      Entity entity, const Blueprints::OverridesContainer& overrides) const override {
    // An override of attackFX for this component's id goes before the name in the blueprint.
    const auto* other = overrides.Find(id, "attackFX");
    const std::string& name = other ? other->Value<std::string>() : attackFX;
    const auto* preset = effects ? effects->Presets().Find<AttackFXPreset>(name) : nullptr;
    if (!preset) return {};
    // The side is read once, when the component is made, so the entity must have its PlayerTag by
    // then.
    return {entity.Has<Components::PlayerTag>() ? preset->PlayerProjectile() : preset->EnemyProjectile()};
  }

 private:
  std::string attackFX;
  LazyInject<BattleVfxController> effects;
};

}  // namespace
}  // namespace Tovaru::Game

namespace Tovaru::Game::Systems {
namespace {

class CreateProjectileViewSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateProjectileViewSystem"; }
  void Run() override {
    // Without the effects controller nothing is tagged, so the same projectiles are found again on
    // the next run.
    if (!effects) return;
    // The tag goes on before the loading starts. As the filters exclude it, a projectile whose
    // view is still on its way is not asked for a second time.
    for (auto projectile : flying) effects->CreateProjectile(projectile.Add<RenderedTag>()).Forget();
    for (auto projectile : circling)
      effects->CreateProjectileController(projectile.Add<RenderedTag>()).Forget();
  }

 private:
  Filter<ProjectileTag> flying{Exclude<RenderedTag, Components::Destroy>()};
  Filter<SkillProjectile> circling{Exclude<RenderedTag, Components::Destroy>()};
  LazyInject<BattleVfxController> effects;
};

class DestroyProjectileViewSystem final : public System {
 public:
  std::string_view Name() const override { return "DestroyProjectileViewSystem"; }
  void Run() override {
    for (auto projectile : ending) {
      if (auto* view =
              dynamic_cast<ProjectileViewController*>(projectile.Get<ProjectileController>().view.Get()))
        view->Release();
      // Takes the projectile out of the filter, so its view is released here once. Views of
      // another type are only let go of.
      projectile.Remove<ProjectileController>();
    }
  }

 private:
  Filter<ProjectileController, Components::Destroy> ending;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareProjectileLooks() {
  Blueprints::AddEcsComponent<ProjectileViewAssetComponent>("ProjectileViewAsset");
}

void DeclareProjectileViews() {
  auto& systems = The<Systems::SystemTable>();
  systems.Add<Systems::CreateProjectileViewSystem>("CreateProjectileViewSystem");
  systems.Add<Systems::DestroyProjectileViewSystem>("DestroyProjectileViewSystem");
  auto& types = The<engine::ComponentTypes>();
  types.Add<ProjectileMoveController>("ProjectileMoveController");
  types.Add<ProjectileViewController>("ProjectileViewController");
  types.Add<ProjectileVfxActivatorController>("ProjectileVfxActivatorController");
}

}  // namespace Tovaru::Game
