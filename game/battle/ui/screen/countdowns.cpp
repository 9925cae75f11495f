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

void CountdownItem::Init(const std::string& time, const std::string& unitId) {
  UpdateTimer(time);
  ShowUnit(unitId);
}

void CountdownItem::ShowUnit(const std::string& unitId) const {
  ShowPortrait(*heroIcon, unitId);
  frame.Show(unitId);
}

void CountdownItem::Follow(const Components::SummonedUnits::Slot& slot) {
  if (unit != slot.unit) {
    const auto* data = slot.unit.TryGet<Components::UnitData>();
    if (!data || !data->unitInfo) return Hide();
    ShowUnit(data->unitInfo->Id());
    unit = slot.unit;
  }
  const auto* wait = slot.timer.TryGet<Components::CooldownTrigger>();
  const bool isWaiting = wait && wait->TimerIsExist() && !wait->IsCompleted();
  if (isWaiting) UpdateTimer(engine::ToText(std::ceil(wait->TimeLeft())));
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
    SetShown(item, true);
    return item.Get();
  }
  DebugUtils::Error("SpawnHeroContainer", "SpawnHeroContainer freeItem is null! Do Something!");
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
    for (const SummonedUnits::Slot& slot : skill.Get<SummonedUnits>().slots) {
      if (slot.isCritical || slot.unit.Has<DogMopsTag>() || slot.unit.Has<CriticalSummonTag>()) continue;
      if (used == summonUnitItems.size())
        summonUnitItems.emplace_back(&engine::Copy(pattern->GetObject(), &GetObject()).Get<CountdownItem>());
      summonUnitItems[used++]->Follow(slot);
    }
  }
  for (; used < summonUnitItems.size(); ++used) summonUnitItems[used]->Hide();
}

}  // namespace Tovaru::Game
