#include "game/battle/view/effects/hit_impact.h"

#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Systems {
namespace {

// Who is hurt flashes red.
class HitImpactSystem final : public System {
 public:
  std::string_view Name() const override { return "HitImpactSystem"; }
  void Run() override {
    for (auto request : requests) {
      for (const ChangeHealthData& change : request.Get<CreateChangeHealth>().entries) {
        if (change.value < 0 && change.target.Has<UnitController>()) change.target.Replace(HitImpact());
      }
    }
    for (auto unit : flashing) {
      float& progress = unit.Get<HitImpact>().progress;
      const bool isFresh = progress == 0;
      progress = engine::Clamp01(progress + time->ScaledDeltaTime() / kSeconds);
      if (const auto& view = unit.Get<UnitController>().animation) {
        const Color now = view->GetColor();
        view->SetColor({isFresh ? 1 : now.r, progress, progress, now.a});
      }
      if (progress >= 1) unit.Remove<HitImpact>();
    }
  }

 private:
  static constexpr float kSeconds = 0.6f;
  Filter<CreateChangeHealth> requests{Exclude<DeadTag>()};
  Filter<HitImpact, UnitController> flashing;
  LazyInject<ITimeManager> time;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareHitImpact() { The<Systems::SystemTable>().Add<Systems::HitImpactSystem>("HitImpactSystem"); }

}  // namespace Tovaru::Game
