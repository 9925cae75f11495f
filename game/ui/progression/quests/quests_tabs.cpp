/*
 * Gives each period with quests a page and a button, and keeps one page open at a time. The first
 * entries of tabs, as many as spawned says, are in use. ClearRoot hides them and sets that number
 * to 0, and AddTab takes them again before it copies the templates. Scrolling on a page is passed
 * on through the container's own event.
 */
#include "game/ui/progression/quests/quests_tabs.h"

#include "foundation/base/logger.h"
#include "game/quests/periods/period_names.h"
#include "game/quests/quests_state.h"
#include "game/ui/progression/basics/copies.h"

namespace Tovaru::Game::Quests {

void QuestsTabsContainer::Init(const QuestsState& state) {
  // Ends the subscriptions of an earlier opening, so that a second Init does not make each click
  // and event count twice.
  ClearRoot();
  for (const QuestPeriodType period : kPeriods) {
    if (const QuestList quests = state.QuestsByPeriod(period); !quests.empty()) AddTab(period, quests);
  }
  // After the pages have subscribed, so that this has the last word on which of them is live.
  const auto update = [this](auto&&...) { UpdateView(); };
  const auto& manager = The<QuestsManager>();
  disp += manager.OnTakeReward().Subscribe(update);
  disp += manager.OnResetQuests().Subscribe(update);
  disp += manager.OnCompletePhase().Subscribe(update);
  disp += manager.OnFailPhase().Subscribe(update);
  disp += manager.OnResetAdsQuests().Subscribe(update);
  OpenTab(currentTab);
}

void QuestsTabsContainer::AddTab(QuestPeriodType period, QuestList quests) {
  if (spawned == tabs.size())
    tabs.push_back(
        {&ShownCopy(*tabTemplate, *tabsContainer), &ShownCopy(*tabButtonTemplate, *buttonsContainer)});
  // The count has to grow before Spawned() is asked, as its last entry is then the tab being
  // added.
  const auto index = int32_t(spawned++);
  const auto& [page, button] = Spawned().back();
  page->GetObject().SetName(NameOf(period) + "Page");
  page->Init(period, quests);
  button->GetObject().SetName(NameOf(period));
  button->Init(quests, period);
  SetShown(button, true);
  disp += page->OnScroll().Subscribe([this](float measure) { scrolled.Raise(measure); });
  disp += button->OnClick().Subscribe([this, index] {
    DebugUtils::Log("QuestsTabButton", engine::Format("Subscribe OpenTab {0}", index));
    OpenTab(index);
  });
}

void QuestsTabsContainer::OpenTab(int32_t index) {
  // With three tabs, 5 opens the last and -1 the first. Without tabs the result is 0 and the loop
  // does nothing.
  currentTab = std::max(0, std::min(index, int32_t(spawned) - 1));
  for (size_t i = 0; i < spawned; ++i) {
    const bool isOpen = int32_t(i) == currentTab;
    tabs[i].page->Activation(isOpen);
    tabs[i].button->SwitchState(isOpen ? SelectTabButton::State::Select : SelectTabButton::State::NotSelect);
  }
  switched.Raise(currentTab);
}

void QuestsTabsContainer::UpdateView() {
  for (const Tab& tab : Spawned()) tab.button->UpdateView();
  // Pages also update on events while they are hidden, which can wake their ads button. Opening
  // the current tab again disables the reset block of all the others.
  OpenTab(currentTab);
}

void QuestsTabsContainer::ScrollToTop() {
  for (const Tab& tab : Spawned()) tab.page->ScrollToTop();
}

void QuestsTabsContainer::ClearRoot() {
  disp.Clear();
  for (const auto& [page, button] : Spawned()) {
    page->Disable();
    button->Disable();
    SetShown(page, false);
    SetShown(button, false);
  }
  spawned = 0;
}

void QuestsTabsContainer::Disable() {
  ClearRoot();
  currentTab = 0;
}

}  // namespace Tovaru::Game::Quests
