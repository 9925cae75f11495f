#pragma once
#include "game/core/configs/cards_config.h"
#include "game/core/saved_fields.h"
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

struct SavedCard {
  std::string id;
  SavedLevel level;
  int32_t count = 0;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("level", self.level);
    field("count", self.count);
  }
};

// One card of the collection. While it is equipped, its value is added to its property.
class CardInfo {
 public:
  // The configuration has at least one count.
  CardInfo(const CardData& data, SavedCard& saved, const CardsConfig& config)
      : data(data), saved(saved), config(config) {}

  const CardData& Data() const { return data; }
  const std::string& Id() const { return data.id; }
  const std::string& Name() const { return data.cardName; }  // a text key
  const UnitPropertyKey& PropertyKey() const { return data.property.key; }
  std::string ToString() const;

  int32_t Level() const { return saved.level.UpTo(MaxLevel()); }  // 0 until the player has it
  int32_t MaxLevel() const { return int32_t(config.cardsCountForLevelUp.size()); }
  int32_t Count() const { return std::max(0, saved.count); }  // copies towards the next level
  int32_t NextCount() const;                                  // what that takes
  int32_t GetNextPrice() const;  // the first count of the table that is not reached yet, or its last
  bool IsFull() const { return Count() >= MaxCards(); }
  bool CanBeLeveledUp() const { return Level() > 0 && Level() < MaxLevel() && Count() >= NextCount(); }
  Price LevelUpPrice() const { return {CurrencyType::Soft, config.levelUpCardPrice}; }

  float GetLevelPropertyValue(int32_t level) const;
  float Value() const { return GetLevelPropertyValue(Level()); }
  float NextLevelPropertyValue() const { return GetLevelPropertyValue(Level() + 1); }

  bool AddMany(int32_t count);  // the first copy gives level 1 at once
  bool LevelUp();

 private:
  int32_t MaxCards() const;

  const CardData& data;
  SavedCard& saved;
  const CardsConfig& config;
};

}  // namespace Tovaru::Game
