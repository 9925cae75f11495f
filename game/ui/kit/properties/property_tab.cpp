/*
 * Fills a tab with rows for the open properties of its category and carries out their clicks.
 * `Init` releases the old bindings, binds rows anew and then subscribes to money, upgrades and
 * laboratories, which refresh either the buttons or the values. Rows are never destroyed here:
 * they are unbound, hidden and used again. Derived tabs supply the properties, manager and wallet,
 * and decide what a click buys.
 */
#include "game/ui/kit/properties/property_tab.h"

#include "engine/scene/templates.h"
#include "engine/ui/layout.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

void BasePropertyTabItem::Init(const PropertyTabViewConfig& config) {
  // Unbinds the rows first, because `UpdatePropertyItems` leaves bound rows as they are and would
  // keep the former properties.
  Dispose();
  tabConfig = &config;
  freeTutorUpgrade = false;
  if (header) header->SetKey(config.nameKey);
  if (scrollGradientChanger) scrollGradientChanger->Init();
  UpdatePropertyItems();
  UpdateState();

  disp += Wallet().OnCurrencyUpdated().Subscribe([this](CurrencyType) { UpdateState(); });
  // All rows, because an upgrade can move the offer for crystals from one to another.
  disp += PropertyUpgradeManager().OnUpgrade().Subscribe([this](IUpgradeProperty&) { UpdateState(); });
  if (const auto* labs = FindThe<ILabsUpgradeManager>())
    disableDisp += labs->OnUpgradeLab().Subscribe([this](const LabPropertyKey&) { UpdateValues(); });
}

void BasePropertyTabItem::Dispose() {
  disp.Clear();
  disableDisp.Clear();
  if (scrollGradientChanger) scrollGradientChanger->Dispose();
  for (const auto& item : propItems) {
    if (item) item->Dispose();
  }
}

void BasePropertyTabItem::UpdatePropertyItems() {
  const auto properties = PropertiesInfo();
  size_t place = 0;
  for (const UnitPropertyGroup& group :
       The<MetaState>().CategoriesInfo().OpenGroups(tabConfig->categoryKey)) {
    // Starts again in each group and skips properties that are not found, so the alternating row
    // colors begin alike in every group.
    int32_t index = 0;
    for (const UnitPropertyKey& key : group.properties) {
      const auto property = properties ? properties->GetProperty(key) : nullptr;
      if (!property) continue;
      UpgradePropertyItem& item = ItemAt(place++);
      if (!item.Initialized()) item.Init(key, property, PropertyUpgradeManager(), Wallet(), index);
      ++index;
    }
  }
  // Hides the rows left over when fewer properties are shown than before.
  for (const auto& item : propItems) item->GetObject().SetActive(item->Initialized());
}

// Places are asked for in order, so a new row is always appended right at `place`.
UpgradePropertyItem& BasePropertyTabItem::ItemAt(size_t place) {
  if (place < propItems.size()) return *propItems[place];
  engine::Object& row = engine::Copy(propTemplate->GetObject(), propParent.Get());
  row.SetName("Row");
  auto& item = row.Get<UpgradePropertyItem>();
  // Subscribed once, when the row is made, and kept in `bag` because `Dispose` clears `disp` while
  // the row lives on. The key is read at the click, so it follows a later binding.
  bag += item.OnUpgradeClick().Subscribe(
      [this, &item](Payment payment) { Upgrade(item.PropertyKey(), payment); });
  return *propItems.emplace_back(&item);
}

void BasePropertyTabItem::UpdateState() {
  for (const auto& item : propItems) item->UpdateViewState();
}

void BasePropertyTabItem::UpdateValues() const {
  for (const auto& item : propItems) item->UpdatePropertyValue();
}

bool BasePropertyTabItem::UpgradeByMoney(const UnitPropertyKey& key) {
  IPropertyUpgradeManager& upgrades = PropertyUpgradeManager();
  // Reading the flag also spends it, so one pointing of the tutorial covers one attempt. A free
  // level passes with an empty check and is given instead of bought.
  const bool isFree = std::exchange(freeTutorUpgrade, false);
  return BuyOrOffer(isFree ? PurchaseCheck() : upgrades.CheckUpgrade(key), "upgrade", [&] {
    isFree ? upgrades.GiveUpgrades(key, 1, tabConfig->name) : upgrades.Upgrade(key, tabConfig->name);
  });
}

UIButton* BasePropertyTabItem::GetTriggerTarget(TutorialTriggerKey key) {
  // Only the first row can be a target. An unbound one is left over from an earlier binding and
  // does not count.
  const bool hasRow = !propItems.empty() && propItems.front()->Initialized();
  UIButton* target = hasRow ? propItems.front()->GetTriggerTarget(key) : nullptr;
  freeTutorUpgrade = target && UpgradePropertyItem::IsFreeInTutorial(key);
  return target;
}

void BasePropertyTabItem::SetScrollPercent(float percent) const {
  The<engine::ui::Layouts>().FinishNow();  // it is a share of the rows' height
  scroll->SetNormalizedPosition({0, engine::Clamp01(percent)});
}

void ScrollToTop(engine::ui::ScrollView& scroll) {
  // Moves the content itself instead of setting a share of its height, and keeps its horizontal
  // place.
  engine::RectTransform& content = scroll.Content()->Rect();
  scroll.Stop();
  content.SetAnchoredPosition({content.AnchoredPosition().x, 0});
}

}  // namespace Tovaru::Game
