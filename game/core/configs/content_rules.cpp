/*
 * Holds the checks that rule classes built on ContentCheck share, and FindFaults, which puts the
 * economy's faults before those of the battles. A check that fails adds a sentence and the run
 * goes on, so code after it still has to cope with the thing that is missing. The caller passes
 * "where", the start of the sentence, so that one check can speak for many configs. Rewards go
 * from CheckRewards to CheckReward, which sends the names inside them on to the other checks.
 */
#include "game/core/configs/content_rules.h"

#include "game/core/configs/content_check.h"

namespace Tovaru::Game {

void ContentCheck::ExpectHero(const std::string& key, std::string_view where) {
  Expect(content.heroes.GetHero(key), "{0}: there is no hero \"{1}\" in heroes_config", where, key);
}

void ContentCheck::ExpectProperty(const UnitPropertyKey& key, std::string_view where) {
  Expect(content.unitProperties.contains(key), "{0}: there is no unit property \"{1}\"", where, key.Text());
}

// Locations are counted from 0: with 3 of them, 0 to 2 pass and 3 fails. A caller that found no
// index passes -1, which fails as well.
void ContentCheck::ExpectLocation(int32_t index, std::string_view where) {
  Expect(index >= 0 && index < int32_t(content.maps.locations.size()),
         "{0}: there is no location {1} in wave_config", where, index);
}

void ContentCheck::ExpectRate(TypeOfCrystalsCoefficient kind, std::string_view where) {
  Expect(FindBy(content.main.crystalsToGoldCoefficients, &CrystalsToGoldCoefficient::type, kind),
         "{0}: \"crystals_to_gold_coeffs\" lacks kind {1}", where, kind);
}

void ContentCheck::CheckRewards(std::span<const RewardPtr> rewards, std::string_view where) {
  for (const RewardPtr& reward : rewards) CheckReward(reward, where);
}

// The casts are tried one by one without "else", so a reward whose class derives from another one
// checked here goes through both blocks. A null reward fails every cast, as dynamic_cast of null
// gives null.
void ContentCheck::CheckReward(const RewardPtr& reward, std::string_view where) {
  if (const auto* hero = dynamic_cast<const HeroReward*>(reward.get())) ExpectHero(hero->heroKey, where);
  if (const auto* hero = dynamic_cast<const TemporaryHeroReward*>(reward.get())) {
    ExpectHero(hero->heroKey, where);
    ExpectRate(hero->hardCoefficient, where);
    const HeroData* lent = content.heroes.GetHero(hero->heroKey);
    // A hero that does not exist was told by ExpectHero just above, so he passes here and is not
    // told twice.
    Expect(!lent || (lent->isTemporaryHero && hero->time > 0), "{0}: \"{1}\" cannot be lent so", where,
           hero->heroKey);
  }
  if (const auto* gold = dynamic_cast<const SoftCurrencyReward*>(reward.get())) {
    ExpectRate(gold->hardCoefficient, where);
  }
  if (const auto* levels = dynamic_cast<const PropertyUpgradeReward*>(reward.get())) {
    ExpectProperty(levels->propertyId, where);
  }
  if (const auto* chest = dynamic_cast<const ChestReward*>(reward.get())) CheckChest(chest->chestTier, where);
  // Written as JSON, rewards of different classes can be checked by field name in one loop. A
  // field that the kind does not have is absent and passes; one that is 0 or less is told.
  const engine::Json written = engine::Write(reward);
  for (const char* amount : {"amount", "cards_amount", "upgrade_count", "time"}) {
    Expect(written[amount].IsAbsent() || written[amount].AsDouble() > 0,
           "{0}: a reward without its \"{1}\" gives nothing", where, amount);
  }
  // The random rewards of chests do not come through here: CheckChestData looks at them itself.
  Expect(!dynamic_cast<const CurrencyRandomReward*>(reward.get()), "{0}: only chests give currency by chance",
         where);
}

void ContentCheck::ExpectKinds(std::span<const RewardPtr> rewards, std::initializer_list<RewardType> kinds,
                               std::string_view where) {
  for (const RewardPtr& reward : rewards) {
    // Type() cannot be called on a null reward.
    if (!reward) continue;
    Expect(std::find(kinds.begin(), kinds.end(), reward->Type()) != kinds.end(),
           "{0}: rewards of the kind {1} are never paid there", where, engine::NameOf(reward->Type()));
  }
}

// A chest reward names only a tier, so the tier has to exist in each location that has an entry in
// "location_chests".
void ContentCheck::CheckChest(ChestTier tier, std::string_view where) {
  for (int32_t location = 0; location < int32_t(content.maps.locations.size()); ++location) {
    // One that has no chests at all is told once, with the rules of the chests.
    if (!FindBy(content.chests.locationChests, &LocationChests::idLocation, location)) continue;
    Expect(!content.chests.GetLocationChest(location, tier).empty(),
           "{0}: \"location_chests\" of chests_config has no chest of tier {1} for location {2}", where, tier,
           location);
  }
}

std::vector<std::string> FindFaults(const GameContent& content) {
  std::vector<std::string> faults = FindEconomyFaults(content);
  // The loop keeps the returned list alive until it ends, so its strings can be moved out instead
  // of copied.
  for (std::string& fault : FindBattleFaults(content)) faults.push_back(std::move(fault));
  return faults;
}

}  // namespace Tovaru::Game
