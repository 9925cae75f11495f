/*
 * Keeps two kinds of special upgrades: one offer of several levels for crystals, and free levels
 * that wait until they are taken. The offer may be drawn after a purchase for gold, and it ends
 * when it is bought, when its time in battles runs out or when its levels no longer fit. A single
 * battle counter measures both the wait for an offer and its duration. The free levels are listed
 * by property, and an entry is dropped when its property reaches the top.
 */
#include "game/meta/upgrades/random_upgrades.h"

#include "engine/core/random.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

void RandomByHardUpgradePropertiesInfo::ReadSaveData(const engine::Json& data) {
  battleCounter = std::max(0, data["btl_cntr"].AsInt());
  // Taken as it is; VerifyUpgradeByCrystalsKey corrects it once the properties are loaded.
  levelsToUpgrade = data["lvls_t_upgrd"].AsInt();
  offered = data["upgrd_b_crystls"].AsText();
}

void RandomByHardUpgradePropertiesInfo::CreateSaveData(engine::Json& object) {
  object.Set("btl_cntr", battleCounter).Set("lvls_t_upgrd", levelsToUpgrade);
  if (!offered.IsEmpty()) object.Set("upgrd_b_crystls", offered.Text());
}

void RandomByHardUpgradePropertiesInfo::VerifyUpgradeByCrystalsKey() {
  if (offered.IsEmpty()) return;
  // An offer of 4 levels with 2 left shrinks to 2. A property that is gone has 0 left, which
  // withdraws the offer.
  levelsToUpgrade = std::min(levelsToUpgrade, LevelsLeft(offered));
  if (levelsToUpgrade <= 0) Withdraw();
}

void RandomByHardUpgradePropertiesInfo::OnUpgradeByGold(const UnitPropertyKey& key) {
  if (battleCounter >= rules.afterBattleCount && rules.chance >= engine::The<engine::Random>().Value()) {
    // The counter restarts even if the property is blocked, and a standing offer is then still
    // checked below. A successful draw replaces any standing offer.
    battleCounter = 0;
    if (!IsBlocked(key)) return Draw(key);
  }
  if (offered.Equals(key) && levelsToUpgrade > LevelsLeft(key)) Withdraw();
}

void RandomByHardUpgradePropertiesInfo::Draw(const UnitPropertyKey& key) {
  const int32_t bound = std::max(rules.upgradeLevelMin, rules.upgradeLevelMax);
  levelsToUpgrade =
      std::min(engine::The<engine::Random>().Range(rules.upgradeLevelMin, bound), LevelsLeft(key));
  if (levelsToUpgrade <= 0 || !properties.IsOpened(key)) return Withdraw();
  offered = key;
}

void RandomByHardUpgradePropertiesInfo::OnEndBattle() {
  ++battleCounter;
  // The counter was 0 when the offer was drawn, so a duration of 3 ends it with the third battle.
  if (!offered.IsEmpty() && battleCounter >= rules.duration) Withdraw();
}

Price RandomByHardUpgradePropertiesInfo::ByCrystalsPrice() const {
  double gold = 0;
  const auto property = properties.Find(offered);
  for (int32_t i = 0; property && i < levelsToUpgrade; ++i) {
    // The price of a step is stored at the level it starts from: 3 levels from level 5 add up
    // records 5, 6 and 7.
    if (const auto* level = property->GetLevel(property->Level() + i)) gold += level->metaPrice;
  }
  const double crystals = currencies->GetHardValueBySoft(TypeOfCrystalsCoefficient::UpgradeProperty, gold);
  return {CurrencyType::Hard, std::max(double(rules.upgradeHardMin), crystals)};
}

bool RandomByHardUpgradePropertiesInfo::IsBlocked(const UnitPropertyKey& key) const {
  const UpgradePropertyData* data = levels.GetProperty(key);
  return !data || data->byCrystalsUpgradeBlock;
}

int32_t RandomByHardUpgradePropertiesInfo::LevelsLeft(const UnitPropertyKey& key) const {
  const auto property = properties.Find(key);
  return property ? property->MaxLevel() - property->Level() : 0;
}

void RandomByHardUpgradePropertiesInfo::Withdraw() {
  battleCounter = levelsToUpgrade = 0;
  offered = {};
}

void RandomFreePropertiesUpgradeInfo::Init() {
  // Dropping the old subscriptions lets Init run again after a Load, which creates new property
  // objects that need their own.
  bag.Clear();
  for (const auto& each : properties.Properties()) {
    const MetaUpgradeProperty* property = each.second.get();
    bag += property->ReactiveLevel().SubscribeToChanges([this, property](int32_t) { Verify(*property); });
  }
}

void RandomFreePropertiesUpgradeInfo::Verify(const MetaUpgradeProperty& property) {
  if (!property.IsMaxLevel()) return;
  if (const auto gone = pending->extract(property.Key())) removed.Raise(property.Key(), gone.mapped());
}

int32_t RandomFreePropertiesUpgradeInfo::GetLevel(const UnitPropertyKey& key) const {
  const auto at = pending->find(key);
  const auto property = at == pending->end() ? nullptr : properties.Find(key);
  return property && !property->IsMaxLevel() ? std::max(0, at->second) : 0;
}

int32_t RandomFreePropertiesUpgradeInfo::GetCountUpgrades(const UnitPropertyCategoryKey& key) const {
  const UnitPropertyCategory* category = config.FindCategory(key);
  if (!category) return 0;
  int32_t count = 0;
  for (const UnitPropertyGroup& group : category->groups) {
    // Adds 1 for each property with free levels, however many it has: 5 on one and 1 on another
    // give 2.
    for (const UnitPropertyKey& property : group.properties) count += Contains(property);
  }
  return count;
}

void RandomFreePropertiesUpgradeInfo::Add(const UnitPropertyKey& key, int32_t levels) {
  if (levels < 1) return;
  int32_t& held = (*pending)[key];
  // Summed in 64 bits and capped, so a large count cannot overflow. A negative saved count is
  // taken as 0.
  held = int32_t(std::min<int64_t>(int64_t(std::max(0, held)) + levels, INT32_MAX));
  added.Raise(key, levels);
}

void RandomFreePropertiesUpgradeInfo::ApplyRewards(const UnitPropertyKey& key) {
  const int32_t count = GetLevel(key);
  if (count == 0) return;
  // Erased before the reward is taken: should that bring the property to its top, Verify finds no
  // entry and reports no second removal.
  pending->erase(key);
  rewards->TakeReward(PropertyUpgradeReward(key, count));
  // Counters take one off for each.
  for (int32_t i = 0; i < count; ++i) removed.Raise(key, count);
}

}  // namespace Tovaru::Game
