/*
 * Checks that what the player owns, buys and wins fits together across the configs: names lead to
 * something, levels are in order, prices are there and rewards give something. FindEconomyFaults
 * makes one EconomyRules, and its Check runs the groups of rules over the same unchanging content.
 * Each expectation that fails adds a sentence to the shared list of faults and the run goes on, so
 * a rule that needs a thing told as missing skips it or tests for null. Lookups and reward checks
 * that are not special to the economy come from ContentCheck.
 */
#include "game/api/battle_kinds.h"
#include "game/api/keys.h"
#include "game/core/configs/content_check.h"

namespace Tovaru::Game {

namespace {

// The base is inherited privately, so callers outside see only Check, and neither the expectations
// nor the list.
class EconomyRules : ContentCheck {
 public:
  explicit EconomyRules(const GameContent& content) : ContentCheck(content) {}

  // No group uses what another has found, so their order decides only the order of the sentences.
  std::vector<std::string> Check() {
    CheckHeroes();
    CheckSlots();
    CheckPrices();
    CheckChests();
    CheckCards();
    CheckProperties();
    CheckQuests();
    CheckCastleTabs();
    CheckShop();
    // The list is a member, so without std::move it would be copied. It is given away here, so an
    // object is good for one call of Check.
    return std::move(faults);
  }

 private:
  // Levels are found by their number, and the last one is known by how many there are.
  template <class Levels, class Member>
  void ExpectLevels(const Levels& levels, Member member, std::string_view where) {
    // Numbers start at 1 while positions start at 0. For levels numbered 1, 2, 4, the third is
    // told as level 4 in the place of level 3. An empty list passes.
    for (size_t i = 0; i < levels.size(); ++i) {
      Expect(levels[i].*member == int32_t(i) + 1, "{0}: level {1} stands in the place of level {2}", where,
             levels[i].*member, i + 1);
    }
  }

  void CheckHeroes() {
    ExpectUnique(content.heroes.heroes, &HeroData::id, "heroes_config");
    ExpectUnique(content.heroes.heroes, &HeroData::key, "heroes_config");
    // In this config idHero holds the hero's key, the same text that names his unit, and not
    // HeroData::id.
    ExpectUnique(content.heroLevels.heroes, &UpgradeHeroData::idHero, "upgrade_heroes_config");
    for (const HeroData& hero : content.heroes.heroes) {
      Expect(content.units.contains(hero.key), "heroes_config: there is no unit \"{0}\"", hero.key);
      // The check goes both ways: here each hero needs levels, and in the next loop each set of
      // levels needs a hero.
      Expect(content.heroLevels.GetHero(hero.key), "upgrade_heroes_config: the hero \"{0}\" has no levels",
             hero.key);
      Expect(FindBy(content.main.heroOverCardsCoeffs, &HeroOverCardsCoeff::rarity, hero.rarity),
             "main_config: spare cards of \"{0}\" are worth nothing", hero.key);
    }
    for (const UpgradeHeroData& hero : content.heroLevels.heroes) {
      ExpectHero(hero.idHero, "upgrade_heroes_config");
      ExpectLevels(hero.levels, &LevelUpgradeData::level, "upgrade_heroes_config: " + hero.idHero);
      // A new hero starts below his top level, and at level 1.
      Expect(hero.levels.size() >= 2, "upgrade_heroes_config: \"{0}\" needs two levels at least",
             hero.idHero);
      const auto unit = content.units.find(hero.idHero);
      // Without the unit there are no skills to compare with. Going on would tell each of his
      // skills as missing, on top of the missing unit or hero.
      if (unit == content.units.end()) continue;
      for (const LevelUpgradeData& level : hero.levels) {
        for (const SkillDataUpgrade& skill : level.skills) {
          Expect(unit->second.contains(skill.idSkill),
                 "upgrade_heroes_config: the unit \"{0}\" has no skill \"{1}\"", hero.idHero, skill.idSkill);
        }
      }
    }
  }

  void CheckSlots() {
    ExpectLevels(content.slots.levels, &SlotData::level, "slots_config");
    // More prices than slots are fine; only too few are told.
    Expect(int32_t(content.slots.slotPrices.size()) >= content.slots.countSlots,
           "slots_config: there are {0} slots, but only {1} prices", content.slots.countSlots,
           content.slots.slotPrices.size());
  }

