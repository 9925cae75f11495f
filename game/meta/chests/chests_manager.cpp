/*
 * Turns a configured chest into a list of reward entries. GenerateRewardChest looks the chest up,
 * removes it from the state if asked, then adds fixed rewards, one random currency, drawn hero
 * cards and default cards, in that order. The entries are only returned; the player's currencies
 * and heroes are not changed here. Story progress decides which location's chest is meant and
 * which heroes are within reach.
 */
#include "game/meta/chests/chests_manager.h"

#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "game/meta/chests/rarity_draw.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

namespace {

// An end below min is raised to min, so the range is never reversed: 5 and 3 become 5 and 5.
int32_t DrawAmount(int32_t min, int32_t end) {
  return engine::The<engine::Random>().Range(min, std::max(min, end));
}

const char* RarityName(RaritySlot rarity) {
  return rarity == RaritySlot::Legendary ? "Legendary" : rarity == RaritySlot::Epic ? "Epic" : "Regular";
}

// No hero is drawn twice.
void AddDrawnCards(const ChestData& chest, std::vector<const HeroData*> candidates,
                   ChestsManager::Entries& entries) {
  RarityDraw draw(chest);
  for (RaritySlot slot : chest.cardSlots) {
    if (slot == RaritySlot::Artefact) continue;
    // A slot with a fixed rarity keeps it; only AnyRarity asks the draw, which is given the heroes
    // still left.
    const std::optional<RaritySlot> rarity =
        slot == RaritySlot::AnyRarity ? draw.Next(engine::The<engine::Random>().Value(), candidates) : slot;
    std::vector<const HeroData*> pool = candidates;
    // An empty rarity equals no hero's, so a draw without a result empties the pool and the slot
    // is passed over. That is why rarity can be dereferenced further down.
    std::erase_if(pool, [&](const HeroData* hero) { return hero->rarity != rarity; });
    if (pool.empty()) continue;
    const HeroData* hero = *Utils::RandomItem(pool);
    DebugUtils::Log("ChestsManager",
                    engine::Format("Chest Reward {0} raritySlot {1}", chest.id, RarityName(*rarity)));
    const auto* rule = FindBy(chest.rarities, &RarityDescription::rarity, *rarity);
    // Without a rule there is no amount to draw. The slot gives nothing, and the hero stays
    // available for later slots.
    if (!rule) continue;
    entries.emplace_back(RewardType::Hero, hero->key, DrawAmount(rule->minCards, rule->maxCards), *rarity);
    // Taken from candidates, because pool is a fresh copy for each slot.
    std::erase(candidates, hero);
  }
}

void AddDefaultCards(const ChestData& chest, const std::vector<const HeroData*>& eligible,
                     ChestsManager::Entries& entries) {
  for (const DefaultCard& card : chest.defaultCards) {
    // Matched by id, while the entry carries the hero's key. Drawn cards are not considered, so a
    // hero can appear in two entries; a card whose hero is not eligible is left out.
    const auto at =
        std::find_if(eligible.begin(), eligible.end(), [&](auto* hero) { return hero->id == card.id; });
    if (at != eligible.end()) entries.emplace_back(RewardType::Hero, (*at)->key, card.count, (*at)->rarity);
  }
}

}  // namespace

// With 12 as the last passed location and 10 as the next, the answer is 10; a negative result
// becomes 0.
int32_t ChestsManager::Location() const {
  // A save may have come further than today's locations go.
  return std::max(0, std::min(storyline.LastPassedLocation(), storyline.GetNextLocation()));
}

std::string ChestsManager::GetLocationChestId(ChestTier tier) const {
  return config.GetLocationChest(Location(), tier);
}

ChestTier ChestsManager::GetLocationChestTier(const std::string& id) const {
  const ChestData* chest = config.GetChest(id);  // not by the location: it may have been passed since
  return chest ? chest->tier : ChestTier::Tier1;
}

std::vector<ChestInfo> ChestsManager::GetReadyChests() const {
  std::vector<ChestInfo> ready = state.ChestsInfos();
  // The filter works on a copy, so the state keeps the chests that are not ready.
  std::erase_if(ready, [](const ChestInfo& chest) { return !chest.IsReady(); });
  return ready;
}

