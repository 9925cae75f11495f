/*
 * Checks that the tuning files agree with each other and with the known texts, pictures and looks,
 * and returns the mismatches as sentences. FindMetaFaults makes one MetaCheck per call, whose Run
 * goes through properties, categories, skins, views, packs and pass looks, and then searches raw
 * JSON for names. The Expect methods add to one list of faults and do not stop, so a single run
 * gathers them from all checks. Hence a check has to guard by itself against what it has just
 * reported as missing.
 */
#include "game/meta/content_rules/meta_rules.h"

#include "game/core/configs/content_check.h"
#include "game/meta/skins/skin_actions.h"
#include "game/meta/skins/skin_conditions.h"
#include "game/meta/upgrades/upgrade_entity_data.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

namespace {

class MetaCheck : ContentCheck {
 public:
  explicit MetaCheck(const MetaContent& meta)
      : ContentCheck(meta), meta(meta), definitions(meta.definitions) {}

  std::vector<std::string> Run() {
    CheckProperties();
    CheckCategories();
    CheckSkins();
    CheckViews();
    CheckPacks();
    CheckPassLooks();
    // The offers are JSON already, while the typed records are written back to JSON, so that one
    // search serves both.
    CheckNames(meta.offers, "offers_defaults");
    for (std::string& fault : FindOfferFaults(meta)) faults.push_back(std::move(fault));
    AllConfigs::Files(
        meta, [&](const std::string& file, const auto& record) { CheckNames(engine::Write(record), file); });
    // Moves the list out, so one object is good for one run.
    return std::move(faults);
  }

 private:
  void CheckProperties() {
    ExpectUnique(definitions.properties, &UnitPropertyView::id, "unit_properties");
    for (const UnitPropertyView& property : definitions.properties) {
      const std::string where = "unit_properties: " + property.id.Text();
      const bool hasLevels = content.properties.GetProperty(property.id);
      // Both sides must agree: a property with levels that stands in no group or in two is
      // reported, and so is one that stands in one group without having levels.
      Expect(hasLevels == (CountGroupsWith(property.id) == 1),
             "{0}: it needs both levels and one group, or neither", where);
      ExpectPicture(property.icon, where);
      ExpectTexts({property.nameKey, property.descriptionKey}, where);
      if (!property.formatKey.IsEmpty()) ExpectTexts({property.formatKey}, where);
      for (const auto& entry : property.upgrades) CheckEntry(entry.get(), where);
      for (const auto& action : property.openActions.actions) CheckOpenAction(action.get(), property, where);
    }
    for (const CardData& card : content.cards.cards) ExpectTexts({card.cardName}, "cards_config: " + card.id);
  }

  // Goes through all categories, so that a property that stands in two of them is counted twice.
  int32_t CountGroupsWith(const UnitPropertyKey& key) const {
    int32_t count = 0;
    for (const UnitPropertyCategory& category : definitions.categories) {
      for (const UnitPropertyGroup& group : category.groups) count += group.Has(key);
    }
    return count;
  }

  void CheckEntry(const UpgradeEntityData* entry, const std::string& where) {
    // A missing entry is a fault too, so the next check has to ask for it again.
    Expect(entry && entry->blueprint && entry->ComponentData(),
           "{0}: an upgrade lacks its blueprint or component", where);
    if (entry && entry->skill)
      Expect(entry->Skill(), "{0}: {1} has no skill {2}", where, entry->UnitId(), entry->skill->id);
  }

  void CheckOpenAction(const OpenAction* action, const UnitPropertyView& property, const std::string& where) {
    if (!action) return;
    // The references are read from the object that the action makes, picked out by its class; for
    // a kind not named here no look is checked.
    const std::shared_ptr<IOpenAction> made = action->Make();
    if (const auto* look = dynamic_cast<const LookAction*>(made.get())) ExpectLook(look->RigId(), where);
    if (const auto* defenders = dynamic_cast<const Upgrade::SetPlayerCastleSlotAction*>(made.get()))
      ExpectLook(defenders->rigId, where);
    if (!action->isPackAction) return;
    Expect(dynamic_cast<const ICommand*>(made.get()),
           "{0}: an action of its pack is no command, and never runs", where);
    Expect(meta.skins.FindView(property.openActions.id), "{0}: its pack has no view among the skins", where);
  }