  // Whatever lacks its price is free.
  void CheckPrices() {
    // The prices are held as double so that fields of different number types fit in one table. A
    // new single price needs only a line here.
    const std::pair<const char*, double> prices[]{
        {"hub_config: price_skip", content.hub.labs.priceSkip},
        {"hub_config: reset_price", content.hub.keysStorage.resetPrice},
        {"hub_config: keys_box", content.hub.keysBox.price},
        {"hell_mode_config: energy_hard_price", content.hellMode.energyHardPrice},
        {"cards_config: new_card_price", content.cards.newCardPrice},
        {"cards_config: level_up_card_price", content.cards.levelUpCardPrice},
        {"cards_config: equipped_card_slot_price", content.cards.equippedCardSlotPrice}};
    for (const auto& [name, price] : prices) Expect(price > 0, "{0}: it costs nothing", name);
    for (const UpgradeCategoryData& category : content.categories.categories) {
      Expect(std::ranges::all_of(category.prices, [](int32_t price) { return price > 0; }),
             "prop_categories_config: {0}: a group costs nothing", category.key.Text());
    }
    // Starts at 1 because the first slot may be free. Position 1 is the second slot, hence "slot +
    // 1" in the sentence.
    for (size_t slot = 1; slot < content.slots.slotPrices.size(); ++slot) {
      Expect(content.slots.slotPrices[slot] > 0, "slots_config: slot {0} costs nothing", slot + 1);
    }
    for (const SlotData& slot : content.slots.levels) {
      // Level 1 may cost no gold, but metal is needed at each level, the first included.
      Expect((slot.priceGold > 0 || slot.level == 1) && slot.priceMetal > 0,
             "slots_config: level {0} costs nothing", slot.level);
    }
    for (const UpgradeHeroData& hero : content.heroLevels.heroes) {
      for (const LevelUpgradeData& level : hero.levels) {
        // A hero starts at level 1, so that level needs no price.
        Expect(level.price > 0 || level.level == 1, "upgrade_heroes_config: {0}: level {1} costs nothing",
               hero.idHero, level.level);
      }
    }
  }

  void CheckChests() {
    ExpectUnique(content.chests.chests, &ChestData::id, "chests_config");
    for (const ChestData& chest : content.chests.chests) CheckChestData(chest);
    // CheckChest passes over a location without an entry and relies on this loop to tell of it.
    for (int32_t location = 0; location < int32_t(content.maps.locations.size()); ++location) {
      Expect(FindBy(content.chests.locationChests, &LocationChests::idLocation, location),
             "chests_config: \"location_chests\" needs an entry with \"id_location\": {0}", location);
    }
    for (const LocationChests& location : content.chests.locationChests) {
      for (const ChestLocationData& each : location.chests) {
        const ChestData* chest = content.chests.GetChest(each.idChest);
        // The tier is written twice, in the location's entry and in the chest itself, and the two
        // have to agree. The test for null comes first, since an unknown id gives no chest to
        // compare.
        Expect(chest && chest->tier == each.tier,
               "chests_config: location {0} has no chest \"{1}\" of tier {2}", location.idLocation,
               each.idChest, each.tier);
      }
    }
    for (const HeroAvailableLocation& hero : content.chests.heroAvailableLocations) {
      Expect(content.heroes.GetHero(hero.idHero), "chests_config: \"hero_available\" has no hero {0}",
             hero.idHero);
      ExpectLocation(hero.idLocation, "chests_config: hero_available");
    }
  }