std::optional<ChestsManager::Entries> ChestsManager::GenerateRewardChest(const std::string& id,
                                                                         bool isShopChest,
                                                                         bool isRemoveChest) {
  const ChestData* chest = config.GetChest(id);
  // An unknown id returns before RemoveChest, so the state stays as it was.
  if (!chest) return std::nullopt;
  if (isRemoveChest) state.RemoveChest(id);
  const Heroes eligible = heroes.HeroesAvailableChestFilter();
  Entries entries;
  AddFixedRewards(*chest, entries);
  AddRandomCurrency(*chest, entries);
  // A shop chest draws from all eligible heroes, another chest only from those within reach. The
  // default cards are not held to that limit in either case.
  AddDrawnCards(*chest, isShopChest ? eligible : WithinReach(eligible), entries);
  AddDefaultCards(*chest, eligible, entries);
  return entries;
}

// Those of the locations so far, and those whom the player has opened anyway.
ChestsManager::Heroes ChestsManager::WithinReach(const Heroes& eligible) const {
  const auto& places = config.heroAvailableLocations;
  Heroes reached = eligible;
  // A hero stays if he is open or if a place lists him no later than the next location. With 3 as
  // the next location, a hero listed only at 4 is dropped unless he is open, and so is one with no
  // place at all.
  std::erase_if(reached, [&](const HeroData* hero) {
    return !heroes.IsOpen(hero->key) && std::none_of(places.begin(), places.end(), [&](auto& place) {
      return place.idHero == hero->id && place.idLocation <= storyline.GetNextLocation();
    });
  });
  return reached;
}

void ChestsManager::AddFixedRewards(const ChestData& chest, Entries& entries) const {
  for (const RewardPtr& reward : chest.rewards) {
    const auto entry = GetRewardChestData(reward.get());
    // GetRewardChestData can describe heroes and castle skins too, so they have to be kept out
    // here. Rewards it cannot describe come back empty and are skipped.
    if (entry && entry->rewardType != RewardType::Hero && entry->rewardType != RewardType::CastleSkin)
      entries.push_back(*entry);
  }
}

void ChestsManager::AddRandomCurrency(const ChestData& chest, Entries& entries) const {
  std::vector<const CurrencyRandomReward*> choices;
  for (const RewardPtr& reward : config.GetRandomRewards(chest.tier)) {
    // Random rewards of other types are passed over, so only currencies compete for the pick.
    if (auto* money = dynamic_cast<const CurrencyRandomReward*>(reward.get())) choices.push_back(money);
  }
  // A tier without random currency adds no entry, and the pick below needs at least one choice.
  if (choices.empty()) return;
  // One currency is picked, with probability supplied for each choice, and its amount is then
  // drawn from its own min and max.
  const auto& drawn = **Utils::RandomItem(choices, [](auto* each) { return each->probability; });
  entries.emplace_back(drawn.Type(), drawn.currencyType, DrawAmount(drawn.min, drawn.max));
}

// Tries the known reward types in turn and copies the id and amount of the one that fits. A null
// reward fails each cast, so it ends as nullopt just like an unknown type.
std::optional<RewardChestData> ChestsManager::GetRewardChestData(const BaseReward* reward) const {
  if (auto* money = dynamic_cast<const CurrencyReward*>(reward))
    return RewardChestData(reward->Type(), money->currency, money->amount);
  // The reward names only a tier. It becomes the id of a chest at the player's current location,
  // so the same reward can give another id later in the story.
  if (auto* chest = dynamic_cast<const ChestReward*>(reward))
    return RewardChestData(reward->Type(), GetLocationChestId(chest->chestTier), 0);
  if (auto* levels = dynamic_cast<const PropertyUpgradeReward*>(reward))
    return RewardChestData(reward->Type(), levels->propertyId, levels->upgradeCount);
  if (auto* cards = dynamic_cast<const HeroReward*>(reward))
    return RewardChestData(reward->Type(), cards->heroKey, cards->cardsAmount);
  if (auto* skin = dynamic_cast<const CastleSkinReward*>(reward))
    return RewardChestData(reward->Type(), skin->skinId, 0);
  return std::nullopt;
}

}  // namespace Tovaru::Game
