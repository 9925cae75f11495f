/*
 * Keeps the saved levels and cards of open heroes apart from what the current tables allow.
 * Readers get a level cut to the length of the table, while the entry keeps the saved number, so a
 * table that is short for a while costs the player nothing. New cards are taken only as far as the
 * levels still ahead need them, and the rest goes back to the caller. Loans use the same entries
 * as owned heroes.
 */
#include "game/meta/heroes/heroes_state.h"

#include "engine/core/numbers.h"
#include "game/meta/heroes/temporary_heroes.h"

namespace Tovaru::Game {

HeroesState::HeroesState(const HeroesConfig& config, const UpgradeHeroesConfig& levels,
                         HeroRewardsTemporaryInfo& temporary)
    : config(config), levels(levels), temporary(temporary) {
  // These pointers lead into the config, so its list of heroes must outlive this state and not be
  // reallocated.
  for (const HeroData& hero : config.heroes) {
    if (hero.isAvailable) available.push_back(&hero);
  }
}

void HeroesState::AfterRead() {
  for (Entry& hero : open.all) hero.cards = std::max(0, hero.cards);
}

const HeroData* HeroesState::GetAvailable(const std::string& key) const {
  const HeroData* hero = config.GetHero(key);
  return hero && hero->isAvailable ? hero : nullptr;
}

std::vector<const HeroData*> HeroesState::HeroesAvailableChestFilter() const {
  std::vector<const HeroData*> heroes = available;
  for (const std::string& key : temporary.GetExcludeHeroForChestFilter()) {
    std::erase_if(heroes, [&](const HeroData* hero) { return hero->key == key; });
  }
  return heroes;
}

// ---- Levels ----

int32_t HeroesState::LevelOf(const Entry& hero) const {
  const UpgradeHeroData* table = GetUpgradeData(hero.id);
  return table ? hero.level.UpTo(int32_t(table->levels.size())) : hero.level.saved;
}

std::vector<HeroSaveData> HeroesState::HeroesOpen() const {
  std::vector<HeroSaveData> heroes;
  for (const Entry& hero : open.all) heroes.push_back({hero.id, LevelOf(hero), hero.cards});
  return heroes;
}

std::optional<HeroSaveData> HeroesState::GetSaveDataHero(const std::string& key) const {
  const Entry* hero = open.Find(key);
  return hero ? std::optional(HeroSaveData{key, LevelOf(*hero), hero->cards}) : std::nullopt;
}

int32_t HeroesState::GetLvlHero(const std::string& key) const {
  const Entry* hero = open.Find(key);
  return hero ? LevelOf(*hero) : -1;
}

const LevelUpgradeData* HeroesState::GetSelectedLvlUpgrade(const std::string& key, int32_t level) const {
  const UpgradeHeroData* table = GetUpgradeData(key);
  return table ? table->GetLevel(level) : nullptr;
}

const LevelUpgradeData* HeroesState::GetCurrentLvlUpgrade(const std::string& key) const {
  return GetSelectedLvlUpgrade(key, IsOpen(key) ? GetLvlHero(key) : 1);
}

const LevelUpgradeData* HeroesState::GetNextLvlUpgrade(const std::string& key) const {
  const UpgradeHeroData* table = GetUpgradeData(key);
  return table ? table->GetLevel(GetLvlHero(key) + 1) : nullptr;
}

void HeroesState::OpenHero(const std::string& key, int32_t level) {
  if (!IsOpen(key)) ++countNewHero;
  // A table of five levels caps this at 4, one below the last. The level is only ever raised here,
  // so a hero who already stands higher keeps his.
  if (const UpgradeHeroData* table = GetUpgradeData(key))
    level = std::min(level, int32_t(table->levels.size()) - 1);
  int32_t& saved = open[key].level.saved;
  saved = std::max(saved, level);
}

void HeroesState::RemoveHero(const std::string& key) {
  open.Remove(key);
  ++countRemoveHero;
}

void HeroesState::SetHeroLevel(const std::string& key, int32_t level) {
  // Called so that a new hero is counted. The entry is then written anew, which can also lower the
  // level and sets the cards to 0.
  OpenHero(key, 1);
  open[key] = {key, {std::max(0, level)}, 0};
}

bool HeroesState::UpgradeHero(const std::string& key) {
  Entry* hero = open.Find(key);
  // A saved level beyond a shortened table reads as its last, which has no next, so it is not
  // overwritten here.
  const LevelUpgradeData* next = GetNextLvlUpgrade(key);
  if (!hero || !next || hero->cards < next->countCardUpgrade) return false;
  hero->level.saved = next->level;
  hero->cards -= next->countCardUpgrade;
  return true;
}

// ---- Cards ----

int32_t HeroesState::GetCountCardHero(const std::string& key) const {
  const Entry* hero = open.Find(key);
  return hero ? hero->cards : -1;
}

int64_t HeroesState::CardsNeeded(const Entry& hero) const {
  const UpgradeHeroData* table = GetUpgradeData(hero.id);
  if (!table) return 0;
  int64_t cards = 0;
  // Starts at the level after his own: at level 3 of the test table, 30 + 40 = 70.
  for (int32_t level = LevelOf(hero) + 1; const LevelUpgradeData* next = table->GetLevel(level); ++level) {
    cards += next->countCardUpgrade;
  }
  return cards;
}

int32_t HeroesState::SetCards(const std::string& key, int32_t count) {
  if (count < 1) return 0;
  OpenHero(key, 1);
  Entry& hero = open[key];
  // The room is negative for a hero who holds too many. With 100 held and 30 needed it is -70,
  // which clamps to 0, so all new cards are returned and the old ones stay.
  const int64_t room = int64_t(engine::Saturate<int32_t>(CardsNeeded(hero))) - hero.cards;
  const auto taken = int32_t(std::clamp<int64_t>(room, 0, count));
  hero.cards += taken;
  return count - taken;
}

int32_t HeroesState::GetSurplusCards(const std::string& key) const {
  const Entry* hero = open.Find(key);
  // Without a table, or with a level saved beyond it, his need is unknown, so no card counts as
  // surplus.
  if (!hero || !GetUpgradeData(key) || hero->level.saved > LevelOf(*hero)) return 0;
  // The upper bound must not be below 0, which AfterRead ensures for cards from a save.
  return int32_t(std::clamp<int64_t>(hero->cards - CardsNeeded(*hero), 0, hero->cards));
}

int32_t HeroesState::CalculateNotAccquiredCards(const std::string& key) {
  const int32_t surplus = GetSurplusCards(key);
  if (surplus > 0) open[key].cards -= surplus;
  return surplus;
}

}  // namespace Tovaru::Game