  void CheckChestData(const ChestData& chest) {
    const std::string where = "chests_config: " + chest.id;
    const auto randomRewards = content.chests.GetRandomRewards(chest.tier);
    Expect(!randomRewards.empty(), "{0}: tier {1} has no \"chest_random_rewards\"", where, chest.tier);
    for (const RewardPtr& reward : randomRewards) {
      const auto* money = dynamic_cast<const CurrencyRandomReward*>(reward.get());
      // A null reward or one of another class leaves "money" null and is told too. The range must
      // not be empty or a single value: from 5 to 5 fails, from 5 to 6 passes.
      Expect(money && money->probability > 0 && money->min < money->max,
             "{0}: \"chest_random_rewards\" of tier {1} has one that cannot be drawn", where, chest.tier);
    }
    int64_t draws = 0;
    for (const RarityDescription& rule : chest.rarities) {
      // A negative maxCount stands for no limit and counts as INT32_MAX. The sum is 64 bits wide
      // because two such rules already make 4294967294, too much for int32_t.
      draws += rule.maxCount < 0 ? INT32_MAX : rule.maxCount;
      Expect(rule.minCards <= rule.maxCards, "{0}: rarity {1} has fewer cards at most than at least", where,
             rule.rarity);
    }
    // With rules that allow 2 and 3 draws, "draws" is 5, so a chest with six slots for any rarity
    // is told.
    Expect(std::count(chest.cardSlots.begin(), chest.cardSlots.end(), RaritySlot::AnyRarity) <= draws,
           "{0}: \"rare_description\" cannot fill all slots for any rarity", where);
    for (RaritySlot slot : chest.cardSlots) {
      // A slot for any rarity was counted against the sum above, and an artefact slot needs no
      // rule. The other slots name one rarity, which has to have its own rule.
      if (slot == RaritySlot::AnyRarity || slot == RaritySlot::Artefact) continue;
      Expect(FindBy(chest.rarities, &RarityDescription::rarity, slot),
             "{0}: rarity {1} has a slot, but no \"rare_description\"", where, slot);
    }
    for (const DefaultCard& card : chest.defaultCards) {
      const HeroData* hero = content.heroes.GetHero(card.id);
      Expect(hero && hero->isAvailable, "{0}: the hero {1} of \"cards_by_default\" is not available", where,
             card.id);
    }
    // Two different questions: whether chests pay out this kind at all, and then whether each
    // reward is right in itself.
    ExpectKinds(chest.rewards, {RewardType::Currency, RewardType::Chest, RewardType::PropertiesUpgrade},
                where);
    CheckRewards(chest.rewards, where);
  }

  void CheckCards() {
    const CardsConfig& cards = content.cards;
    ExpectUnique(cards.cards, &CardData::id, "cards_config");
    // One count of 0 or less is enough for the sentence, which does not say which level it is. An
    // empty list passes.
    Expect(std::ranges::all_of(cards.cardsCountForLevelUp, [](int32_t count) { return count > 0; }),
           "cards_config: a level takes no cards");
    for (const CardData& card : cards.cards) {
      const std::string where = "cards_config: " + card.id;
      ExpectProperty(card.property.key, where);
      // Each entry of cardsCountForLevelUp stands for a level and needs a value: 10 entries need
      // at least 10 values, and more are allowed.
      Expect(card.property.values.size() >= cards.cardsCountForLevelUp.size(),
             "{0}: it has {1} levels, but only {2} values", where, cards.cardsCountForLevelUp.size(),
             card.property.values.size());
    }
    Expect(cards.defaultActiveCardsCount <= cards.maxEquippedCardsCount,
           "cards_config: a new player has more slots than there can be");
  }

  void CheckProperties() {
    ExpectUnique(content.properties.properties, &UpgradePropertyData::key, "upgrade_properties_config");
    ExpectUnique(content.categories.categories, &UpgradeCategoryData::key, "prop_categories_config");
    for (const UpgradePropertyData& property : content.properties.properties) {
      ExpectProperty(property.key, "upgrade_properties_config");
      Expect(!property.levels.empty(), "upgrade_properties_config: \"{0}\" has no levels",
             property.key.Text());
    }
    // The loop above goes from the config to the unit properties. These two are also needed the
    // other way round, so leaving one out of the config is told.
    for (const UnitPropertyKey& key : {UnitPropertyKeys::health, UnitPropertyKeys::damage}) {
      Expect(content.properties.GetProperty(key), "upgrade_properties_config: battles ask for \"{0}\"",
             key.Text());
    }
  }

  void CheckQuests() {
    for (QuestPeriodType period : {QuestPeriodType::Daily, QuestPeriodType::Weekly, QuestPeriodType::Monthly,
                                   QuestPeriodType::OneTime}) {
      // Each period is looked at by itself, so two quests of different periods may have the same
      // id. In the same way, the ids of tasks need to differ only within their quest.
      const auto quests = content.quests.GetQuests(period);
      ExpectUnique(quests, &QuestData::id, "quests_config");
      for (const QuestData& quest : quests) {
        const std::string where = "quests_config: " + quest.id;
        for (const TriggerData& condition : quest.availableTriggers.triggers)
          CheckCondition(condition, where);
        ExpectUnique(quest.availableTriggers.tasks, &TriggerData::id, where);
        for (const TriggerData& task : quest.availableTriggers.tasks) CheckTask(task);
      }
    }
    ExpectLocation(content.quests.parameters.conditionOpenLocation, "quests_config: condition_open_location");
    CheckReward(content.quests.parameters.dailyAdditionalReward, "quests_config");
  }