  void CheckCategories() {
    ExpectUnique(definitions.categories, &UnitPropertyCategory::id, "unit_properties");
    for (const UnitPropertyCategory& category : definitions.categories) {
      const std::string where = "unit_properties: category " + category.id.Text();
      const UpgradeCategoryData* data = content.categories.GetCategory(category.id);
      // The first group has no price: 3 groups need at least 2 prices. Adding 1 on the left,
      // instead of taking it from the unsigned size, also holds for a category without groups.
      Expect(data && data->prices.size() + 1 >= category.groups.size(),
             "{0}: prop_categories_config needs a price for each group but the first", where);
      Expect(FindBy(meta.ui.tabsConfig.tabs, &PropertyTabViewConfig::categoryKey, category.id),
             "{0}: it has no tab", where);
      for (const UnitPropertyGroup& group : category.groups)
        CheckGroup(group, "unit_properties: group " + group.id);
    }
    // The other direction: prices must not stand for a category that the definitions lack.
    for (const UpgradeCategoryData& data : content.categories.categories)
      ExpectCategory(data.key, "prop_categories_config");
  }

  void CheckGroup(const UnitPropertyGroup& group, const std::string& where) {
    // Compares addresses: two groups with the same id cannot both be the object that the lookup
    // returns. The loops must therefore hand on references, not copies.
    Expect(definitions.GetPropertyGroup(group.id) == &group, "{0} stands there twice", where);
    ExpectPicture(group.icon, where);
    ExpectTexts({group.nameKey, group.descriptionKey}, where);
    for (const UnitPropertyKey& key : group.properties) ExpectProperty(key, where);
    for (const std::string& id : group.groupsId) {
      auto sellsIt = [&](const UnitPropertyCategory& category) {
        const auto* needed = FindBy(category.groups, &UnitPropertyGroup::id, id);
        // The first group of a category has no price, so it cannot be what another group waits
        // for. A group found means that the list is not empty, so front is valid.
        return needed && needed != &category.groups.front();
      };
      Expect(std::any_of(definitions.categories.begin(), definitions.categories.end(), sellsIt),
             "{0}: it needs \"{1}\", which is no group that can be bought", where, id);
    }
  }

  void CheckSkins() {
    ExpectUnique(meta.skins.skins, &SkinItemCollection::id, "skins");
    ExpectUnique(meta.skins.viewItems, &SkinViewItem::idAction, "skins: views");
    for (const SkinItemCollection& skin : meta.skins.skins) {
      const std::string where = "skins: " + skin.id;
      // Skins and views are checked against each other in both directions; the second loop asks
      // for the skin of a view.
      Expect(meta.skins.FindView(skin.id), "{0}: it has no view", where);
      if (skin.actionPayment && skin.actionPayment->IsRealPrice())
        Expect(IsInStore(skin.id), "{0}: no item of the store sells it", where);
      for (const auto& condition : skin.openConditions) {
        // The made condition is a temporary that lives until this statement ends, so the callee
        // must not keep the reference.
        if (condition) CheckCondition(*condition->Make(), skin.id, where);
      }
      for (const auto& action : skin.executeActions) {
        // A missing action gives null, and the casts below turn null into null, so it is passed
        // over.
        const std::shared_ptr<ICommand> made = action ? action->Make() : nullptr;
        if (const auto* look = dynamic_cast<const LookAction*>(made.get())) ExpectLook(look->RigId(), where);
        if (const auto* bonus = dynamic_cast<const BonusSkinAction*>(made.get()))
          ExpectProperty(bonus->GetPropertyKey(), where);
      }
    }
    for (const SkinViewItem& view : meta.skins.viewItems) {
      const std::string where = "skins: view " + view.idAction;
      // A view can belong to the pack of a property instead of a skin; only then may its id be
      // missing among the skins.
      auto isItsPack = [&](const UnitPropertyView& property) {
        return property.openActions.id == view.idAction;
      };
      if (std::none_of(definitions.properties.begin(), definitions.properties.end(), isItsPack))
        ExpectSkin(view.idAction, where);
      ExpectLook(view.rigId, where);
      ExpectPicture(view.icon.Address(), where);
      ExpectTexts({view.titleKey, view.descriptionKey}, where);
    }
  }

