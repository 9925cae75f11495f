/*
 * Builds the property tabs from the configuration and keeps one of them open. `Init` creates the
 * pairs of content and button once, binds them on each call and opens the first active tab.
 * Clicks, `Switch` and outside calls all go through `OpenTab`, which settles on an available tab,
 * shows it alone and raises `selected`. Counters flow the other way, from a tab's content to the
 * badge on its button.
 */
#include "game/ui/kit/properties/property_tabs.h"

#include "engine/scene/templates.h"
#include "framework/localization/localization_feature.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/widgets/tips.h"

namespace Tovaru::Game {

void SelectTabButton::Init(const PropertyTabViewConfig& config) {
  for (const auto& icon : icons) ShowPicture(*icon, config.icon).Forget();
  for (const auto& title : titles) title->SetKey(config.nameKey);
}

void SelectTabButton::SetSelected(bool isSelected) const {
  SetShown(selectState, isSelected);
  SetShown(notSelectState, !isSelected);
  // The open tab's button cannot be pressed, so a click does not reopen it and reset its scroll.
  button->SetInteractable(!isSelected);
}

void SelectTabButton::SetCounter(int32_t value) const {
  if (counterText) counterText->SetText(engine::ToText(value));
  SetShown(counter, value > 0);
}

void PropertyTabsContainer::Init(engine::Bag& disp, TipsAnimationContainer* tips) {
  if (tabs.empty()) CreateTabs();
  // The handlers keep references to elements of `tabs`, so the vector must not grow or shrink
  // while `disp` holds them.
  for (const Tab& tab : tabs) BindTab(tab, disp, tips);
  OpenTab(GetUiConfig().tabsConfig.firstActiveTab);
}

void PropertyTabsContainer::CreateTabs() {
  int32_t index = -1;
  for (const PropertyTabViewConfig& config : GetUiConfig().tabsConfig.tabs) {
    // Counts skipped configurations too, so an index means a place in the configuration, not in
    // `tabs`. If the second of three has no template, the tabs have indexes 0 and 2, while their
    // buttons stand at 0 and 1.
    ++index;
    const auto& pattern = config.name == "Slots" ? tabSlotTemplate : tabTemplate;
    if (!pattern) continue;
    engine::Object& item = engine::Copy(pattern->GetObject(), tabsContainer.Get());
    engine::Object& button = engine::Copy(tabButton->GetObject(), buttonsContainer.Get());
    item.SetName(config.name);
    button.SetName(config.name + "Tab");
    button.SetSiblingIndex(tabs.size());  // before those of other controllers
    tabs.push_back({index, &config, &item.Get<BasePropertyTabItem>(), &button.Get<SelectTabButton>()});
  }
}

void PropertyTabsContainer::BindTab(const Tab& tab, engine::Bag& disp,
                                    engine::Ref<TipsAnimationContainer> tips) {
  tab.item->Init(*tab.config);
  tab.button->Init(*tab.config);
  SetShown(tab.button, tab.item->IsAvailable());
  disp += engine::Subscription::Do([item = tab.item] {
    // The content may be destroyed before the screen's subscriptions end.
    if (item) item->Dispose();
  });
  disp += tab.item->Counter().Subscribe([&tab](int32_t count) { tab.button->SetCounter(count); });
  disp += tab.button->OnClick().Subscribe([this, &tab, tips] {
    constexpr float kTipSeconds = 2;
    const LocalizeKey& description = tab.config->descriptionKey;
    if (tips) tips->ForceHideTips();
    // `TellOnce` comes last, so it is not asked when the tip could not be shown anyway.
    if (tips && tipsPlace && !description.IsEmpty() && The<TutorialState>().TellOnce(tab.config->name))
      tips->ShowUITips(GameCore::Localize(description.Text()), *tipsPlace, false, kTipSeconds);
    OpenTab(tab.index);
  });
}

void PropertyTabsContainer::Disable() const {
  for (const Tab& tab : tabs) tab.item->Disable();
}

// The last available tab at or before `index`, or else the first available one. With 2 and 3
// available, 5 gives 3 and 0 gives 2. This relies on `tabs` being in ascending order of index.
const PropertyTabsContainer::Tab* PropertyTabsContainer::NearestTab(int32_t index) const {
  const Tab* nearest = nullptr;
  for (const Tab& tab : tabs) {
    if (tab.item->IsAvailable() && (!nearest || tab.index <= index)) nearest = &tab;
  }
  return nearest;
}

void PropertyTabsContainer::OpenTab(int32_t index) {
  const Tab* open = NearestTab(index);
  if (!open) return;
  // Stores the tab really opened, not the one asked for, so `Switch` returns to what the player
  // saw.
  activeIndex = open->index;
  ShowOnly(open);
  if (propContainer) propContainer->SetData(*open->config);
  for (const Tab& tab : tabs) tab.item->ResetScrollPosition();
  selected.Raise(*this);
}

// Tabs are compared by address, so `open` must point into `tabs`; null hides all contents and
// deselects all buttons.
void PropertyTabsContainer::ShowOnly(const Tab* open) const {
  for (const Tab& tab : tabs) {
    SetShown(tab.item, &tab == open);
    tab.button->SetSelected(&tab == open);
  }
}

// Switching off keeps `activeIndex`. Switching on is a full `OpenTab`, so it also scrolls to the
// top and raises `selected`.
void PropertyTabsContainer::Switch(bool isActive) { isActive ? OpenTab(activeIndex) : ShowOnly(nullptr); }

float PropertyTabsContainer::GetScrollY(int32_t index) const {
  const Tab* tab = NearestTab(index);
  return tab ? tab->item->ScrollPercent() : 0;
}

void PropertyTabsContainer::SetScrollTab(int32_t index, float percent) const {
  if (const Tab* tab = NearestTab(index)) tab->item->SetScrollPercent(percent);
}

void PropertyTabsContainer::UpdateValues() const {
  for (const Tab& tab : tabs) tab.item->UpdateValues();
}

UIButton* PropertyTabsContainer::GetTriggerTarget(TutorialTriggerKey key) {
  using enum TutorialTriggerKey;
  // Keys other than these two lead to the attack tab.
  const bool isDefence = key == HubUpgradeHealth || key == OpenDefends;
  const auto& category = isDefence ? UnitPropertyCategoryKeys::defence : UnitPropertyCategoryKeys::attack;
  for (const Tab& tab : tabs) {
    if (!tab.config->categoryKey.Equals(category)) continue;
    // Opening the defence is taught on the tab's button, the other lessons on a row inside the
    // tab.
    return key == OpenDefends ? tab.button->GetTriggerTarget(key) : tab.item->GetTriggerTarget(key);
  }
  return nullptr;
}

}  // namespace Tovaru::Game
