#pragma once
#include "foundation/adapters/badges.h"

// What badges there are. A badge's level counts the levels reached, so at level L entry L says what the next
// one takes, and entry L - 1 how the badge looks.

namespace Tovaru::Clans::Badges {

using AddressableSprites::AddressableSprite;
using GameCore::Adapters::ActiveBadge;
using GameCore::Adapters::BadgeLevelData;
using GameCore::Adapters::BadgeOffsetType;
using GameCore::Adapters::BadgeType;
using GameCore::Adapters::ClanBadge;
using GameCore::Adapters::IBadge;
using GameCore::Adapters::IBadgeConfiguration;
using GameCore::Adapters::IBadgeConfigurationRepository;
using GameCore::Adapters::IGameBadgeConfiguration;
using GameCore::Adapters::PlayerBadge;

class BadgeConfigData final : public IBadgeConfiguration {
 public:
  const std::string& Id() const override { return id; }
  const std::string& Description() const override { return description; }
  Badges::BadgeType BadgeType() const override { return badgeType; }
  int32_t MaxLevel() const override { return int32_t(levelData.size()); }
  bool ShouldSplitLevels() const override { return multiBadges; }
  bool HasSynchronization() const override { return !dontSendOnServer; }
  const std::vector<BadgeLevelData>& Levels() const override { return levelData; }
  std::shared_ptr<IGameBadgeConfiguration> AsGameBadge() const override;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("description", self.description, {.required = true});
    field("multiBadges", self.multiBadges);
    field("dontSendOnServer", self.dontSendOnServer);
    field("levelData", self.levelData, {.required = true});
    field("badgeType", self.badgeType, {.required = true});
  }

 private:
  std::string id;
  std::string description;        // the key of a text, whose {0} is the value of a level
  bool multiBadges = false;       // each reached level is shown as a badge of its own
  bool dontSendOnServer = false;  // the clan does not hear of its levels
  std::vector<BadgeLevelData> levelData;
  Badges::BadgeType badgeType{};
};

struct CoreBadgesConfig final : IBadgeConfigurationRepository {
  std::vector<BadgeConfigData> badgesConfig;

  std::vector<const IBadgeConfiguration*> BadgeConfigurations() const override;

  static void Fields(auto& self, auto& field) { field("badgesConfig", self.badgesConfig); }
};

// A badge's goals and prices as they hold in this run.
class CoreBadge final : public IGameBadgeConfiguration {
 public:
  static constexpr int32_t kNoPrice = -1;
  explicit CoreBadge(const BadgeConfigData& row) : row(row), levels(row.Levels()) {}

  const std::string& Id() const override { return row.Id(); }
  bool ShouldSplitLevels() const override { return row.ShouldSplitLevels(); }
  bool HasSynchronization() const override { return row.HasSynchronization(); }
  int32_t MaxLevel() const override { return row.MaxLevel(); }  // whatever is added from afar
  Badges::BadgeType BadgeType() const override { return row.BadgeType(); }
  double GetUpgradeValue(int32_t level) const override;  // infinite beyond the last level
  int32_t GetPrice(int32_t level) const override;        // kNoPrice there
  void AddLevelConfiguration(int32_t level, const BadgeLevelData& configuration) override;
  // {"0": {"upgrade_value": 5, "price": 10}}. What an entry leaves out becomes 0.
  void FromJson(const engine::Json& data) override;

 private:
  bool Has(int32_t level) const { return level >= 0 && level < std::ssize(levels); }
  BadgeConfigData row;
  std::vector<BadgeLevelData> levels;
};

// Pictures and texts by id. A picture that a level lacks is the next larger one; unknown ids have none.
class CoreBadgeDataContainer final : public GameCore::Adapters::IBadgeDataContainer {
 public:
  Icon GetLargeIcon(const std::string& id, int32_t level, BadgeOffsetType offset) const override;
  Icon GetMediumIcon(const std::string& id, int32_t level, BadgeOffsetType offset) const override;
  Icon GetSmallIcon(const std::string& id, int32_t level, BadgeOffsetType offset) const override;
  LocalizeKey GetDescriptionKey(const std::string& id) const override;
  LocalizeKey GetValueUnitKey(const std::string& id, int32_t level) const;
  const BadgeLevelData* FindLevelData(const std::string& id, int32_t level, BadgeOffsetType offset) const;
  void AddConfig(const IBadgeConfigurationRepository& config) override;  // which outlives this

 private:
  std::map<std::string, const IBadgeConfiguration*> badgeConfigs;
};

// The entry that describes the reached level, or the next one.
inline int32_t LevelIndex(int32_t level, BadgeOffsetType offset) {
  return std::max(std::max(level, 0) + int32_t(offset), 0);
}

}  // namespace Tovaru::Clans::Badges