  void CheckCondition(const TriggerData& condition, std::string_view where) {
    // Conditions of other types name no location, so there is nothing to look up.
    if (condition.mainTriggerType != MainAvailableTriggerType::CheckLocationDailyQuest) return;
    const bool hasLocation = condition.values && !condition.values->empty();
    // A condition without values becomes location -1, which ExpectLocation turns down. A missing
    // value is thus told like a wrong one.
    ExpectLocation(hasLocation ? condition.values->front().AsInt(-1) : -1, where);
  }

  // How many values stand for each level of such a task; 0 when there are no such tasks.
  static size_t CountValues(QuestTriggerType type) {
    switch (type) {
      case QuestTriggerType::None:
      case QuestTriggerType::BattleLimit:
      case QuestTriggerType::TimeLimit:
      case QuestTriggerType::OneTime:
        return 0;
      case QuestTriggerType::KillAnyEnemyBattleLimit:
      case QuestTriggerType::TakeSoftInBattleLimit:
      case QuestTriggerType::TakeMetalInBattleLimit:
      case QuestTriggerType::UpgradeMetaPropToLevel:
      case QuestTriggerType::KillBossEnemyBattleLimit:
      case QuestTriggerType::OpenMetaGroupProperty:
      case QuestTriggerType::UpgradeMetaPropInCategory:
      case QuestTriggerType::KillAnyEnemyBattleMode:
      case QuestTriggerType::CompleteWaveBattleMode:
      case QuestTriggerType::CompleteWavesBattleMode:
      case QuestTriggerType::KillBossEnemyBattleMode:
      case QuestTriggerType::HardModeCompleteLocation:
        return 2;
      case QuestTriggerType::CompleteWavesBattleLimitBattleMode:
      case QuestTriggerType::KillBossBattleLimitMode:
      case QuestTriggerType::KillAnyEnemyBattleLimitMode:
        return 3;
      default:
        return 1;
    }
  }

  void CheckTask(const TriggerData& task) {
    const std::string where = "quests_config: " + task.id;
    const size_t size = CountValues(task.triggerType);
    Expect(size > 0, "{0}: there are no tasks of \"quest_type\" {1}", where, task.triggerType);
    Expect(task.values && !task.values->empty(), "{0}: it has no \"count\"", where);
    // Without values this loops over an empty list, as their absence was told just above.
    for (const engine::Json& level : task.values.value_or(std::vector<engine::Json>())) {
      // A level is either a list or a bare value: [5, 3] counts as 2 and a plain 5 as 1.
      Expect((level.IsList() ? level.Size() : 1) == size, "{0}: each level of \"count\" needs {1} values",
             where, size);
      CheckTaskLevel(task.triggerType, level, where);
    }
    Expect(task.rewards && !task.rewards->empty(), "{0}: it has no \"rewards\"", where);
    if (!task.rewards) return;
    CheckRewards(*task.rewards, where);
    for (const RewardPtr& reward : *task.rewards) {
      // A null reward has no Type() to ask, so it passes as Currency, a kind that the row can
      // show.
      const RewardType kind = reward ? reward->Type() : RewardType::Currency;
      Expect(kind != RewardType::PropertiesUpgrade && kind != RewardType::CategoryUpgrade &&
                 kind != RewardType::BattlePassExperience,
             "{0}: a quest's row cannot show rewards of the kind {1}", where, engine::NameOf(kind));
    }
  }

