/*
 * Decides when a battle offers bonuses and which ones. The constructor makes conditions for each
 * configured item, InitBonuses starts them, CheckBonuses hands out the first offer that is due,
 * and ResetBonuses makes the offers available again. BonusHandler turns a kill into new entities
 * that carry the place of an explosion or the health of the victim.
 */
#include "game/meta/battle_bonuses/bonus_manager.h"

#include "engine/core/random.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/target_points.h"
#include "game/battle/combat/units/identity.h"

namespace Tovaru::Game {

BonusManager::BonusManager(const BonusConfig& config) {
  for (const BonusItem& item : config.bonusItems) {
    // Offers point into the config, and so do the choices that Draw returns, so the config must
    // outlive both.
    Offer& offer = offers.emplace_back(Offer{.item = &item});
    for (const auto& written : item.conditions) {
      if (written) offer.conditions.push_back(written->Make());
    }
  }
}

void BonusManager::InitBonuses() {
  for (const Offer& offer : offers) {
    for (const auto& condition : offer.conditions) condition->Init();
  }
}

void BonusManager::ResetBonuses() {
  for (Offer& offer : offers) {
    offer.wasMade = false;
    for (const auto& condition : offer.conditions) condition->ResetCondition();
  }
  excluded.clear();
  lifestealPercent = 0;
}

std::optional<std::vector<const RewardBonus*>> BonusManager::CheckBonuses() {
  auto holds = [](const auto& condition) { return condition->CheckCondition(); };
  for (Offer& offer : offers) {
    // An item without conditions is due at the first check, since all_of holds for an empty list.
    // One call makes one offer at most; others that are due wait for later calls.
    if (offer.wasMade || !std::all_of(offer.conditions.begin(), offer.conditions.end(), holds)) continue;
    offer.wasMade = true;
    return Draw(*offer.item);
  }
  return std::nullopt;
}

std::vector<const RewardBonus*> BonusManager::Draw(const BonusItem& item) const {
  std::vector<const RewardBonus*> choices;
  for (const RewardBonus& reward : item.rewards) {
    if (std::count(excluded.begin(), excluded.end(), reward.typeReward) == 0) choices.push_back(&reward);
  }
  // Random removal keeps the rest in config order: of five rewards two go and three stay.
  // Exclusions may already have left fewer, even none.
  while (choices.size() > kChoices)
    choices.erase(choices.begin() + The<engine::Random>().Range(0, int32_t(choices.size())));
  return choices;
}

void BonusManager::AddExcludedBonuses(TypeReward type) {
  if (std::count(excluded.begin(), excluded.end(), type) == 0) excluded.push_back(type);
}

void BonusManager::BonusHandler(Entity killed, World& world) const {
  using namespace Components;
  if (explosion && !killed.Has<TakeBonusExplosionDamageTag>()) {
    const Vec2 place = TargetPointExtensions::GetDefaultPosition(killed).Flat();
    CreateEntity(world, EntityType::Battle).Replace(BonusExplosionEnemyData{place});
  }
  // A unit killed by a bonus explosion still counts here; the tag only stops the next explosion.
  if (lifestealPercent > 0 && !killed.Has<PlayerTag>()) {
    const float health = killed.Get<Health>().totalValue;
    CreateEntity(world, EntityType::Battle).Replace(BonusLifestealKillData{health});
  }
  killed.Remove<TakeBonusExplosionDamageTag>();
}

}  // namespace Tovaru::Game
