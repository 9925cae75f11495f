#pragma once
#include "engine/core/task.h"
#include "engine/scene/object.h"
#include "foundation/assets/addressable_sprite.h"
#include "game/api/keys.h"
#include "game/core/configs/rewards.h"
#include "game/meta/free_rewards/free_reward.h"

// How the shop, offers and the roulette look, and the icons of all rewards. Templates stand by their address.
namespace Tovaru::Game::Shop::UI {

using Picture = AddressableSprites::AddressableSprite;

struct ItemCurrencyConfig {
  CurrencyType currencyType = CurrencyType::Soft;
  std::string currencyItem;  // the template of a pack's card
  LocalizeKey titleKey, descKey;

  static void Fields(auto& self, auto& field) {
    field("currencyType", self.currencyType, {.required = true});
    field("currencyItem", self.currencyItem);
    field("titleKey", self.titleKey);
    field("descKey", self.descKey);
  }
};

template <class Kind>
struct ItemTemplateConfig {
  Kind rewardType{};
  std::string go;

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType, {.required = true});
    field("go", self.go);
  }
};
using FreeItemConfig = ItemTemplateConfig<FreeRewardType>;
using RouletteItemConfig = ItemTemplateConfig<RewardType>;

struct IconConfig {
  RewardType rewardType = RewardType::Currency;
  int32_t subType = 0;        // the currency, or the chest's tier
  Picture icon, iconOne;      // for the amount, and for a single piece
  float preferableValue = 0;  // the least amount that it is meant for

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType, {.required = true});
    field("subType", self.subType);
    field("icon", self.icon);
    field("iconOne", self.iconOne);
    field("preferableValue", self.preferableValue);
  }
};

struct OfferStyleConfig {
  std::string id;
  Picture backgroundImage;
  engine::Color offerNameTextColor, offerDescTextColor;
  std::string alertBackgroundContainer;  // a template
  engine::Color alertBackgroundColor;
  LocalizeKey descriptionKey;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("backgroundImage", self.backgroundImage);
    field("offerNameTextColor", self.offerNameTextColor);
    field("offerDescTextColor", self.offerDescTextColor);
    field("alertBackgroundContainer", self.alertBackgroundContainer);
    field("alertBackgroundColor", self.alertBackgroundColor);
    field("descriptionKey", self.descriptionKey);
  }
};

struct MiniOfferStyleConfig {
  std::string id;
  std::string offerStyleTemplate;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("offerStyleTemplate", self.offerStyleTemplate);
  }
};

enum class ItemType : int32_t { Shop = 0 };

struct ItemsConfig {
  ItemType itemType = ItemType::Shop;
  std::vector<ItemCurrencyConfig> currencyConfigs;
  std::vector<OfferStyleConfig> offerStyleConfigs;
  std::vector<MiniOfferStyleConfig> miniOfferStyleConfigs;
  std::vector<FreeItemConfig> freeItemShopConfigs;
  std::vector<IconConfig> iconConfigs;
  std::vector<RouletteItemConfig> rouletteItemConfigs;

  // Of the highest threshold that the amount reaches; an empty picture when there is none.
  Picture GetIcon(RewardType type, int32_t subType, double amount) const;
  Picture GetOneIcon(RewardType type, int32_t subType, double amount) const;

  // Each makes a new view, which is the caller's; or none. Screens take their component from it.
  using Made = engine::Task<engine::Ref<engine::Object>>;
  Made GetInstance(CurrencyType currency) const { return GetInstance(currency, currencyConfigs); }
  static Made GetInstance(CurrencyType currency, const std::vector<ItemCurrencyConfig>& packs);
  Made GetFreeInstanceAsync(FreeRewardType type) const;
  static Made GetItem(std::string address);

  // A pack's title and description.
  std::pair<LocalizeKey, LocalizeKey> GetLocalize(CurrencyType currency) const;
  const OfferStyleConfig* GetOfferStyleConfig(std::string_view id) const {
    return FindBy(offerStyleConfigs, &OfferStyleConfig::id, id);
  }
  const MiniOfferStyleConfig* GetMiniOfferStyleConfig(std::string_view id) const {
    return FindBy(miniOfferStyleConfigs, &MiniOfferStyleConfig::id, id);
  }

  static void Fields(auto& self, auto& field) {
    field("itemType", self.itemType);
    field("currencyConfigs", self.currencyConfigs);
    field("offerStyleConfigs", self.offerStyleConfigs);
    field("miniOfferStyleConfigs", self.miniOfferStyleConfigs);
    field("freeItemShopConfigs", self.freeItemShopConfigs);
    field("iconConfigs", self.iconConfigs);
    field("rouletteItemConfigs", self.rouletteItemConfigs);
  }

 private:
  const IconConfig* FindIcon(RewardType type, int32_t subType, double amount) const;
};

struct ShopConfig {
  std::vector<ItemsConfig> items;

  const ItemsConfig* GetInstance(ItemType type) const { return FindBy(items, &ItemsConfig::itemType, type); }
  // Makes one hidden card of each pack, so that later ones come at once. All who ask share one load; after a
  // failure the next one tries again.
  engine::Task<> Preload() const;

  static void Fields(auto& self, auto& field) { field("items", self.items); }

 private:
  mutable std::optional<engine::Task<>> preload;
};

}  // namespace Tovaru::Game::Shop::UI
