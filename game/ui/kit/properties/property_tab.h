#pragma once
#include "game/ui/kit/properties/property_item.h"
#include "game/ui/kit/widgets/scroll_gradients.h"

namespace Tovaru::Game {

void ScrollToTop(engine::ui::ScrollView& scroll);  // also before its content is laid out

// The content of one tab: a row for each property that the player has opened in its category. The hub and the
// battle each have their kind, which says whose properties these are and what buying one means.
class BasePropertyTabItem : public engine::Component, public ITutorialTarget {
 public:
  virtual void Init(const PropertyTabViewConfig& config);  // binds the rows that it has anew
  virtual void Disable() { disableDisp.Clear(); }          // its screen hides
  void Dispose();

  virtual bool IsAvailable() const { return true; }  // if not, neither it nor its button is shown
  const engine::Observable<int32_t>& Counter() const { return counter; }  // for the badge of its button
  void UpdateValues() const;                                    // after a change of cards or laboratories
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;  // may make the next upgrade free

  float ScrollPercent() const { return scroll->NormalizedPosition().y; }  // 1 at the top
  void SetScrollPercent(float percent) const;
  void ResetScrollPosition() const { ScrollToTop(*scroll); }

  static void Fields(auto& self, auto& field) {
    field("scroll", self.scroll);
    field("rows", self.propParent);
    field("rowTemplate", self.propTemplate, {.optional = true});
    field("header", self.header, {.optional = true});
    field("fades", self.scrollGradientChanger, {.optional = true});
  }

 protected:
  using Payment = UpgradePropertyItem::Payment;

  virtual std::shared_ptr<IPropertiesInfo> PropertiesInfo() const = 0;  // or none
  virtual IPropertyUpgradeManager& PropertyUpgradeManager() const = 0;
  virtual const BaseCurrencyManager& Wallet() const = 0;
  virtual void Upgrade(const UnitPropertyKey& key, Payment payment) = 0;
  virtual void UpdateState();  // the looks of the buttons, and the counter

  bool UpgradeByMoney(const UnitPropertyKey& key);  // one level; free when the tutorial has pointed here
  void UpdatePropertyItems();                       // adds the rows of groups that have been opened
  const PropertyTabViewConfig& TabConfig() const { return *tabConfig; }

  engine::Ref<engine::Object> propParent;
  std::vector<engine::Ref<UpgradePropertyItem>> propItems;  // those that are not bound are hidden
  engine::Property<int32_t> counter{0};
  engine::Bag disp;         // until it is disposed
  engine::Bag disableDisp;  // until its screen hides

 private:
  UpgradePropertyItem& ItemAt(size_t place);

  engine::Ref<engine::ui::ScrollView> scroll;
  engine::Ref<UpgradePropertyItem> propTemplate;
  engine::Ref<engine::ui::Label> header;
  engine::Ref<ScrollGradientChanger> scrollGradientChanger;
  const PropertyTabViewConfig* tabConfig = nullptr;
  bool freeTutorUpgrade = false;
};

}  // namespace Tovaru::Game
