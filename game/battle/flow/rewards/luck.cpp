/*
 * Rolls now and then for a free level of one of the player's opened properties. A countdown entity
 * carries the timer: Run creates it through Start once the battle's info and properties are there,
 * rolls when the timer completes, and winds it again for the next roll. A hit picks at random
 * among the opened properties that still have levels to gain, raises it in a battle or demo, and
 * celebrates above each main castle. Opening the luck group, or raising its chance or cooldown,
 * sets off the same celebration without a roll.
 */
#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/timer.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/flow/screen_containers.h"
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/upgrades/upgrade_events.h"

namespace Tovaru::Game::Systems {
namespace {

// Every so often, by chance, one of the player's properties rises for free.
class LuckPropertySystem final : public System {
 public:
  std::string_view Name() const override { return "LuckPropertySystem"; }
  void Init() override {
    ListenTo(openedGroups);
    ListenTo(raisedProperties);
  }

  void OnEntityAdded(Entity event) override {
    // Events from both filters arrive here, so either component may be missing and both are only
    // tried.
    const auto* opened = event.TryGet<UpgradeCategoryEffect>();
    const auto* raised = event.TryGet<UpgradePropertyEffect>();
    if ((opened && opened->group && opened->group->id == kLuckGroup) ||
        (raised &&
         (raised->key == UnitPropertyKeys::luckChance || raised->key == UnitPropertyKeys::luckCooldown)))
      Celebrate({});
  }

  void Run() override {
    if (!state->Info() || !state->PropertiesInfo()) return;
    const BattlePropertiesInfo& properties = *state->PropertiesInfo();
    if (!countdown.IsAlive()) return Start(properties);
    const float chance = properties.LevelValue(UnitPropertyKeys::luckChance);
    // With no chance the timer is not wound again, so if it has already completed, the roll comes
    // on the first Run that finds a positive chance.
    if (chance <= 0 || !countdown.Get<Timer>().IsCompleted()) return;
    if (The<engine::Random>().Chance(chance)) UpgradeAny(properties);
    // Wound after a miss as well as a hit. The cooldown is read anew each time, so a raised level
    // counts from the next round.
    Wind(properties);
  }

 private:
  static constexpr std::string_view kLuckGroup = "luck";

  void Start(const BattlePropertiesInfo& properties) {
    using UnitPropertyKeys::luckChance, UnitPropertyKeys::luckCooldown;
    // Run comes here on each frame without a living countdown. The member is emptied first, so the
    // early ways out below leave no stale handle in it.
    std::exchange(countdown, {}).Destroy();
    // In a battle or demo, no answer counts as open; elsewhere the player's own progress decides.
    const bool isOpen = upgrades.IsBattleOrDemo() ? upgrades.IsOpenInBattle(luckChance).value_or(true)
                                                  : upgrades.IsOpenForPlayer(luckChance);
    if (!isOpen) return;
    // Both are needed: Run reads the chance and Wind the cooldown.
    if (properties.HasProperty(luckChance) && properties.HasProperty(luckCooldown)) {
      countdown = CreateEntity(*world, EntityType::Battle);
      Wind(properties);
    } else if (warnedBattle != state->Info()->Guid()) {
      // Start is tried again every frame while a property is missing, so the battle's id is kept
      // to warn once for each battle.
      warnedBattle = state->Info()->Guid();
      DebugUtils::Warning(Name(), engine::Format("Property {0} {1} or {2} {3} not found", luckChance.Text(),
                                                 properties.HasProperty(luckChance), luckCooldown.Text(),
                                                 properties.HasProperty(luckCooldown)));
    }
  }

  void Wind(const BattlePropertiesInfo& properties) const {
    const float seconds = properties.LevelValue(UnitPropertyKeys::luckCooldown);
    countdown.Get<Timer>().Init(seconds, seconds, true, false);
  }

  void UpgradeAny(const BattlePropertiesInfo& properties) const {
    std::vector<UnitPropertyKey> keys = properties.OpenedProperties();
    // GetProperty is used unchecked, so each opened key must have its property.
    std::erase_if(keys,
                  [&](const UnitPropertyKey& key) { return properties.GetProperty(key)->IsMaxLevel(); });
    const UnitPropertyKey* lucky = Utils::RandomItem(keys);
    if (!lucky) return;
    if (upgrades.IsBattleOrDemo()) {  // at home it only shows: the castle there has what the player owns
      DebugUtils::Log(Name(), "Upgrading property " + lucky->Text());
      // GiveUpgrades checks the level without a wallet, so it costs nothing.
      manager->GiveUpgrades(*lucky, 1);
    }
    Celebrate(*lucky);
  }

  void Celebrate(const UnitPropertyKey& raised) const {
    for (auto castle : castles) {
      const Vec3 above = castle.Get<Position>().value + Vec3{0, 3, 0};
      // An empty key, as OnEntityAdded passes it, gives only the effect and no rising property.
      if (rising && !raised.IsEmpty()) rising->CreatePropReward(raised, above, false);
      if (effects) effects->CreateVfx("rainbow", above, *world);
    }
  }

  Entity countdown;
  std::string warnedBattle;
  Upgrades upgrades;
  Filter<MainCastleTag, Position> castles;
  Filter<UpgradeCategoryEffect> openedGroups;
  Filter<UpgradePropertyEffect> raisedProperties;
  LazyInject<BattleState> state;
  LazyInject<BattleUpgradeManager> manager;
  LazyInject<IUnitsRewardContainer> rising;
  LazyInject<IBattleVfxController> effects;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareLuck() { The<Systems::SystemTable>().Add<Systems::LuckPropertySystem>("LuckPropertySystem"); }

}  // namespace Tovaru::Game
