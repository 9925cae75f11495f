/*
 * Brings the player's castle and heroes into battle, builds requested units and returns fallen
 * heroes after a countdown. A request for the army spawns the castle first, and the castle carries
 * the seconds that a hero stays away. The event of a fallen hero loses StartSpawnTimer and gains a
 * Timer, and is destroyed when the time is up, whether or not the hero comes back.
 */
#include "game/battle/combat/summons/summons.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/timer.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/battle/flow/screen_containers.h"
#include "game/battle/view/units/battle_units_controller.h"
#include "game/core/configs/heroes_config.h"

namespace Tovaru::Game::Systems {
namespace {

struct ArmySpawnedTag {};  // this request has been met

struct TimeSpawnHero {  // on the main castle
  float value = 0;      // seconds until a fallen hero is back
};

// The item on screen that shows a countdown; null if there is none to show it.
struct SpawnHeroItem {
  engine::Ref<ISpawnHeroItem> item;
};

// Heroes are the castle's summons, and so fall with it.
void SpawnHero(World& world, const ArmyInfo::Unit& hero, Entity castle, Vec3 position) {
  BattleUnitsController::Spawn(world, hero, position, EntityType::Battle)
      .Add<HeroTag>()
      .Add<SummonedUnitTag>()
      .Replace(SummonedUnit{castle, {}});
}

class SpawnPlayerUnitsWaveSystem final : public System {
 public:
  std::string_view Name() const override { return "SpawnPlayerUnitsWaveSystem"; }
  void Run() override {
    // While a main castle stands, a request stays unmarked and waits. Otherwise all waiting
    // requests are met together by one army.
    if (requests.IsEmpty() || !castles.IsEmpty()) return;
    for (Entity request : requests) request.Add<ArmySpawnedTag>();
    const ArmyInfo& army = state->PlayerArmy();
    // The location must have a castle spawn point, as value() throws without one.
    const Vec3 position = locations->CastleSpawnPoint().value();
    const Entity castle =
        BattleUnitsController::Spawn(*world, army.Find(ClassType::Castle), position, EntityType::Battle);
    castle.Add<CastleTag>().Add<MainCastleTag>().Replace(TimeSpawnHero{float(heroes->spawnTime)});
    for (const ArmyInfo::Unit& unit : army.Units()) {
      // The castle has been spawned above, and entries of the Equip class are not sent out as
      // heroes.
      if (unit->Class() != ClassType::Castle && unit->Class() != ClassType::Equip)
        SpawnHero(*world, unit, castle, position);
    }
  }

 private:
  Filter<SpawnPlayerCycleTag> requests{Exclude<ArmySpawnedTag, Components::Destroy>()};
  Filter<MainCastleTag, PlayerTag> castles{Exclude<SummonedUnitTag>()};
  LazyInject<BattleState> state;
  LazyInject<ILocationsController> locations;
  LazyInject<HeroesConfig> heroes;
};

// Builds the units of both sides.
class UnitSpawnSystem final : public System {
 public:
  std::string_view Name() const override { return "UnitSpawnSystem"; }
  void Run() override {
    for (Entity unit : requests) {
      // A copy, because the next line removes the component it comes from.
      const UnitSpawn request = unit.Get<UnitSpawn>();
      unit.Remove<UnitSpawn>().Replace(Position{request.position});
      SetupUnit(unit, request.unitInfo, *world);
    }
  }

 private:
  Filter<UnitSpawn> requests{Exclude<Components::Destroy>()};
};

// Brings fallen heroes back, for as long as the castle stands.
class HeroSpawnSystem final : public System {
 public:
  std::string_view Name() const override { return "HeroSpawnSystem"; }
  void Run() override {
    const Entity castle = castles.First();
    // Without a castle there is nobody to return to, so the event is dropped and no countdown
    // starts.
    for (Entity event : fallen)
      castle.IsAlive() ? StartCountdown(event, castle.Get<TimeSpawnHero>().value) : event.Destroy();
    for (Entity event : counting) {
      const Timer& timer = event.Get<Timer>();
      const engine::Ref<ISpawnHeroItem> item = event.Get<SpawnHeroItem>().item;
      if (!timer.IsCompleted()) {
        if (item) item->UpdateTimer(TextOf(timer.timeLeft));
        continue;
      }
      if (item) item->Hide();
      const ArmyInfo::Unit hero = state->PlayerArmy().Find(event.Get<SpawnHeroEvent>().idHero);
      // The castle may have fallen during the countdown, or the army may no longer have this hero.
      // The item is hidden and the event destroyed all the same.
      if (hero && castle.IsAlive()) SpawnHero(*world, hero, castle, locations->CastleSpawnPoint().value());
      event.Destroy();
    }
  }

 private:
  // Rounds up, so 2.1 seconds read as 3, and 0 is not shown while time is left.
  static std::string TextOf(float seconds) { return engine::ToText(std::ceil(seconds)); }

  void StartCountdown(Entity event, float seconds) const {
    // Outside a battle, or without a strip or a free item, the countdown runs unseen.
    const auto item = strip && battle->IsBattle() ? strip->GetFreeItemSpawn() : nullptr;
    if (item) item->Init(TextOf(seconds), event.Get<SpawnHeroEvent>().idHero);
    // StartSpawnTimer has to go, or the countdown would start anew at each run. The timer follows
    // the battle's speed.
    event.Remove<StartSpawnTimer>()
        .Replace(SpawnHeroItem{item})
        .Get<Timer>()
        .Init(seconds, seconds, true, false);
  }

  Filter<SpawnHeroEvent, StartSpawnTimer> fallen;
  Filter<SpawnHeroEvent, Timer> counting;
  Filter<CastleTag, TimeSpawnHero> castles{Exclude<DeadTag, Components::Destroy>()};
  LazyInject<BattleState> state;
  LazyInject<IBattleManager> battle;
  LazyInject<ILocationsController> locations;
  LazyInject<ISpawnHeroContainer> strip;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclarePlayerArmy() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<SpawnPlayerUnitsWaveSystem>("SpawnPlayerUnitsWaveSystem");
  systems.Add<UnitSpawnSystem>("UnitSpawnSystem");
  systems.Add<HeroSpawnSystem>("HeroSpawnSystem");
}

}  // namespace Tovaru::Game