  bool IsInStore(const std::string& skinId) const {
    for (const ShopItemData& item : content.shop.shopItems) {
      for (const RewardPtr& award : item.awards) {
        // The skin must be an award of an item of the castle skin kind that is on sale for real
        // money; the same skin in another kind of item does not count.
        const auto* skin = dynamic_cast<const CastleSkinReward*>(award.get());
        if (skin && skin->skinId == skinId && item.realPurchaseOn &&
            item.itemType == ShopItemType::SkinCastle)
          return true;
      }
    }
    return false;
  }

  // The questions are independent of each other, and a kind that none of them knows passes without
  // a fault.
  void CheckCondition(const ISkinCondition& condition, const std::string& skinId, const std::string& where) {
    if (const auto* progress = dynamic_cast<const ProgressSkinCondition*>(&condition))
      ExpectTexts({progress->titleKey, progress->descKey}, where);
    if (const auto* location = dynamic_cast<const OpenLocationSkinCondition*>(&condition))
      ExpectLocation(location->locationIndex, where);
    if (const auto* property = dynamic_cast<const UnitPropertySkinCondition*>(&condition))
      ExpectProperty(property->propertyKey, where);
    if (const auto* group = dynamic_cast<const UnitPropertyGroupSkinCondition*>(&condition))
      ExpectGroup(group->categoryKey, group->groupId, where);
    if (const auto* prize = dynamic_cast<const PrizeSkinCondition*>(&condition))
      Expect(prize->skinId == skinId, "{0}: a condition speaks of \"{1}\"", where, prize->skinId);
  }

  void CheckViews() {
    for (const PropertyTabViewConfig& tab : meta.ui.tabsConfig.tabs) {
      const std::string where = "ui: tab " + tab.name;
      // A tab may stand for no category; one that names a category must name a known one.
      if (!tab.categoryKey.IsEmpty()) ExpectCategory(tab.categoryKey, where);
      ExpectPicture(tab.icon.Address(), where);
      ExpectTexts({tab.nameKey, tab.descriptionKey}, where);
    }
    // Walks the enum itself, so a currency added there is reported until it has a view and an
    // icon.
    for (const auto& [name, currency] : EnumNames(CurrencyType())) {
      const CurrencyView* view = meta.ui.currenciesConfig.GetCurrencyView(currency);
      Expect(view, "ui: the currency {0} has no view", name);
      if (!view) continue;
      ExpectPicture(view->icon.Address(), "ui: currency");
      ExpectTexts({view->name}, "ui: currency");
      ExpectRewardIcon(RewardType::Currency, int32_t(currency));
    }
    // Tiers are counted from 1, so the value 0 is not asked for.
    for (int32_t tier = 1; tier <= int32_t(ChestTier::Tier6); ++tier)
      ExpectRewardIcon(RewardType::Chest, tier);
    for (RewardType type : {RewardType::SoftCurrency, RewardType::BattleSpeed,
                            RewardType::BattlePassExperience, RewardType::GoldBonus})
      ExpectRewardIcon(type, 0);
    for (const auto& items : meta.ui.shopConfig.items) {
      for (const auto& each : items.iconConfigs) {
        for (const Picture& icon : {each.icon, each.iconOne})
          ExpectPicture(icon.Address(), "ui: icons of rewards");
      }
    }
    for (const auto& [name, rarity] : EnumNames(Components::Rarity()))
      Expect(meta.ui.rarityViewConfig.GetRarityViewItem(rarity), "ui: the rarity {0} has no frame", name);
  }

  // Whoever lacks one of the currencies that prices are asked in is shown its packs.
  void CheckPacks() {
    const auto* views = meta.ui.shopConfig.GetInstance(Shop::UI::ItemType::Shop);
    // CheckViews runs earlier and has reported a shop without views through ExpectRewardIcon, so
    // nothing is added here.
    if (!views) return;
    for (const auto currency :
         {CurrencyType::Soft, CurrencyType::Hard, CurrencyType::Soft2, CurrencyType::Keys}) {
      const auto sellsIt = [&](const ShopItemData& item) {
        return CurrencyOf(item.FirstAward()) == currency;
      };
      Expect(std::ranges::any_of(content.shop.shopItems, sellsIt), "shop_config: no pack sells {0}",
             engine::NameOf(currency));
      const auto* pack =
          FindBy(views->currencyConfigs, &Shop::UI::ItemCurrencyConfig::currencyType, currency);
      Expect(pack && !pack->currencyItem.empty(), "ui: packs of {0} have no card", engine::NameOf(currency));
      if (pack) ExpectTexts({pack->titleKey, pack->descKey}, "ui: packs");
    }

    // Keys have no other use, and the shop's tab compares them with this price.
    const ShopItemData* cheapest = nullptr;
    for (const ShopItemData& item : content.shop.shopItems) {
      const bool isChest = item.FirstAward() && item.FirstAward()->Type() == RewardType::Chest;
      // Chests for real money are left out. Prices are compared as bare numbers whatever the
      // currency: a chest for 10 Keys beside one for 5 Hard makes the latter the cheapest, which
      // is a fault. Of equal prices the first in the list stays. Finding no such chest is a fault
      // as well.
      if (isChest && !item.realPurchaseOn && (!cheapest || item.price < cheapest->price)) cheapest = &item;
    }
    Expect(cheapest && cheapest->currencyType == CurrencyType::Keys,
           "shop_config: the cheapest chest must be sold for keys");
  }

