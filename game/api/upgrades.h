#pragma once
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"

namespace Tovaru::Game {

// A property that the player raises level by level, with the buffs that are on it.
class IUpgradeProperty {
 public:
  virtual ~IUpgradeProperty() = default;
  virtual std::optional<float> CurrentValue() const = 0;  // of the current level; none without one
  virtual int32_t Level() const = 0;
  virtual int32_t MaxLevel() const = 0;
  virtual float AbsBuffSum() const = 0;
  virtual float PercentBuffSum() const = 0;  // a fraction
  virtual void SetBuff(float value, const std::string& hero) = 0;
  virtual void RemoveBuff(float value) = 0;
};

// The properties of a battle, or those of the player between battles. A battle's end with it: hold them
// weakly.
class IPropertiesInfo {
 public:
  virtual ~IPropertiesInfo() = default;
  virtual std::shared_ptr<IUpgradeProperty> GetProperty(const UnitPropertyKey& key) const = 0;  // or none
};

class IMetaUpgradeManager {
 public:
  virtual ~IMetaUpgradeManager() = default;
  virtual bool IsAvailableUnitPropertyInCategory(const UnitPropertyKey& key) const = 0;
};

class ILabsUpgradeManager {
 public:
  virtual ~ILabsUpgradeManager() = default;
  virtual float GetUnitPropertyUpgradePercent(const UnitPropertyKey& key) const = 0;  // a fraction
};

// A stat as screens show it.
class IViewStat {
 public:
  virtual ~IViewStat() = default;
  virtual std::string GetIcon() const = 0;
  virtual std::string GetLocalizationKey() const = 0;
  virtual std::string GetValue() const = 0;
};

// How a unit property is shown.
struct UnitPropertyView {
  UnitPropertyKey id;
  std::string icon;
  LocalizeKey nameKey;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("id", self.id, {.required = true});
    field("icon", self.icon);
    field("nameKey", self.nameKey);
  }
};

struct UnitPropertiesConfig : Providers::Configs::BaseConfig {
  std::vector<UnitPropertyView> properties;

  const UnitPropertyView* GetProperty(const UnitPropertyKey& key) const {
    auto at =
        std::find_if(properties.begin(), properties.end(), [&](const auto& each) { return each.id == key; });
    return at == properties.end() ? nullptr : &*at;
  }
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("properties", self.properties);
  }
};

}  // namespace Tovaru::Game
