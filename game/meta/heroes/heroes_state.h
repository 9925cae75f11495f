#pragma once
#include "game/core/configs/heroes_config.h"
#include "game/core/configs/upgrade_heroes_config.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

class HeroRewardsTemporaryInfo;

struct HeroSaveData {
  std::string keyHero;
  int32_t level = 0;
  int32_t countCards = 0;  // held towards the next levels
};

// The heroes that the player has opened, with their levels and cards. Change them through the HeroesManager.
class HeroesState final : public StateOf<HeroesState> {
 public:
  HeroesState(const HeroesConfig& config, const UpgradeHeroesConfig& levels,
              HeroRewardsTemporaryInfo& temporary);
  std::string Key() const override { return "heroes_state"; }

  bool IsKnown(const std::string& key) const { return config.GetHero(key) != nullptr; }
  const std::vector<const HeroData*>& HeroesAvailable() const { return available; }  // those in the game
  const HeroData* GetAvailable(const std::string& key) const;                        // or none
  std::vector<const HeroData*> HeroesAvailableChestFilter() const;  // those whose cards chests may hold
  HeroRewardsTemporaryInfo& TemporaryInfo() const { return temporary; }

  std::vector<HeroSaveData> HeroesOpen() const;  // in the order of opening
  std::optional<HeroSaveData> GetSaveDataHero(const std::string& key) const;
  bool IsOpen(const std::string& key) const { return open.Find(key) != nullptr; }
  int32_t GetLvlHero(const std::string& key) const;  // both -1 for one who is not open
  int32_t GetCountCardHero(const std::string& key) const;

  // Each none when there is no such record.
  const UpgradeHeroData* GetUpgradeData(const std::string& key) const { return levels.GetHero(key); }
  const LevelUpgradeData* GetSelectedLvlUpgrade(const std::string& key, int32_t level) const;
  const LevelUpgradeData* GetCurrentLvlUpgrade(const std::string& key) const;  // level 1 while he is closed
  const LevelUpgradeData* GetNextLvlUpgrade(const std::string& key) const;

  void OpenHero(const std::string& key, int32_t level);  // below his top level; an open one only rises
  void RemoveHero(const std::string& key);
  void SetHeroLevel(const std::string& key, int32_t level);  // for promo codes; his cards are gone
  bool UpgradeHero(const std::string& key);                  // takes the cards; false without them
  // Adds them and opens the hero. Returns how many of them he has no use for; he does not get those.
  int32_t SetCards(const std::string& key, int32_t count);
  // Cards that he holds beyond what all his levels need. None where his table is missing or too short to say.
  int32_t GetSurplusCards(const std::string& key) const;
  int32_t CalculateNotAccquiredCards(const std::string& key);  // takes those away

  // Since the heroes' page has last looked.
  int32_t CountNewHero() const { return countNewHero; }
  int32_t CountRemoveHero() const { return countRemoveHero; }
  void ResetCounterNewHero() { countNewHero = 0; }
  void ResetCounterRemoveHero() { countRemoveHero = 0; }

  static void Fields(auto& self, auto& field) { field("heroes_open", self.open); }

 protected:
  void AfterRead() override;

 private:
  struct Entry {
    std::string id;
    SavedLevel level;
    int32_t cards = 0;

    static void Fields(auto& self, auto& field) {
      field("id_hero", self.id);
      field("lvl_hero", self.level);
      field("count_cards", self.cards);
    }
  };
  int32_t LevelOf(const Entry& hero) const;
  int64_t CardsNeeded(const Entry& hero) const;

  const HeroesConfig& config;
  const UpgradeHeroesConfig& levels;
  HeroRewardsTemporaryInfo& temporary;
  std::vector<const HeroData*> available;
  ById<Entry> open;
  int32_t countNewHero = 0, countRemoveHero = 0;
};

}  // namespace Tovaru::Game
