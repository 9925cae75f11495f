#pragma once
#include "game/ui/progression/quests/quests_tab.h"

namespace Tovaru::Game::Quests {

class QuestsState;

// A page and a button for each period that has quests. Both are kept for the next opening.
class QuestsTabsContainer final : public engine::Component {
 public:
  void Init(const QuestsState& state);
  void OpenTab(int32_t index);  // or the nearest one
  void UpdateView();
  void ScrollToTop();
  void Disable();  // the next opening starts on the first tab

  const engine::Event<int32_t>& OnSwitchTab() const { return switched; }
  const engine::Event<float>& OnScroll() const { return scrolled; }

  static void Fields(auto& self, auto& field) {
    field("tabTemplate", self.tabTemplate);
    field("tabButtonTemplate", self.tabButtonTemplate);
    field("pages", self.tabsContainer);
    field("buttons", self.buttonsContainer);
  }

 private:
  struct Tab {
    engine::Ref<QuestsTabItem> page;
    engine::Ref<SelectTabButton> button;
  };

  void AddTab(QuestPeriodType period, QuestList quests);
  std::span<const Tab> Spawned() const { return std::span(tabs).first(spawned); }
  void ClearRoot();

  engine::Ref<QuestsTabItem> tabTemplate;
  engine::Ref<SelectTabButton> tabButtonTemplate;
  engine::Ref<engine::Object> tabsContainer, buttonsContainer;

  std::vector<Tab> tabs;  // those in use, then the spare ones
  size_t spawned = 0;
  int32_t currentTab = 0;
  engine::EventSource<int32_t> switched;
  engine::EventSource<float> scrolled;
  engine::Bag disp;
};

}  // namespace Tovaru::Game::Quests
