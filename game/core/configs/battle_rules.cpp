/*
 * Looks through loaded content for mistakes in battles and the settings around them, and returns
 * one sentence for each. FindBattleFaults makes a BattleRules for a single pass, whose Check runs
 * the parts in turn; they add to the list in ContentCheck and go on, so one run can report many
 * mistakes. Main locations, hard mode and clan points share CheckLocation, while hell mode has its
 * own path but the same checks for rewards, enemies and looks. The content is held by reference
 * and has to outlive the check.
 */
#include "game/api/keys.h"
#include "game/core/configs/content_check.h"

namespace Tovaru::Game {

namespace {

class BattleRules : ContentCheck {
 public:
  explicit BattleRules(const GameContent& content) : ContentCheck(content) {}

  std::vector<std::string> Check() {
    CheckLocations(content.maps.locations, "wave_config");
    CheckHardMode();
    CheckHellMode();
    CheckBattleRewards();
    CheckCamera();
    CheckHub();
    CheckMain();
    CheckClans();
    // Moves the sentences out of the object, so Check is meant to be called once on each.
    return std::move(faults);
  }

 private:
  // A location with the id "7" needs the text "LOCATION_7". Clan points go straight to
  // CheckLocation and so need no such name.
  void CheckLocations(const std::vector<LocationData>& locations, const std::string& file) {
    for (const LocationData& location : locations) {
      Expect(content.texts.contains("LOCATION_" + location.id), "{0}: the location \"{1}\" has no name", file,
             location.id);
      CheckLocation(location, file + ": " + location.id);
    }
  }

  void CheckLocation(const LocationData& location, const std::string& where) {
    ExpectLocationLook(location.viewId, where);
    if (location.chestReward) CheckChest(location.chestReward->chestTier, where);

    // A set, so that a class is checked once for the whole location, however many steps bring it.
    std::set<ClassType> classes;
    for (const WaveData& wave : location.waves) {
      for (const WaveProperty& each : wave.properties) ExpectProperty(each.key, where);
      CheckWaveRewards(wave.rewards, where);
      CheckWaveRewards(wave.saveRewards, where);
      for (const StepData& step : wave.steps) {
        Expect(step.duration > 0, "{0}: a step has no \"time\"", where);
        Expect(step.units.size() <= StepData::kSlots, "{0}: of a step's \"units\" only the first {1} come",
               where, StepData::kSlots);
        // Units beyond the slots are counted too, so their classes also need an enemy and a look.
        for (const UnitsCount& each : step.units) classes.insert(each.type);
      }
    }
    CheckEnemies(classes, where);
    CheckLooks(location.skins, classes, where);
    CheckRandomLooks(location.randomSkins, classes, where);
  }

  // Kinds outside these four are a fault here, even if what they speak of exists.
  void CheckWaveRewards(std::span<const RewardPtr> rewards, std::string_view where) {
    ExpectKinds(
        rewards,
        {RewardType::Currency, RewardType::SoftCurrency, RewardType::Chest, RewardType::BattlePassExperience},
        where);
    CheckRewards(rewards, where);
  }

  void ExpectLocationLook(const std::string& viewId, std::string_view where) {
    Expect(content.locationLooks.contains(viewId), "{0}: no location looks like \"{1}\"", where, viewId);
  }

  void CheckEnemies(const std::set<ClassType>& classes, std::string_view where) {
    for (ClassType type : classes) {
      const auto enemy = content.enemies.find(type);
      Expect(enemy != content.enemies.end(), "{0}: there is no unit of class {1}", where, type);
      // Passes when there is no unit at all: that has just been reported, and the end of the map
      // must not be read.
      Expect(enemy == content.enemies.end() || !content.heroes.GetHero(enemy->second),
             "{0}: the first unit of class {1} is a hero, and would fight for the enemy", where, type);
    }
  }

  // Goes both ways, but not alike: every class that comes needs a skin, while a skin for a class
  // that doesn't come is fine as long as its look exists.
  void CheckLooks(const std::vector<UnitSkin>& skins, const std::set<ClassType>& classes,
                  std::string_view where) {
    for (ClassType type : classes) {
      Expect(FindBy(skins, &UnitSkin::type, type), "{0}: units of class {1} have no look", where, type);
    }
    for (const UnitSkin& skin : skins) {
      Expect(content.unitLooks.contains(skin.viewId), "{0}: no unit looks like \"{1}\"", where, skin.viewId);
    }
  }

