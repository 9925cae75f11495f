/*
 * Turns each loss of health into a HitImpact on the victim, then moves every running HitImpact on
 * by the scaled time of the frame. Its progress from 0 to 1 drives both the color and the recoil,
 * and at 1 it is removed. Requests are read first, so a blow shows in the same run.
 */
#include "game/battle/view/effects/hit_impact.h"

#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/units/unit_view_controller.h"

namespace Tovaru::Game::Systems {
namespace {

// Who is hurt flashes red, and his picture recoils. Ice takes all blows, and its tint is not to be lost.
class HitImpactSystem final : public System {
 public:
  std::string_view Name() const override { return "HitImpactSystem"; }
  void Run() override {
    for (auto request : requests) {
      for (const ChangeHealthData& change : request.Get<CreateChangeHealth>().entries) {
        // Healing and changes of zero are passed over. Replace puts a new HitImpact in place of a
        // running one, so a second blow starts flash and recoil afresh.
        if (change.value < 0 && change.target.Has<UnitController>() && !change.target.Has<IceBlock>())
          change.target.Replace(HitImpact{.away = AwayFromAttacker(change.target, request)});
      }
    }
    for (auto unit : flashing) {
      float& progress = unit.Get<HitImpact>().progress;
      const bool isFresh = progress == 0;
      progress = unit.Has<IceBlock>() ? 1 : engine::Clamp01(progress + time->ScaledDeltaTime() / kSeconds);
      if (const auto& view = unit.Get<UnitController>().animation) {
        const Color now = view->GetColor();
        // Red is raised to full only at the start, while green and blue climb with progress:
        // halfway, the color is (1, 0.5, 0.5). Opacity is left as it was.
        view->SetColor({isFresh ? 1 : now.r, progress, progress, now.a});
      }
      // This must come before the removal: at progress 1 it sets the recoil to zero, and without
      // that last call the picture could stay pushed aside.
      ShowRecoil(unit);
      if (progress >= 1) unit.Remove<HitImpact>();
    }
  }

 private:
  // Buildings stand firm. Poison works in its victim's own name, and so pushes nowhere.
  static Vec2 AwayFromAttacker(Entity victim, Entity skill) {
    const auto& mover = victim.Get<UnitController>().move;
    const Entity attacker = skill.Has<Invoker>() ? skill.Get<Invoker>().entity : Entity();
    // A zero direction means a flash without recoil.
    if (!mover || !mover->PathAgent() || !attacker.Has<Position>() || !victim.Has<Position>()) return {};
    return (victim.Get<Position>().value - attacker.Get<Position>().value).Flat().Normalized();
  }

  static void ShowRecoil(Entity unit) {
    const auto& controller = unit.Get<UnitController>().animation;
    const auto* view = dynamic_cast<const Animation::UnitViewController*>(controller.Get());
    if (!view) return;
    const HitImpact& impact = unit.Get<HitImpact>();
    // Progress counts in flash time, so it is converted first: 0.25 is 0.15 seconds, which leaves
    // 0.4 of the recoil. Squared, that gives 0.14 * 0.16, about 0.022.
    const float left = engine::Clamp01(1 - impact.progress * kSeconds / kRecoilSeconds);
    view->ViewState().SetRecoil(impact.away * (kRecoilDistance * left * left));
  }

  // The recoil must not last longer than the flash, since HitImpact is removed when the flash
  // ends.
  static constexpr float kSeconds = 0.6f, kRecoilSeconds = 0.25f, kRecoilDistance = 0.14f;
  Filter<CreateChangeHealth> requests{Exclude<DeadTag>()};
  Filter<HitImpact, UnitController> flashing;
  LazyInject<ITimeManager> time;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareHitImpact() { The<Systems::SystemTable>().Add<Systems::HitImpactSystem>("HitImpactSystem"); }

}  // namespace Tovaru::Game
