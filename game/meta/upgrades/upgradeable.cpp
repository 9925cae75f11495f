/*
 * Turns levels into values and prices. A meta property reads its records by its own level, a
 * battle property reads the same records shifted by the meta level, and a category takes its
 * prices from a plain list. SetLevel clamps, refreshes the price and then tells of the change,
 * first to the listeners and then, for properties, to the world.
 */
#include "game/meta/upgrades/upgradeable.h"

#include "game/meta/cards/cards_manager.h"
#include "game/meta/upgrades/upgrade_events.h"

namespace Tovaru::Game {

const UpgradePropertyLevelData* BaseUpgradeProperty::GetLevel(int32_t index) const {
  // GetLevelSafe indexes without a check, so the range is held here. MaxLevel itself is a valid
  // index; an empty table has MaxLevel -1, and then even index 0 gives null.
  return index < 0 || index > MaxLevel() ? nullptr : GetLevelSafe(index);
}

std::optional<float> BaseUpgradeProperty::CurrentValue() const {
  const auto* current = CurrentLevel();
  return current ? std::optional(current->value) : std::nullopt;
}

// Laboratories raise the level's value and the card's; buffs raise all.
float BaseUpgradeProperty::GetCalculatedValue(float levelValue) const {
  const auto* cards = FindThe<CardsManager>();
  const auto* labs = FindThe<ILabsUpgradeManager>();
  const float base = (cards ? cards->GetEquippedCardPropertyValue(key) : 0) + levelValue;
  const float raised = base + AbsBuffSum();
  // With a level value of 200, no card, a flat buff of 10, laboratories at 0.5 and a percent buff
  // of 0.1: base is 200, raised is 210, and the result is 210 + 100 + 21 = 331.
  return raised + (labs ? labs->GetUnitPropertyUpgradePercent(key) : 0) * base + raised * PercentBuffSum();
}

void BaseUpgradeProperty::SendUpgradeEvent() {
  // Listeners run first, so a buff that one of them changes is already in the value posted below.
  NotifyUpgrade();
  Components::PostUpgradeEvent(key, GetCurrentCalculatedValue());
}

MetaUpgradeProperty::MetaUpgradeProperty(UnitPropertyKey key, Levels levels, CurrencyType currency,
                                         int32_t startLevel)
    : BaseUpgradeProperty(std::move(key), currency, startLevel), levels(levels) {
  UpdatePrice();
}

std::shared_ptr<MetaUpgradeProperty> MetaUpgradeProperty::Clone() const {
  auto copy = std::make_shared<MetaUpgradeProperty>(Key(), levels, Currency(), Level());
  // The copy's buffs start at zero, so adding sets them. Each setter also sends an upgrade event
  // for the key.
  copy->SetAbsBuffWithoutHero(AbsBuffSum());
  copy->SetBuffWithoutHero(PercentBuffSkin());
  return copy;
}

void MetaUpgradeProperty::SetLevels(Levels next) {
  level = 0;
  levels = next;
}

void MetaUpgradeProperty::UpdatePrice() {
  if (const auto* current = CurrentLevel()) price.value = current->metaPrice;
}

BattleUpgradeProperty::BattleUpgradeProperty(UnitPropertyKey key,
                                             std::shared_ptr<const MetaUpgradeProperty> meta,
                                             CurrencyType currency, int32_t startLevel)
    : BaseUpgradeProperty(std::move(key), currency, startLevel), property(std::move(meta)) {
  // Each setter sends an event whose value is read through the meta property, so that member has
  // to be set before this body runs, and must not be null.
  SetBuffWithoutHero(property->PercentBuffSkin());
  SetAbsBuffWithoutHero(property->AbsBuffSum());
  UpdatePrice();
}

void BattleUpgradeProperty::UpdatePrice() {
  // The price goes by the battle level alone, the value by both: at meta level 2 and battle level
  // 1 the price is that of record 1, the value that of record 3.
  if (const auto* record = property->GetLevel(Level())) price.value = record->battlePrice;
}

// The first group is open at level 0 and needs no price. Four groups with two prices give min(3,
// 2) = 2 as the last level. The prices are a view, so their owner must outlive the category.
PropertyUpgradeCategory::PropertyUpgradeCategory(std::span<const int32_t> prices, int32_t groupsCount,
                                                 CurrencyType currency, int32_t startLevel)
    : BaseUpgradeable(currency, startLevel),
      prices(prices),
      maxLevel(std::min(groupsCount - 1, int32_t(prices.size()))) {
  UpdatePrice();
}

void PropertyUpgradeCategory::UpdatePrice() {
  // At the last level the price stays at what was last paid for.
  if (!IsMaxLevel()) price.value = CurrentPrice();
}

}  // namespace Tovaru::Game