  // What one level of a task names exists, and a task of a mode has the one that its text speaks of.
  void CheckTaskLevel(QuestTriggerType type, const engine::Json& level, std::string_view where) {
    // The mode is the last value of a level: position 1 for a type with two values, position 2 for
    // one with three. Use it only for types whose CountValues is above 0, because 0 - 1 would wrap
    // round to a huge position.
    auto expectMode = [&](BattleType mode) {
      Expect(BattleType(level[CountValues(type) - 1].AsInt()) == mode,
             "{0}: its text is for battles of type {1}", where, mode);
    };
    // Tells of an unknown category and returns null for it, so that a caller can leave out checks
    // that need the category.
    auto findCategory = [&](const std::string& key) {
      const auto* category = FindBy(content.propertyCategories, &GameContent::Category::key, key);
      Expect(category, "{0}: there is no category \"{1}\"", where, key);
      return category;
    };
    switch (type) {
      case QuestTriggerType::UpgradeMetaPropToLevel:
        return ExpectProperty(level[0].AsText(), where);
      case QuestTriggerType::UpgradeMetaPropInCategory:
        // The category stands second for this type, but first for OpenMetaGroupProperty, where the
        // group follows it.
        findCategory(level[1].AsText());
        return;
      case QuestTriggerType::OpenMetaGroupProperty:
        // The group is looked for only in a category that was found, so an unknown category gives
        // one sentence and not two.
        if (const auto* category = findCategory(level[0].AsText())) {
          Expect(category->groups.contains(level[1].AsText()), "{0}: its category has no group \"{1}\"",
                 where, level[1].AsText());
        }
        return;
      case QuestTriggerType::KillAnyEnemyBattleMode:
      case QuestTriggerType::KillBossEnemyBattleMode:
      case QuestTriggerType::KillBossBattleLimitMode:
      case QuestTriggerType::KillAnyEnemyBattleLimitMode:
      case QuestTriggerType::HardModeCompleteLocation:
        return expectMode(BattleType::HardMode);
      case QuestTriggerType::CompleteWaveBattleMode:
      case QuestTriggerType::CompleteWavesBattleLimitBattleMode:
      case QuestTriggerType::CompleteWavesBattleMode:
        return expectMode(BattleType::HellMode);
      default:
        return;
    }
  }

  // A quest's go button takes the place of a category as the number of its tab.
  void CheckCastleTabs() {
    // Counts only the categories that have prices. If the second of three has none, tab 0 has to
    // be the first and tab 1 the third. Tabs after the last such category may hold something else.
    size_t place = 0;
    for (const GameContent::Category& category : content.propertyCategories) {
      if (!content.categories.GetCategory(category.key)) continue;  // without prices the player has none
      Expect(place < content.castleTabs.size() && content.castleTabs[place] == category.key,
             "The castle's tab {0} has to be that of the category \"{1}\"", place, category.key);
      // Moves on after a mismatch too, so each category is compared with its own tab.
      ++place;
    }
  }

  void CheckShop() {
    const ShopConfig& shop = content.shop;
    ExpectLocation(shop.rouletteLocation, "shop_config: roulette_open_location");
    ExpectUnique(shop.shopItems, &ShopItemData::id, "shop_config");
    for (const ShopItemData& item : shop.shopItems) {
      const std::string where = "shop_config: " + item.name;
      // An item sold for real money needs its "iap"; the others need a price above 0. The field
      // that the item does not use is not looked at.
      Expect(item.realPurchaseOn ? !item.iap.empty() : item.price > 0, "{0}: it has no {1}", where,
             item.realPurchaseOn ? "\"iap\"" : "\"price\"");
      CheckRewards(item.awards, where);
    }
    // The loop goes over pointers to avoid copying the lists. Ids are compared within one list, so
    // the same id may stand in two of them.
    for (const auto* list :
         {&shop.freeShopItems.adsItems, &shop.freeShopItems.items, &shop.freeShopItems.subItems}) {
      ExpectUnique(*list, &FreeShopItemConfig::id, "shop_config: free_shop_items");
      for (const FreeShopItemConfig& item : *list) {
        Expect(item.award && item.weights > 0,
               "shop_config: the free \"{0}\" gives nothing, or is never drawn", item.id);
        CheckReward(item.award, "shop_config: " + item.id);
      }
    }
    CheckStatuses();
  }

  // Players climb from one to the next.
  void CheckStatuses() {
    using PlayerStatus::StatusType;
    // Walks the numbers of the enum, so the statuses have to follow one another without gaps, from
    // None, which needs an item too, to Diamond. A status added after Diamond is checked only if
    // the end of this loop moves with it.
    for (int32_t i = int32_t(StatusType::None); i <= int32_t(StatusType::Diamond); ++i) {
      const StatusItemData* item = content.shop.GetStatusItem(StatusType(i));
      Expect(item, "shop_config: there is no \"status_items\" of type {0}", i);
      if (!item) continue;
      const bool isReal = item->requirementsType == StatusRequirementsType::RealBuy;
      // A status that is bought asks for dollarSpend, the others for crystalsSpend. Only the
      // presence of the number counts, so 0 passes.
      Expect((isReal ? item->dollarSpend : item->crystalsSpend).has_value(),
             "shop_config: nothing says what status {0} takes", i);
      CheckReward(item->reward, "shop_config: status_items");
    }
  }
};

}  // namespace

std::vector<std::string> FindEconomyFaults(const GameContent& content) {
  // The rules live for this one call, which suits Check, as it gives its list away.
  return EconomyRules(content).Check();
}

}  // namespace Tovaru::Game