  // Each set has to cover all classes alone. If the second of two sets lacks the boss, that is a
  // fault even though the first has it.
  void CheckRandomLooks(const std::vector<RandomUnitSkins>& sets, const std::set<ClassType>& classes,
                        std::string_view where) {
    for (const RandomUnitSkins& set : sets) CheckLooks(set.skins, classes, where);
  }

  void CheckHardMode() {
    ExpectLocation(content.hardMode.openLocation, "hard_mode_config: open_location");
    CheckLocations(content.hardMode.locations, "hard_mode_config");
  }

  void CheckHellMode() {
    const HellModeConfig& hell = content.hellMode;
    const std::string where = "hell_mode_config";
    ExpectLocation(hell.openLocation, where + ": hellmode_open_location");
    ExpectLocationLook(hell.locationViewId, where);
    // FindBy gives null for an unknown id, so the pointer is tested before its purchase flag is
    // read.
    const ShopItemData* refill = FindBy(content.shop.shopItems, &ShopItemData::id, hell.energyRealShopId);
    Expect(refill && refill->realPurchaseOn, "{0}: the shop sells no item {1} for money", where,
           hell.energyRealShopId);

    CheckWaveRewards(hell.rewards, where);
    CheckWaveRewards(hell.saveRewards, where);
    // The list may be empty only with a threshold of 0; a threshold of 5 without rewards is a
    // fault.
    Expect(hell.saveRewardsThreshold == 0 || !hell.saveRewards.empty(), "{0}: there are no \"save_rewards\"",
           where);

    for (const WaveProperty& each : hell.baseStats) ExpectProperty(each.key, where);
    for (const WavePropertyFactors& each : hell.statsFactors)
      Expect(each.valueFactor != 0, "{0}: the factor of \"{1}\" is 0", where, each.key.Text());
    CheckHellUnits(where);
  }

  // Bosses and plain fighters come without a factor of their own.
  void CheckHellUnits(const std::string& where) {
    const HellModeConfig& hell = content.hellMode;
    std::set<ClassType> classes{ClassType::Boss};
    for (const UnitCountFactor& each : hell.unitsCountFactors) classes.insert(each.type);
    ExpectUnique(hell.unitsAppearWaves, &UnitsAppearWave::type, where);
    Expect(hell.unitsToBossCounter > 0, "{0}: without \"units_to_boss_counter\" no boss comes", where);
    // The set swallows repeats, so either class may also have a factor without being reported
    // twice.
    classes.insert(ClassType::Meele);
    CheckEnemies(classes, where);
    CheckRandomLooks(hell.randomUnitSkins, classes, where);
  }

  void CheckBattleRewards() {
    const BattleRewardConfig& rewards = content.battleRewards;
    const std::string where = "battle_reward_config";
    // The two lists belong together by position: three costs need three times, and no packages at
    // all is a fault too.
    Expect(!rewards.speedX2Cost.empty() && rewards.speedX2Cost.size() == rewards.speedX2Time.size(),
           "{0}: every package of double speed needs a cost and a time", where);
    // The dog is optional. Checks that don't concern it have to stand above this return, or they
    // would be skipped without it.
    if (!rewards.dogMops) return;
    const DogMopsData& dog = *rewards.dogMops;
    Expect(content.units.contains(dog.unitId), "{0}: there is no unit \"{1}\"", where, dog.unitId);
    Expect(dog.chance >= 0 && dog.chance <= 100, "{0}: the dog's chance is no per cent", where);
    if (dog.locations) {
      for (int32_t location : *dog.locations) ExpectLocation(location, where + ": dog_mops");
    }
    // Pointers spare a copy of the lists. One star gives the optional, two give its entries; a
    // missing list is no fault.
    for (const auto* upgrades : {&dog.upgradesFree, &dog.upgradesAds}) {
      if (!*upgrades) continue;
      for (const IntervalPropertyData& each : **upgrades) {
        ExpectUpgrade(each.propertyKey, where);
        // Equal ends are allowed: 2 to 2 passes, 3 to 2 doesn't.
        Expect(each.startValue <= each.endValue,
               "{0}: the dog gives fewer levels of \"{1}\" at most than at least", where,
               each.propertyKey.Text());
      }
    }
  }

  // Used for the dog's gifts and the camera, which both count in levels of a property.
  void ExpectUpgrade(const UnitPropertyKey& key, std::string_view where) {
    Expect(content.properties.GetProperty(key), "{0}: \"{1}\" stands not in upgrade_properties_config", where,
           key.Text());
  }

  void CheckCamera() {
    for (const CameraScaleData& each : content.camera.cameraScales) ExpectUpgrade(each.key, "camera_config");
  }

