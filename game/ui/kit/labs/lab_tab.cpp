/*
 * Keeps the laboratories as reusable rows in a list, below a tab button with a timer for the next
 * research to end. Init makes the tab known through an entity that refers to it; rows are then
 * added and released by laboratory. MainUpdate runs each row, sorts them again when one has turned
 * to its other face, and refreshes the timer.
 */
#include "game/ui/kit/labs/lab_tab.h"

#include "engine/scene/templates.h"
#include "foundation/base/logger.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/bonuses/levels/levels.h"
#include "game/meta/view_config/time_texts.h"

namespace Tovaru::Game {

void LabTabsContainer::Init() {
  // The entity stays alive through Disable, so a later Init reuses it and only swaps the tags
  // back.
  if (!entity.IsAlive()) {
    entity = CreateEntity(The<Systems::IGameController>().GetWorld(), Blueprints::EntityType::Const);
    entity.Replace(Components::ContainerLabReference{this});
  }
  entity.Remove<Components::ReleaseViewTag>().Add<Components::RenderedTag>();

  if (buttonsContainer) selectButton->GetObject().SetParent(buttonsContainer.Get());
  view.icon = The<LabsUpgradeManager>().Config().icon;
  selectButton->Init(view);
  SetShown(selectButton, true);
  clicks = selectButton->OnClick().Subscribe([this] { selected.Raise(*this); });
  list->Init();
  Switch(false);
}

void LabTabsContainer::Disable() {
  // From here on GetTriggerTarget gives no button for OpenLab, as it asks whether this
  // subscription is active.
  clicks.End();
  Switch(false);
  if (entity.IsAlive()) entity.Remove<Components::RenderedTag>().Add<Components::ReleaseViewTag>();
}

void LabTabsContainer::OnDestroyed() {
  // The entity refers to this container, so it must not outlive it.
  if (entity.IsAlive()) entity.Add<Components::Destroy>();
}

void LabTabsContainer::Switch(bool isActive) {
  SetShown(list, isActive);
  selectButton->SetSelected(isActive);
  if (!isActive) return;
  ScrollToTop(*scroll);
  if (propContainer) propContainer->SetData(view);
}

UIButton* LabTabsContainer::GetTriggerTarget(TutorialTriggerKey key) {
  if (key == TutorialTriggerKey::OpenLab)
    return clicks.IsActive() ? selectButton->GetTriggerTarget(key) : nullptr;
  // The tutorial is led to the top row; while that one researches there is no target.
  return key == TutorialTriggerKey::UpgradeLabItem && !items.empty() ? items.front()->ResearchButton()
                                                                     : nullptr;
}

bool LabTabsContainer::HasItem(Entity lab) const {
  return std::ranges::any_of(items, [lab](const auto& item) { return item->Lab() == lab; });
}

// Does not look for an existing row, so HasItem has to be asked before. The new row goes to the
// end of the items; UpdateSortingItems gives it its place and colour.
bool LabTabsContainer::CreateItem(std::shared_ptr<const ILabValuesViewModel> values, Entity lab) {
  LabItem& item = TakeItem();
  item.Init(std::move(values), lab);
  item.GetObject().SetActive(true);
  items.emplace_back(&item);
  return true;
}

LabItem& LabTabsContainer::TakeItem() {
  if (!spareItems.empty()) {
    LabItem& spare = *spareItems.back();
    spareItems.pop_back();
    return spare;
  }
  engine::Object& row = engine::Copy(templateItem->GetObject(), scroll->Content());
  row.SetName("Row");
  return row.Get<LabItem>();
}

void LabTabsContainer::ReleaseItem(Entity lab) {
  const auto at =
      std::find_if(items.begin(), items.end(), [lab](const auto& item) { return item->Lab() == lab; });
  if (at == items.end()) return;
  (*at)->Dispose();
  SetShown(*at, false);
  // Copied before the erase, after which the iterator no longer stands for this row.
  spareItems.push_back(*at);
  items.erase(at);
}

void LabTabsContainer::UpdateSortingItems() {
  // Running researches go first and both groups keep their order: idle A, running B, idle C,
  // running D become B, D, A, C.
  std::stable_partition(items.begin(), items.end(), [](const auto& item) { return item->IsLearnState(); });
  for (size_t i = 0; i < items.size(); ++i) {
    items[i]->GetObject().SetSiblingIndex(i);
    items[i]->UpdateSorting(int32_t(i));
  }
}

void LabTabsContainer::MainUpdate() {
  bool hasTurned = false;
  for (const auto& item : items) {
    if (!item->GetObject().IsSwitchedOn()) {
      item->GetObject().SetActive(true);
      DebugUtils::Log("LabTabsContainer", "WARNING: LabItem is not active");
    }
    // Taken before the update, because the row turns its face in there.
    const bool wasLearning = item->IsLearnState();
    item->MainUpdate();
    hasTurned |= wasLearning != item->IsLearnState();
  }
  if (hasTurned) {
    UpdateSortingItems();
    if (list->GetObject().IsActive()) The<engine::ui::Pointers>().Startle();
  }
  UpdateTimerButton();
}

void LabTabsContainer::UpdateTimerButton() const {
  // 0 means that none runs, and rows with no time left are passed over: 0, 90 and 40 seconds give
  // 40.
  int64_t soonest = 0;
  for (const auto& item : items) {
    const int64_t left = item->Model().SecondsLeft();
    if (left > 0 && (soonest == 0 || left < soonest)) soonest = left;
  }
  SetShown(timer, soonest > 0);
  timerText->SetText(CountdownText(double(soonest)));
}

}  // namespace Tovaru::Game
