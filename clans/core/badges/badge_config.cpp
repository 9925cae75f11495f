/*
 * Keeps the goals, prices, pictures and texts of badges and looks them up by level. A
 * configuration row yields a CoreBadge, whose goals and prices can be changed by JSON, while the
 * container points at the rows themselves for icons and text keys. Changes to the one therefore do
 * not show in the other.
 */
#include "clans/core/badges/badge_config.h"

#include <charconv>

namespace Tovaru::Clans::Badges {

// The badge copies the row, so later changes to its levels leave the configuration untouched.
std::shared_ptr<IGameBadgeConfiguration> BadgeConfigData::AsGameBadge() const {
  return std::make_shared<CoreBadge>(*this);
}

std::vector<const IBadgeConfiguration*> CoreBadgesConfig::BadgeConfigurations() const {
  std::vector<const IBadgeConfiguration*> rows;
  // The reference matters: the pointers lead into badgesConfig and hold until that vector changes
  // or goes.
  for (const BadgeConfigData& row : badgesConfig) rows.push_back(&row);
  return rows;
}

// ---- Goals and prices ----

double CoreBadge::GetUpgradeValue(int32_t level) const {
  // With three entries, levels 0 to 2 have a goal; 3 and -1 get infinity, which no finite progress
  // reaches.
  return Has(level) ? levels[size_t(level)].UpgradeValue : std::numeric_limits<double>::infinity();
}

int32_t CoreBadge::GetPrice(int32_t level) const {
  return Has(level) ? levels[size_t(level)].Price : kNoPrice;
}

void CoreBadge::AddLevelConfiguration(int32_t level, const BadgeLevelData& configuration) {
  // With three entries, level 3 is appended and 9 is dropped. An existing entry takes only the
  // goal and the price, so its pictures stay.
  if (level == std::ssize(levels)) levels.push_back(configuration);
  if (!Has(level)) return;
  levels[size_t(level)].UpgradeValue = configuration.UpgradeValue;
  levels[size_t(level)].Price = configuration.Price;
}

void CoreBadge::FromJson(const engine::Json& data) {
  for (const auto& [key, values] : data.AsObject()) {
    int32_t level = 0;
    const auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), level);
    // The whole key must be a number: "1x" is skipped here, while "-1" parses and is turned down
    // by AddLevelConfiguration.
    if (error != std::errc() || end != key.data() + key.size()) continue;
    BadgeLevelData entry;
    entry.ApplyJson(values);
    AddLevelConfiguration(level, entry);
  }
}

// ---- Pictures and texts ----

void CoreBadgeDataContainer::AddConfig(const IBadgeConfigurationRepository& config) {
  // emplace keeps the first row of an id, as Register does for the goals.
  for (const IBadgeConfiguration* row : config.BadgeConfigurations()) badgeConfigs.emplace(row->Id(), row);
}

const BadgeLevelData* CoreBadgeDataContainer::FindLevelData(const std::string& id, int32_t level,
                                                            BadgeOffsetType offset) const {
  const auto row = badgeConfigs.find(id);
  // LevelIndex is never negative, so the cast is harmless and only the upper end needs a check.
  const auto index = size_t(LevelIndex(level, offset));
  if (row == badgeConfigs.end() || index >= row->second->Levels().size()) return nullptr;
  return &row->second->Levels()[index];
}

AddressableSprite CoreBadgeDataContainer::GetLargeIcon(const std::string& id, int32_t level,
                                                       BadgeOffsetType offset) const {
  const BadgeLevelData* entry = FindLevelData(id, level, offset);
  return entry ? entry->LargeIcon : Icon();
}

AddressableSprite CoreBadgeDataContainer::GetMediumIcon(const std::string& id, int32_t level,
                                                        BadgeOffsetType offset) const {
  const BadgeLevelData* entry = FindLevelData(id, level, offset);
  // A missing entry also falls through to GetLargeIcon, which then returns the empty icon.
  return entry && entry->MediumIcon != Icon() ? entry->MediumIcon : GetLargeIcon(id, level, offset);
}

AddressableSprite CoreBadgeDataContainer::GetSmallIcon(const std::string& id, int32_t level,
                                                       BadgeOffsetType offset) const {
  const BadgeLevelData* entry = FindLevelData(id, level, offset);
  return entry && entry->SmallIcon != Icon() ? entry->SmallIcon : GetMediumIcon(id, level, offset);
}

LocalizeKey CoreBadgeDataContainer::GetDescriptionKey(const std::string& id) const {
  const auto row = badgeConfigs.find(id);
  return row == badgeConfigs.end() ? LocalizeKey() : LocalizeKey(row->second->Description());
}

LocalizeKey CoreBadgeDataContainer::GetValueUnitKey(const std::string& id, int32_t level) const {
  // The level is used as an index here, and NextIcon leaves it unshifted.
  const BadgeLevelData* entry = FindLevelData(id, level, BadgeOffsetType::NextIcon);
  return entry ? entry->ValueUnitKey : LocalizeKey();
}

}  // namespace Tovaru::Clans::Badges