  void CheckPassLooks() {
    for (TypeOfBattlePass type : {TypeOfBattlePass::Base, TypeOfBattlePass::GoldMadness}) {
      const BattlePassViewContainer* look = meta.passLooks.Find(type);
      Expect(look, "battle_passes: the kind {0} has no look", int32_t(type));
      if (!look) continue;
      for (const Picture& each : {look->pointsIcon, look->gameIcon, look->paidGameIcon, look->background})
        ExpectPicture(each.Address(), "battle_passes");
    }
  }

  // Rewards stand in most tuning files, at any depth.
  void CheckNames(const engine::Json& json, const std::string& file) {
    // Goes down through lists and objects, and ends at values that are neither. The names of the
    // members alone decide what is checked, so any record with a skin_id has its skin looked up.
    if (json.Has("skin_id")) ExpectSkin(json["skin_id"].Text(), file);
    if (json.Has("reward_type") && json.Has("category_id"))
      ExpectGroup(json["category_id"].Text(), json["group_id"].Text(), file);
    for (const engine::Json& item : json.AsList()) CheckNames(item, file);
    for (const auto& member : json.AsObject()) CheckNames(member.value, file);
  }

  void ExpectRewardIcon(RewardType type, int32_t subType) {
    const auto* items = meta.ui.shopConfig.GetInstance(Shop::UI::ItemType::Shop);
    // An icon equal to an empty Picture counts as missing, and so does a missing view of the shop.
    Expect(items && items->GetIcon(type, subType, 0) != Picture(),
           "ui: the reward {0} {1} has no icon of threshold 0", engine::NameOf(type), subType);
  }
  void ExpectCategory(const UnitPropertyCategoryKey& key, const std::string& where) {
    Expect(definitions.FindCategory(key), "{0}: there is no category \"{1}\"", where, key.Text());
  }
  void ExpectGroup(const UnitPropertyCategoryKey& key, const std::string& id, const std::string& where) {
    const UnitPropertyCategory* category = definitions.FindCategory(key);
    // The group is sought only within its category; the same group id in another one does not
    // help.
    Expect(category && FindBy(category->groups, &UnitPropertyGroup::id, id),
           "{0}: there is no group \"{1}\" in \"{2}\"", where, id, key.Text());
  }
  void ExpectSkin(const std::string& id, const std::string& where) {
    Expect(FindBy(meta.skins.skins, &SkinItemCollection::id, id), "{0}: there is no skin \"{1}\"", where, id);
  }
  void ExpectLook(const std::string& id, const std::string& where) {
    Expect(content.unitLooks.contains(id), "{0}: there is no look \"{1}\"", where, id);
  }
  void ExpectPicture(const std::string& address, const std::string& where) {
    Expect(meta.pictures.contains(address), "{0}: there is no picture \"{1}\"", where, address);
  }
  void ExpectTexts(std::initializer_list<LocalizeKey> keys, const std::string& where) {
    // An empty key is looked up like any other, so callers leave out optional ones themselves.
    for (const LocalizeKey& key : keys)
      Expect(content.texts.contains(key), "{0}: there is no text \"{1}\"", where, key.Text());
  }

  const MetaContent& meta;
  const UnitPropertiesConfig& definitions;
};

}  // namespace

std::vector<std::string> FindMetaFaults(const MetaContent& content) { return MetaCheck(content).Run(); }

}  // namespace Tovaru::Game
