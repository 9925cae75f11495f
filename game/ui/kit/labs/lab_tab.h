#pragma once
#include "game/ui/kit/labs/lab_item.h"
#include "game/ui/kit/properties/property_tabs.h"

namespace Tovaru::Game {

// The tab of the laboratories, with those that research on top. Their systems fill it; its button shows how
// many could begin, and when the next research ends.
class LabTabsContainer final : public engine::Component,
                               public ITabController,
                               public ILabTabController,
                               public ITutorialTarget {
 public:
  void Init();     // until then it has no button
  void Disable();  // its page hides
  void OnDestroyed() override;

  const std::vector<CurrencyType>& CurrencyTypes() const override { return currencyTypes; }
  const engine::Event<ITabController&>& OnSelect() const override { return selected; }
  void Switch(bool isActive) override;
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  bool HasItem(Entity lab) const override;
  bool CreateItem(std::shared_ptr<const ILabValuesViewModel> values, Entity lab) override;
  void ReleaseItem(Entity lab) override;
  void UpdateSortingItems() override;
  void MainUpdate() override;
  void UpdateButtonCounterText(int32_t counter) override { selectButton->SetCounter(counter); }

  static void Fields(auto& self, auto& field) {
    field("buttonsContainer", self.buttonsContainer, {.optional = true});
    field("labTab", self.selectButton);
    field("timer", self.timer);
    field("timerText", self.timerText);
    field("list", self.list);
    field("scroll", self.scroll);
    field("rowTemplate", self.templateItem);
    field("propContainer", self.propContainer, {.optional = true});
    field("currencyTypes", self.currencyTypes);
  }

 private:
  LabItem& TakeItem();
  void UpdateTimerButton() const;

  engine::Ref<engine::Object> buttonsContainer;  // its button moves there, behind the others
  engine::Ref<SelectTabButton> selectButton;
  engine::Ref<engine::Object> timer;
  engine::Ref<engine::ui::Label> timerText;
  engine::Ref<ScrollGradientChanger> list;
  engine::Ref<engine::ui::ScrollView> scroll;
  engine::Ref<LabItem> templateItem;
  engine::Ref<PropContainer> propContainer;
  std::vector<CurrencyType> currencyTypes;

  PropertyTabViewConfig view{.nameKey = "TAB_LABS"};
  Entity entity;
  std::vector<engine::Ref<LabItem>> items, spareItems;  // the former as they are shown
  engine::EventSource<ITabController&> selected;
  engine::Subscription clicks;
};

}  // namespace Tovaru::Game