  void CheckHub() {
    const HubConfig& hub = content.hub;
    ExpectLocation(hub.conditions.battleSpeedLocationIndex, "hub_config: conditions");
    ExpectLocation(hub.daily.openLocation, "hub_config: daily_rewards");
    Expect(hub.mining.levelData.softTickSizeTime > 0, "hub_config: the mine has no \"softTickSizeTime\"");
    Expect(hub.currencies.GetStartBattleCurrency(CurrencyType::Battle) > 0,
           "hub_config: battles start without any currency");
    for (const auto* list : {&hub.currencies.startCurrencies, &hub.currencies.startBattleCurrencies}) {
      for (const RewardPtr& each : *list) ExpectCurrency(each, "hub_config: currencies");
    }
  }

  // A null pointer fails the cast as well, so an empty entry is reported like a reward of another
  // kind.
  void ExpectCurrency(const RewardPtr& reward, std::string_view where) {
    Expect(dynamic_cast<const CurrencyReward*>(reward.get()), "{0}: only currencies can stand there", where);
  }

  void CheckMain() {
    const MainConfig& main = content.main;
    // Without one, gold would be sold there as at the first location.
    for (int32_t location = 0; location < int32_t(content.maps.locations.size()); ++location) {
      Expect(FindBy(main.currencyRates, &CurrencyRate::locationIndex, location),
             "main_config: \"currency_rate\" needs an entry with \"location_index\": {0}", location);
    }
    // The other direction: above, each location looked for its rate; here each rate's location is
    // checked.
    for (const CurrencyRate& rate : main.currencyRates) {
      ExpectLocation(rate.locationIndex, "main_config: currency_rate");
    }
    // Walks the numbers 0 to 11, which works because the kinds have no gaps and HeroOverCards is
    // the last. A kind added after it would be left out unless this bound moves along.
    for (int32_t i = 0; i <= int32_t(TypeOfCrystalsCoefficient::HeroOverCards); ++i) {
      ExpectRate(TypeOfCrystalsCoefficient(i), "main_config");
    }
    for (const HeroOverCardsCoeff& each : main.heroOverCardsCoeffs) {
      ExpectRate(each.coefficient, "main_config: hero_over_cards_coeffs");
    }
    const CrystalsPaidPropertyUpgrade& offer = main.crystalsPaidPropertyUpgrade;
    // The lower level has to be at least 1 and truly below the upper: 1 and 2 pass, 3 and 3 don't.
    Expect(offer.upgradeLevelMin > 0 && offer.upgradeLevelMin < offer.upgradeLevelMax,
           "main_config: \"crystals_paid_property_upgrade\" offers no levels");
    for (const HeroData& hero : content.heroes.heroes) {
      Expect(FindBy(main.heroOverCardsCoeffs, &HeroOverCardsCoeff::rarity, hero.rarity),
             "main_config: \"hero_over_cards_coeffs\" lacks the rarity of {0}", hero.key);
    }
    // The pointer is tested first, so an empty trigger becomes a sentence and not a crash.
    for (const BPTriggerPtr& trigger : main.battlePassTriggers) {
      Expect(trigger && FindBy(main.battlePassTypes, &BattlePassTypes::battlePassId, trigger->battlePassId),
             "main_config: a battle pass that is started has no entry in \"battle_pass_types\"");
    }
  }

  void CheckClans() {
    const ClansVersusConfig& versus = content.clansVersus;
    const std::string where = "clans_versus_config";
    ExpectLocation(versus.openClansId, where + ": open_clans_location_index");
    for (size_t i = 0; i < versus.points.size(); ++i) {
      // Points are named from 1, like their ids, so the first entry of the list is "point 1".
      const std::string point = engine::Format("{0}: point {1}", where, i + 1);
      CheckLocation(versus.points[i].location, point);
    }
    ExpectUnique(versus.chests, &VersusEventChest::clanPlace, where);
    // Clan chests may hold any kind of reward, so there is no ExpectKinds here.
    for (const VersusEventChest& chest : versus.chests) CheckRewards(chest.rewards, where);

    // FindCurrency takes the first pack with an id, so a second one with the same id would never
    // be found.
    ExpectUnique(content.clansWarehouse.resourcePacks, &ResourcePack::id, "clans_warehouse_config");
    for (const ResourcePack& pack : content.clansWarehouse.resourcePacks) {
      ExpectCurrency(pack.reward, "clans_warehouse_config");
    }
  }
};

}  // namespace

std::vector<std::string> FindBattleFaults(const GameContent& content) { return BattleRules(content).Check(); }

}  // namespace Tovaru::Game
