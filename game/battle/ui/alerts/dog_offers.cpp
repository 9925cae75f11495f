/*
 * Works out what the dog gave, what it may still offer and what happens when an offer is taken. A
 * property offer is drawn in two steps: first a property that can still rise, then a number of
 * levels from its configured interval. The repair is decided separately, from the gift, the
 * castle's health and chance. Nothing drawn is remembered here, so the caller has to keep the
 * answer that it shows.
 */
#include "game/battle/ui/alerts/dog_offers.h"

#include "foundation/base/random_items.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"
#include "game/battle/ui/screen/battle_lookups.h"

namespace Tovaru::Game {

std::optional<DogUpgrade> DogMopsAlertViewModel::GetLastFreeUpgrade() const {
  // Empty both when there is no battle info and when no gift has been recorded.
  if (!state.Info() || state.Info()->DogUpgrades().FreeUpgrades().empty()) return {};
  const DogUpgradesInfo::Gift& last = state.Info()->DogUpgrades().FreeUpgrades().back();
  return DogUpgrade{last.key, last.property, last.levels};
}

std::vector<DogUpgrade> DogMopsAlertViewModel::Upgradable() const {
  std::vector<DogUpgrade> found;
  if (!config.upgradesAds || !state.PropertiesInfo()) return found;
  for (const IntervalPropertyData& entry : *config.upgradesAds) {
    const auto property = state.PropertiesInfo()->GetProperty(entry.propertyKey);
    if (property && !property->IsMaxLevel()) found.push_back({entry.propertyKey, property});
  }
  return found;
}

std::optional<DogUpgrade> DogMopsAlertViewModel::GenerateAdsReward() const {
  std::vector<DogUpgrade> candidates = Upgradable();
  // Null when there are no candidates. Otherwise it points into the vector, which has to stay
  // alive and unchanged until the return.
  DogUpgrade* upgrade = Utils::RandomItem(candidates);
  if (!upgrade) return {};
  // A property may have several intervals, so those of the drawn one are kept and one is picked.
  // At least one remains, since the candidates came from this same list.
  std::vector<IntervalPropertyData> intervals = *config.upgradesAds;
  std::erase_if(intervals, [&](const auto& each) { return each.propertyKey != upgrade->key; });
  const IntervalPropertyData& interval = *Utils::RandomItem(intervals);
  // One is added so that the end value can be drawn too: an interval of 1 to 3 becomes Range(1,
  // 4).
  const int32_t drawn =
      The<engine::Random>().Range(int32_t(interval.startValue), int32_t(interval.endValue) + 1);
  // Cut to the levels that are left: 3 drawn at level 8 of 10 become 2.
  upgrade->levels = std::min(drawn, upgrade->property->MaxLevel() - upgrade->property->Level());
  return upgrade->levels < 0 ? std::nullopt : std::optional(*upgrade);
}

void DogMopsAlertViewModel::UpgradeProperty(const DogUpgrade& upgrade) {
  if (upgrade.levels > 0) The<BattleUpgradeManager>().GiveUpgrades(upgrade.key, upgrade.levels);
}

bool DogMopsAlertViewModel::CanActivateCastleHealthRestore() const {
  // Without a gift the repair is offered whatever the castle's health. With one, a living castle
  // must be below the threshold, and only then is the chance drawn.
  if (!GetLastFreeUpgrade()) return true;
  const std::vector<Entity> castles = LivingCastles();
  return !castles.empty() && castles[0].Get<Components::Health>().Percent() < config.castleHealthThreshold &&
         The<engine::Random>().Chance(config.castleHealthAddChance);
}

std::string DogMopsAlertViewModel::GetCastleHealthRestorePercent() const {
  // The config holds a fraction: 0.25 is shown as +25%.
  return engine::Format("+{0}%", config.castleHealthAddPercent * 100);
}

void DogMopsAlertViewModel::RestoreCastleHealth() const {
  for (Entity castle : LivingCastles()) {
    auto& health = castle.Get<Components::Health>();
    // The share is of the total health, not of what is missing: a total of 200 with 0.25 adds 50.
    health.AddValue(health.totalValue * config.castleHealthAddPercent);
  }
}

}  // namespace Tovaru::Game
