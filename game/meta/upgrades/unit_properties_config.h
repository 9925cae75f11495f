#pragma once
#include "game/api/format_type.h"
#include "game/api/upgrades.h"
#include "game/core/configs/common.h"
#include "game/meta/open_actions/open_action.h"

// What the properties are, and how they are grouped: content/config/battle/unit_properties.json. What their
// levels are worth and cost stands in the tuning files.
namespace Tovaru::Game {

class UpgradeEntityData;

// Who shows an upgrade that is bought in the hub.
enum class UpgradeEffectType : int32_t {
  None = 0,
  AttachedUnit = 1,  // the defenders on the castle
  Castle = 2,
  UpgradeTarget = 3,  // the units that take the value
  SkillEffect = 4,    // their skill, by its hit
  CastleChangeSkin = 5
};
engine::NameTable<UpgradeEffectType> EnumNames(UpgradeEffectType);

struct UnitPropertyView {
  UnitPropertyKey id;
  std::string title;
  LocalizeKey nameKey, descriptionKey;
  OpenActionEntityData openActions;
  std::vector<std::shared_ptr<const UpgradeEntityData>> upgrades;  // in upgrade_entity_data.h
  std::string icon;
  LocalizeKey formatKey;  // a text around the value, such as "{0} s"; may be empty
  FormatType formatType = FormatType::None;
  UpgradeEffectType upgradeEffect = UpgradeEffectType::None;

  const std::string& NameKey() const { return nameKey.IsEmpty() ? title : nameKey.Text(); }

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("title", self.title);
    field("nameKey", self.nameKey);
    field("descriptionKey", self.descriptionKey);
    field("openActions", self.openActions);
    field("upgrades", self.upgrades);
    field("icon", self.icon);
    field("formatKey", self.formatKey);
    field("formatType", self.formatType);
    field("upgradeEffect", self.upgradeEffect);
  }
};

// Properties that open together.
struct UnitPropertyGroup {
  std::string id, title;
  LocalizeKey nameKey, descriptionKey;
  UpgradeEffectType upgradeEffect = UpgradeEffectType::None;
  std::string icon;
  std::vector<UnitPropertyKey> properties;
  std::vector<std::string> groupsId;  // groups of any category that screens ask to be opened first

  const std::string& Name() const { return nameKey.IsEmpty() ? title : nameKey.Text(); }
  bool Has(const UnitPropertyKey& key) const;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("title", self.title);
    field("nameKey", self.nameKey);
    field("descriptionKey", self.descriptionKey);
    field("upgradeEffect", self.upgradeEffect);
    field("iconAsset", self.icon);
    field("properties", self.properties);
    field("groupsId", self.groupsId);
  }
};

struct UnitPropertyCategory {
  UnitPropertyCategoryKey id;
  int32_t startLevel = 0;
  std::vector<UnitPropertyGroup> groups;  // in the order in which they open

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("startLevel", self.startLevel);
    field("groups", self.groups);
  }
};

// All properties that the player can raise: their names, icons and groups.
struct UnitPropertiesConfig : Providers::Configs::BaseConfig {
  CurrencyType metaPropCurrency = CurrencyType::Soft;
  CurrencyType battlePropCurrency = CurrencyType::Battle;
  CurrencyType categoryCurrency = CurrencyType::Soft;
  std::vector<UnitPropertyView> properties;
  std::vector<UnitPropertyCategory> categories;  // as screens show them

  // None, and an error in the log, for a key that has none.
  const UnitPropertyView* GetProperty(const UnitPropertyKey& key) const;
  const UnitPropertyCategory* GetCategory(const UnitPropertyCategoryKey& key) const;
  // None without a word.
  const UnitPropertyView* FindProperty(const UnitPropertyKey& key) const;
  const UnitPropertyCategory* FindCategory(const UnitPropertyCategoryKey& key) const;
  const UnitPropertyGroup* GetPropertyGroup(std::string_view id) const;
  const UnitPropertyGroup* FindGroupWith(const UnitPropertyKey& key) const;

  static void Fields(auto& self, auto& field) {
    field("metaPropCurrency", self.metaPropCurrency);
    field("battlePropCurrency", self.battlePropCurrency);
    field("categoryCurrency", self.categoryCurrency);
    field("properties", self.properties);
    field("categories", self.categories);
  }
};

}  // namespace Tovaru::Game
