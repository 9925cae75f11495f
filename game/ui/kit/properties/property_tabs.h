#pragma once
#include "game/ui/kit/properties/property_tab.h"
#include "game/ui/kit/properties/tab_controller.h"
#include "game/ui/kit/widgets/prop_container.h"

namespace Tovaru::Game {

class TipsAnimationContainer;

// The button of one tab, with a badge.
class SelectTabButton final : public engine::Component, public ITutorialTarget {
 public:
  void Init(const PropertyTabViewConfig& config);
  const engine::Event<>& OnClick() const { return button->OnClick(); }
  void SetSelected(bool isSelected) const;  // a selected one cannot be pressed
  void SetCounter(int32_t value) const;
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("icons", self.icons);
    field("titles", self.titles);
    field("on", self.selectState, {.optional = true});
    field("off", self.notSelectState, {.optional = true});
    field("counter", self.counter, {.optional = true});
    field("counterText", self.counterText, {.optional = true});
  }

 private:
  engine::Ref<UIButton> button;
  std::vector<engine::Ref<engine::ui::Image>> icons;
  std::vector<engine::Ref<engine::ui::Label>> titles;
  engine::Ref<engine::Object> selectState, notSelectState, counter;
  engine::Ref<engine::ui::Label> counterText;
};

// The categories of upgrades as tabs, of which one is open. Its templates decide whether they are those of
// the hub or of a battle. An index is a place in UiConfig's list of tabs; for one without a tab the nearest
// counts.
class PropertyTabsContainer final : public engine::Component, public ITabController, public ITutorialTarget {
 public:
  // It works until its screen clears `disp`. Tabs, buttons and rows that were made before are used again.
  void Init(engine::Bag& disp, TipsAnimationContainer* tips = nullptr);
  void Disable() const;  // its screen hides

  void OpenTab(int32_t index);  // at its top
  int32_t ActiveButtonIndex() const { return activeIndex; }
  float GetScrollY(int32_t index) const;  // 1 at the top
  void SetScrollTab(int32_t index, float percent) const;
  void UpdateValues() const;  // after a change of cards or laboratories

  const std::vector<CurrencyType>& CurrencyTypes() const override { return currencyTypes; }
  const engine::Event<ITabController&>& OnSelect() const override { return selected; }
  void Switch(bool isActive) override;
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    field("tabsContainer", self.tabsContainer);
    field("buttonsContainer", self.buttonsContainer);
    field("tabTemplate", self.tabTemplate);
    field("tabSlotTemplate", self.tabSlotTemplate, {.optional = true});
    field("tabButtonTemplate", self.tabButton);
    field("propContainer", self.propContainer, {.optional = true});
    field("tipsPlace", self.tipsPlace, {.optional = true});
    field("currencyTypes", self.currencyTypes);
  }

 private:
  struct Tab {
    int32_t index = 0;
    const PropertyTabViewConfig* config = nullptr;
    engine::Ref<BasePropertyTabItem> item;
    engine::Ref<SelectTabButton> button;
  };

  void CreateTabs();
  void BindTab(const Tab& tab, engine::Bag& disp, engine::Ref<TipsAnimationContainer> tips);
  void ShowOnly(const Tab* open) const;
  const Tab* NearestTab(int32_t index) const;  // none while there are none

  engine::Ref<engine::Object> tabsContainer, buttonsContainer;
  engine::Ref<BasePropertyTabItem> tabTemplate, tabSlotTemplate;
  engine::Ref<SelectTabButton> tabButton;
  engine::Ref<PropContainer> propContainer;  // a header for the open tab, if the screen has one
  engine::Ref<engine::Object> tipsPlace;     // above it the first tap on a tab tells what that is for
  std::vector<CurrencyType> currencyTypes;

  std::vector<Tab> tabs;
  int32_t activeIndex = 0;
  engine::EventSource<ITabController&> selected;
};

}  // namespace Tovaru::Game
