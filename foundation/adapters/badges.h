/*
 * Describes badges from three sides: what a player or clan has reached, what is set for each
 * level, and how icons and texts are found. The plain records name their stored members and keys
 * in static Fields templates, which serve both reading and writing. Behind the interfaces, a
 * repository lists configurations; each gives its levels and can hand out a game-side view. The
 * data container takes in repositories through AddConfig and is asked for icons by badge id, level
 * and offset.
 */
#pragma once
#include "engine/data/fields.h"
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/keys.h"

namespace Tovaru::GameCore::Adapters {

enum class BadgeType : int32_t { Hidden, Achievable, Purchasable };
enum class BadgeOffsetType : int32_t { CurrentIcon = -1, NextIcon = 0 };

struct IBadge {
  std::string Id;
  BadgeType Type = BadgeType::Hidden;
  int32_t Level = 0;
  double CurrentProgressValue = 0;

  // Level 0 means not earned yet, whatever the Type or the progress so far.
  bool Unlocked() const { return Level > 0; }
};

struct PlayerBadge : IBadge {
  // Id is not among the fields, so whoever reads a badge has to set it from elsewhere.
  static void Fields(auto& self, auto& field) {
    field("tp", self.Type);
    field("lvl", self.Level);
    field("crrntprgrss", self.CurrentProgressValue);
  }
};

struct ClanBadge : IBadge {
  // Neither Id nor CurrentProgressValue is stored; after reading, both hold what they held before.
  static void Fields(auto& self, auto& field) {
    field("tp", self.Type);
    field("lvl", self.Level);
  }
};

// The badge that a player shows to others.
struct ActiveBadge {
  std::string Id;
  int32_t Level = 0;
  bool operator==(const ActiveBadge&) const = default;

  // The key is "level" here but "lvl" in the badges above, so the two forms cannot stand in for
  // each other.
  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("level", self.Level);
  }
};

// One level of a badge as designers make it. Servers may send another value and price for it.
struct BadgeLevelData {
  AddressableSprites::AddressableSprite LargeIcon, MediumIcon, SmallIcon;
  LocalizeKey ValueUnitKey;
  double UpgradeValue = 0;
  int32_t Price = 0;

  // Hands the present values over as fallbacks: data with only a price of 50 sets Price to 50 and
  // leaves UpgradeValue as designed. The icons and the unit are never touched.
  void ApplyJson(const engine::Json& data) {
    UpgradeValue = data["upgrade_value"].AsDouble(UpgradeValue);
    Price = data["price"].AsInt(Price);
  }

  // These keys are in camel case, while ApplyJson looks for "upgrade_value"; a change to one form
  // does not carry over to the other.
  static void Fields(auto& self, auto& field) {
    field("largeIcon", self.LargeIcon);
    field("mediumIcon", self.MediumIcon);
    field("smallIcon", self.SmallIcon);
    field("valueUnitKey", self.ValueUnitKey);
    field("upgradeValue", self.UpgradeValue);
    field("price", self.Price);
  }
};

// What the game knows of a badge, apart from how it looks.
class IGameBadgeConfiguration {
 public:
  virtual ~IGameBadgeConfiguration() = default;
  virtual const std::string& Id() const = 0;
  virtual bool ShouldSplitLevels() const = 0;
  virtual bool HasSynchronization() const = 0;
  virtual int32_t MaxLevel() const = 0;
  // The type is qualified because the method's own name hides the enum inside this class.
  virtual Adapters::BadgeType BadgeType() const = 0;
  virtual double GetUpgradeValue(int32_t level) const = 0;
  virtual int32_t GetPrice(int32_t level) const = 0;
  virtual void AddLevelConfiguration(int32_t level, const BadgeLevelData& configuration) = 0;
  virtual void FromJson(const engine::Json& data) = 0;
};

class IBadgeConfiguration {
 public:
  virtual ~IBadgeConfiguration() = default;
  virtual const std::string& Id() const = 0;
  virtual const std::string& Description() const = 0;
  virtual Adapters::BadgeType BadgeType() const = 0;
  virtual int32_t MaxLevel() const = 0;
  virtual bool ShouldSplitLevels() const = 0;
  virtual bool HasSynchronization() const = 0;
  virtual const std::vector<BadgeLevelData>& Levels() const = 0;
  virtual std::shared_ptr<IGameBadgeConfiguration> AsGameBadge() const = 0;
};

class IBadgeConfigurationRepository {
 public:
  virtual ~IBadgeConfigurationRepository() = default;
  virtual std::vector<const IBadgeConfiguration*> BadgeConfigurations() const = 0;
};

class IBadgeDataContainer {
 public:
  using Icon = AddressableSprites::AddressableSprite;
  virtual ~IBadgeDataContainer() = default;
  virtual Icon GetLargeIcon(const std::string& id, int32_t level, BadgeOffsetType offset) const = 0;
  virtual Icon GetMediumIcon(const std::string& id, int32_t level, BadgeOffsetType offset) const = 0;
  virtual Icon GetSmallIcon(const std::string& id, int32_t level, BadgeOffsetType offset) const = 0;
  virtual LocalizeKey GetDescriptionKey(const std::string& id) const = 0;
  virtual void AddConfig(const IBadgeConfigurationRepository& config) = 0;
};

}  // namespace Tovaru::GameCore::Adapters
