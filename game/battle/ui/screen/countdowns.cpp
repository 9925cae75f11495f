/*
 * Fills two rows of portraits that count down to a unit's return. Heroes are pushed in from
 * outside: a caller takes a free item through ISpawnHeroContainer, and hiding the item frees it
 * again. Summoned units are pulled instead: each frame the container walks the slots of all
 * summoning skills and hands them to its items in order. An item is therefore not tied to a slot
 * and may follow another one in the next frame.
 */
#include "game/battle/ui/screen/countdowns.h"

#include "engine/scene/templates.h"
#include "foundation/base/logger.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

// 0 when nobody is awaited there.
float SecondsLeft(const Components::SummonedUnits::Slot& slot) {
  const auto* wait = slot.timer.TryGet<Components::CooldownTrigger>();
  return wait ? wait->TimeLeft() : 0;
}

// All who are missing come back together, when the first one's time is over.
float SecondsUntilNext(const Components::SummonedUnits& summoned) {
  // Slots with 4, 0 and 7 seconds give 4, which both waiting places then show. With nobody awaited
  // it stays infinite, but Follow then writes no time.
  float next = INFINITY;
  for (const auto& slot : summoned.slots) {
    if (const float left = SecondsLeft(slot); left > 0) next = std::min(next, left);
  }
  return next;
}

}  // namespace

void CountdownItem::Init(const std::string& time, const std::string& unitId) {
  UpdateTimer(time);
  ShowUnit(unitId);
}

void CountdownItem::ShowUnit(const std::string& unitId) const {
  ShowPortrait(*heroIcon, unitId);
  frame.Show(unitId);
}

void CountdownItem::Follow(const Components::SummonedUnits::Slot& slot, float secondsLeft) {
  // The portrait is loaded only when the unit changes, not each frame.
  if (unit != slot.unit) {
    const auto* data = slot.unit.TryGet<Components::UnitData>();
    // unit is not updated here, so the next frame tries again.
    if (!data || !data->unitInfo) return Hide();
    ShowUnit(data->unitInfo->Id());
    unit = slot.unit;
  }
  const bool isWaiting = SecondsLeft(slot) > 0;
  // Rounded up, so 2.1 seconds read 3 and a waiting place does not read 0.
  if (isWaiting) UpdateTimer(engine::ToText(std::ceil(secondsLeft)));
  GetObject().SetActive(isWaiting);
}

void SpawnHeroContainer::Init() {
  offer.End();
  offer = DI::Offer<ISpawnHeroContainer>(this);
  for (const auto& item : items) item->Hide();
}

engine::Ref<ISpawnHeroItem> SpawnHeroContainer::GetFreeItemSpawn() {
  for (const auto& item : items) {
    if (item->GetObject().IsSwitchedOn()) continue;
    // Being switched on is the only mark of a taken item. It is set at once, so that the next call
    // gets another one.
    SetShown(item, true);
    return item.Get();
  }
  DebugUtils::Error("SpawnHeroContainer", "SpawnHeroContainer freeItem is null! Do Something!");
  // The empty reference tells the caller that all items are taken.
  return {};
}

void SummonUnitsContainer::Init() {
  skills.emplace(BattleWorld());
  OnFrame();
}

void SummonUnitsContainer::OnFrame() {
  using namespace Components;
  if (!skills) return;
  size_t used = 0;
  for (Entity skill : *skills) {
    const auto& summoned = skill.Get<SummonedUnits>();
    const float secondsLeft = SecondsUntilNext(summoned);
    for (const SummonedUnits::Slot& slot : summoned.slots) {
      // These take no item, and used does not advance, so they leave no gap in the row.
      if (slot.isCritical || slot.unit.Has<DogMopsTag>() || slot.unit.Has<CriticalSummonTag>()) continue;
      // The row grows to the largest number needed so far. Items left over are hidden below and
      // used again.
      if (used == summonUnitItems.size())
        summonUnitItems.emplace_back(&engine::Copy(pattern->GetObject(), &GetObject()).Get<CountdownItem>());
      summonUnitItems[used++]->Follow(slot, secondsLeft);
    }
  }
  for (; used < summonUnitItems.size(); ++used) summonUnitItems[used]->Hide();
}

}  // namespace Tovaru::Game
