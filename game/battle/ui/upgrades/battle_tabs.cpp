/*
 * Connects the upgrade tabs to the managers of the running battle and counts the rows that can be
 * bought now. The hero tab puts one row per slot in place of the category's rows: Init makes and
 * fills them, UpdateState redraws and counts them, and Disable empties them.
 */
#include "game/battle/ui/upgrades/battle_tabs.h"

#include "engine/scene/templates.h"
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/slots/slot_manager.h"

namespace Tovaru::Game {

std::shared_ptr<IPropertiesInfo> BattlePropertyTabItem::PropertiesInfo() const {
  return The<BattleState>().PropertiesInfo();
}

IPropertyUpgradeManager& BattlePropertyTabItem::PropertyUpgradeManager() const {
  return The<BattleUpgradeManager>();
}

const BaseCurrencyManager& BattlePropertyTabItem::Wallet() const { return The<BattleCurrencyManager>(); }

void BattlePropertyTabItem::UpdateState() {
  BasePropertyTabItem::UpdateState();
  // Counted after the base class has updated, so this is the value that stays.
  counter = int32_t(std::ranges::count_if(propItems, [](const auto& item) { return item->CanBeUpgraded(); }));
}

void BattleHeroesSlotsTabItem::Init(const PropertyTabViewConfig& config) {
  BattlePropertyTabItem::Init(config);
  const auto& slots = The<SlotManager>();
  // The callback holds a bare pointer to this tab, so the subscription must not outlive it.
  disp += slots.OnUpgradeBattleSlot().Subscribe([this] { UpdateState(); });

  const std::vector<std::string> heroes = slots.GetSelectHeroesId();
  // Rows from an earlier Init are used again and never removed. If three heroes become two, the
  // third row is only switched off below.
  while (slotItems.size() < heroes.size()) {
    engine::Object& row = engine::Copy(slotTemplate->GetObject(), propParent.Get());
    row.SetName("Row");
    slotItems.emplace_back(&row.Get<UpgradePropertyHeroSlotItem>());
  }
  hasHeroes = false;
  // A row keeps the number of its slot, so an empty slot leaves a gap: with heroes in slots 0 and
  // 2, rows 0 and 2 are shown.
  for (size_t slot = 0; slot < slotItems.size(); ++slot) {
    const bool isTaken = slot < heroes.size() && !heroes[slot].empty();
    slotItems[slot]->GetObject().SetActive(isTaken);
    isTaken ? slotItems[slot]->Init(int32_t(slot), heroes[slot], disp) : slotItems[slot]->Disable();
    hasHeroes |= isTaken;
  }
  UpdateState();
}

void BattleHeroesSlotsTabItem::Disable() {
  BattlePropertyTabItem::Disable();
  for (const auto& item : slotItems) item->Disable();
}

// The base version is not called, since it would count propItems. Rows without a hero need no
// check here, as they skip the redraw and are never counted.
void BattleHeroesSlotsTabItem::UpdateState() {
  for (const auto& item : slotItems) item->UpdateView();
  counter = int32_t(std::ranges::count_if(slotItems, [](const auto& item) { return item->CanBeUpgraded(); }));
}

}  // namespace Tovaru::Game
