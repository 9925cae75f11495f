/*
 * Works out a card's copies, level and property value from its saved state and the config's table
 * of copies per level. AddMany puts copies in and LevelUp spends them, both writing straight to
 * the saved card.
 */
#include "game/meta/cards/card_info.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game {

std::string CardInfo::ToString() const {
  return engine::Format("{0} key {1} count {2}", "CardInfo", Id(), Count());
}

int32_t CardInfo::NextCount() const {
  // Entry n is the cost of going from level n to n + 1. At the top level the last entry is reused,
  // which keeps the index inside the table.
  return config.cardsCountForLevelUp[size_t(std::min(Level(), MaxLevel() - 1))];
}

int32_t CardInfo::GetNextPrice() const {
  for (int32_t count : config.cardsCountForLevelUp) {
    if (count > Count()) return count;
  }
  return config.cardsCountForLevelUp.back();
}

int32_t CardInfo::MaxCards() const {
  int64_t sum = 0;
  // Sums the levels still ahead: a table of 1, 2, 4 at level 1 gives 6. At the top level it is 0,
  // so the card counts as full.
  for (auto level = size_t(Level()); level < config.cardsCountForLevelUp.size(); ++level)
    sum += config.cardsCountForLevelUp[level];
  // Stopping one below the largest value leaves room for the extra copy that AddMany adds at level
  // 0.
  return int32_t(std::clamp<int64_t>(sum, 0, INT32_MAX - 1));
}

float CardInfo::GetLevelPropertyValue(int32_t level) const {
  const std::vector<float>& values = data.property.values;
  if (level <= int32_t(values.size())) return level > 0 ? values[size_t(level - 1)] : 0;
  DebugUtils::Error("CardInfo", "You are trying to get property value from the card " + Id() +
                                    " but it have not property values or have incorrect list of values");
  return 0;
}

bool CardInfo::AddMany(int32_t count) {
  if (count < 1 || IsFull()) return false;
  saved.count = Count() + std::min(count, MaxCards() - Count());
  if (Level() == 0) {
    // With a first table entry of 2, one new copy becomes two, which pay for level 1 and leave
    // none.
    ++saved.count;
    LevelUp();
  }
  return true;
}

bool CardInfo::LevelUp() {
  if (Level() >= MaxLevel() || Count() < NextCount()) return false;
  saved.count = Count() - NextCount();
  ++saved.level.saved;
  return true;
}

}  // namespace Tovaru::Game
