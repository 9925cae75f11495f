/*
 * Gives projectiles a controller that computes their flight but draws nothing. On each run the
 * system takes those that have a position and no controller yet, and attaches both the controller
 * and a component that owns it. The new controller takes the entity out of both filters, so later
 * runs pass it by.
 */
#include "game/battle/testing/unseen_projectiles.h"

#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/projectiles/projectile_flight.h"

namespace Tovaru::Game::Systems {
namespace {

class HeadlessProjectile final : public engine::Referable,
                                 public ProjectileFlight,
                                 public IProjectileViewController {
 public:
  using ProjectileFlight::ProjectileFlight;
  // The flight comes from ProjectileFlight; these calls would only bring a picture up to date, so
  // they are empty.
  void UpdateRootPosition() override {}
  void UpdateRootRotation() override {}
  void UpdateScale() override {}
  void SetRotation(float) override {}
  void SetActiveRender(bool) override {}
};
// Owns the projectile. ProjectileController is built from bare pointers, so this component has to
// stay on the entity as long as that one is used.
struct HeadlessProjectileView {
  std::shared_ptr<HeadlessProjectile> projectile;
};

class CreateHeadlessProjectileSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateHeadlessProjectileSystem"; }
  void Run() override {
    for (auto entity : flying) CreateView(entity, entity.Get<Position>().value);
    for (auto entity : circling) CreateView(entity, entity.Get<Position>().value);
  }

 private:
  static void CreateView(Entity entity, Vec3 position) {
    auto made = std::make_shared<HeadlessProjectile>(position);
    // The controller has to be set first: once made is moved into the second component, get()
    // would return null.
    entity.Replace(ProjectileController{made.get(), made.get()})
        .Replace(HeadlessProjectileView{std::move(made)});
  }
  // Destroy is excluded so that a projectile on its way out is not given a new controller.
  Filter<Position, ProjectileTag> flying{Exclude<ProjectileController, Components::Destroy>()};
  Filter<Position, SkillProjectile> circling{Exclude<ProjectileController, Components::Destroy>()};
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareUnseenProjectiles() {
  // The table's key is a different name from the one that the system's own Name() returns.
  The<Systems::SystemTable>().Add<Systems::CreateHeadlessProjectileSystem>("CreateProjectileViewSystem");
}

}  // namespace Tovaru::Game
