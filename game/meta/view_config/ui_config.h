#pragma once
#include "foundation/base/configs_provider.h"
#include "game/battle/combat/units/identity.h"
#include "game/meta/view_config/shop_view_config.h"

// What many screens have in common: content/config/meta/ui.json.
namespace Tovaru::Game {

using Shop::UI::Picture;

struct PropertyTabViewConfig {
  std::string name;
  Picture icon;
  LocalizeKey nameKey, descriptionKey;
  UnitPropertyCategoryKey categoryKey;  // empty for the tab of the army's slots

  static void Fields(auto& self, auto& field) {
    field("name", self.name, {.required = true});
    field("icon", self.icon);
    field("nameKey", self.nameKey);
    field("descriptionKey", self.descriptionKey);
    field("categoryKey", self.categoryKey);
  }
};

// Of the castle's page and of the battle.
struct PropertyTabsConfig {
  int32_t firstActiveTab = 0;
  std::vector<PropertyTabViewConfig> tabs;

  static void Fields(auto& self, auto& field) {
    field("firstActiveTab", self.firstActiveTab, {.min = 0});
    field("tabs", self.tabs);
  }
};

struct CurrencyView {
  CurrencyType type = CurrencyType::Soft;
  std::string title;
  Picture icon;
  LocalizeKey name;

  const std::string& Name() const { return name.IsEmpty() ? title : name.Text(); }  // a text key

  static void Fields(auto& self, auto& field) {
    field("currency", self.type, {.required = true});
    field("title", self.title);
    field("icon", self.icon);
    field("name", self.name);
  }
};

struct CurrenciesViewConfig {
  std::vector<CurrencyView> currencies;

  const CurrencyView* GetCurrencyView(CurrencyType type) const {
    return FindBy(currencies, &CurrencyView::type, type);
  }

  static void Fields(auto& self, auto& field) { field("currencies", self.currencies); }
};

struct RarityViewItem {
  Components::Rarity rarity = Components::Rarity::None;
  engine::Color borderColor, backgroundColor;

  static void Fields(auto& self, auto& field) {
    field("rarity", self.rarity, {.required = true});
    field("borderColor", self.borderColor);
    field("backgroundColor", self.backgroundColor);
  }
};

// The frames of heroes: two pictures, tinted by rarity.
struct RarityViewConfig {
  std::vector<RarityViewItem> rarityViewItems;
  Picture border, background;

  const RarityViewItem* GetRarityViewItem(Components::Rarity rarity) const {
    return FindBy(rarityViewItems, &RarityViewItem::rarity, rarity);
  }
  // For heroes whom the player does not have.
  const RarityViewItem* GetCloseRarityViewItem() const { return GetRarityViewItem(Components::Rarity::None); }

  static void Fields(auto& self, auto& field) {
    field("rarityViewItems", self.rarityViewItems);
    field("border", self.border);
    field("background", self.background);
  }
};

// What screens share: currencies, tabs, rarities, and the styles of the shop and its offers.
struct UiConfig : Providers::Configs::BaseConfig {
  PropertyTabsConfig tabsConfig;
  CurrenciesViewConfig currenciesConfig;
  Shop::UI::ShopConfig shopConfig;
  RarityViewConfig rarityViewConfig;

  static void Fields(auto& self, auto& field) {
    field("tabsConfig", self.tabsConfig);
    field("currenciesConfig", self.currenciesConfig);
    field("shopConfig", self.shopConfig);
    field("rarityViewConfig", self.rarityViewConfig);
  }
};

}  // namespace Tovaru::Game
