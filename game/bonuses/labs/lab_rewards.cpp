/*
 * Gives what a laboratory level is worth. One reward raises a property by a percentage in the
 * values that the laboratory's entity carries. The other picks properties at random and adds free
 * levels of them to the meta state, without touching the entity.
 */
#include "game/bonuses/labs/lab_rewards.h"

#include "engine/core/random.h"
#include "game/bonuses/labs/lab_components.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game::Blueprints {

bool UnitPropertyUpgradeLabTask::TryRun(Entity lab) {
  const Result result = RaiseIn(lab.Get<LabUpgradeValues>().unitPropertyValues, "UnitPropertyUpgradeLabTask");
  // Only a value that rose is announced, and NotReady alone makes the reward return false.
  if (result == Result::Raised) lab.Add<LabUpgradeEventTag>();
  return result != Result::NotReady;
}

bool UnitPropertyUpgradeRandomLabTask::TryRun(Entity) {
  if (!meta) return false;
  std::vector<Candidate> pool = GetProperties();
  std::erase_if(pool, [this](const Candidate& each) { return !meta->PropertiesInfo()->IsOpened(each.key); });
  // Adds up the picks, since one property can come up more than once, so that each gets a single
  // Add.
  std::map<UnitPropertyKey, int32_t> picks;
  for (int32_t i = 0; i < count && countLvl > 0 && !pool.empty(); ++i) {
    const auto picked = pool.begin() + The<engine::Random>().Range(0, int32_t(pool.size()));
    if ((picks[picked->key] += std::min(picked->levelsLeft, countLvl)) >= picked->levelsLeft)
      pool.erase(picked);
  }
  for (const auto& [key, levels] : picks) meta->FreeUpgradesInfo().Add(key, levels);
  return true;
}

// A property whose group is still closed may need him later.
bool UnitPropertyUpgradeRandomLabTask::IsSpent() const { return meta && GetProperties().empty(); }

// Reads meta without a test, as both callers make sure of it first.
auto UnitPropertyUpgradeRandomLabTask::GetProperties() const -> std::vector<Candidate> {
  std::vector<Candidate> pool;
  for (const auto& [key, property] : meta->PropertiesInfo()->Properties()) {
    const bool isBarred = std::find(blackList.begin(), blackList.end(), key) != blackList.end();
    if (!isBarred && !property->IsMaxLevel()) pool.push_back({key, property->MaxLevel() - property->Level()});
  }
  return pool;
}

}  // namespace Tovaru::Game::Blueprints
