/*
 * Keeps the saved heroes and levels of the slots, and the levels of the current battle apart from
 * them. Open slots are the leading entries of the hero list, cut to the configured count, so
 * buying one appends an entry.
 */
#include "game/meta/slots/slots_state.h"

namespace Tovaru::Game {

void SlotsState::AfterRead() {
  // One entry at least, so the first configured slot is open without a purchase.
  if (heroes.empty()) heroes.emplace_back();
  levels.Fit(size_t(CountSlots()));
  for (SavedLevel& level : levels.Placed()) level.saved = std::max(1, level.saved);
}

int32_t SlotsState::GetPriceBuySlot(int32_t index) const {
  return IsSlot(index) && size_t(index) < config.slotPrices.size() ? config.slotPrices[size_t(index)] : -1;
}

bool SlotsState::BuySlot(int32_t index) {
  // With 2 of 4 slots open only index 2 passes, which is where the new entry lands.
  if (!IsSlot(index) || index != IndexLastOpenSlot() + 1) return false;
  heroes.emplace_back();
  return true;
}

// ---- Heroes ----

std::vector<std::string> SlotsState::HeroesSelect() const {
  std::vector<std::string> ids;
  for (int32_t i = 0; IsOpen(i); ++i) ids.push_back(heroes[size_t(i)].id);
  return ids;
}

int32_t SlotsState::IndexOf(const std::string& id) const {
  for (int32_t i = 0; IsOpen(i); ++i) {
    if (heroes[size_t(i)].id == id) return i;
  }
  return -1;
}

bool SlotsState::SelectHero(const std::string& id, int32_t index) {
  if (!IsOpen(index) || id.empty() || IndexOf(id) >= 0) return false;
  // IndexOf searched open slots only. This clears the hero from entries beyond the configured
  // count, so he cannot turn up twice if the count grows.
  ForgetHero(id);
  heroes[size_t(index)].id = id;
  return true;
}

bool SlotsState::RemoveHeroFromSlot(int32_t index) {
  if (IsOpen(index)) heroes[size_t(index)] = {};
  // True for an open slot even if it was already empty.
  return IsOpen(index);
}

void SlotsState::ForgetHero(const std::string& id) {
  for (SlotHero& slot : heroes) {
    if (slot.id == id) slot = {};
  }
}

// ---- Levels ----

int32_t SlotsState::GetLvlSlot(int32_t index) const {
  // The ceiling is at least 1, even when the configuration lists no levels.
  return IsSlot(index) ? levels.Placed()[size_t(index)].UpTo(std::max(1, MaxLvlUpgrade())) : -1;
}

bool SlotsState::UpgradeSlot(int32_t index) {
  if (!IsSlot(index) || GetLvlSlot(index) >= MaxLvlUpgrade()) return false;
  ++levels.Placed()[size_t(index)].saved;
  return true;
}

void SlotsState::ResetBattleUpgrade() {
  battleLevels.clear();
  // The slot's level is copied, so a lasting upgrade bought later does not reach the battle until
  // the next reset.
  for (int32_t i = 0; IsSlot(i); ++i) battleLevels.push_back({GetLvlSlot(i), 0});
}

int32_t SlotsState::GetBattleLvlUpgradeSlot(int32_t index) const {
  return HasBattleLevel(index) ? battleLevels[size_t(index)].upgradeLvl : -1;
}

int32_t SlotsState::GetBattleLvlPriceSlot(int32_t index) const {
  return HasBattleLevel(index) ? battleLevels[size_t(index)].priceLvl : -1;
}

bool SlotsState::IsAvailableUpgradeBattleSlot(int32_t index) const {
  return HasBattleLevel(index) && GetBattleLvlUpgradeSlot(index) < MaxLvlUpgrade();
}

bool SlotsState::UpgradeBattleSlot(int32_t index) {
  if (!IsAvailableUpgradeBattleSlot(index)) return false;
  // Both counters move together: from 4 and 0, two raises give 6 and 2.
  ++battleLevels[size_t(index)].upgradeLvl;
  ++battleLevels[size_t(index)].priceLvl;
  return true;
}

}  // namespace Tovaru::Game
