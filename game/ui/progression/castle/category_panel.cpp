/*
 * Fills the panel that offers a category's next group with its name, number of properties, price
 * and one placeholder for each property.
 */
#include "game/ui/progression/castle/category_panel.h"

#include "engine/scene/templates.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

void UpgradeCategoryContainer::UpdateInfo(const UnitPropertyGroup& group, const PurchaseCheck& check) {
  upgradeText->SetKey(group.Name());
  statsCountText->SetKey("CASTLE_PLURAL_STATS", int32_t(group.properties.size()));
  ShowPlaceholders(group.properties.size());
  upgradeButton->SetCurrency(check.price.currency);
  upgradeButton->SetPrice(check.price.value);
  upgradeButton->SetActive(bool(check));
}

// Copies are made only when there are too few, and are reused afterwards: a count of 5 followed by
// 3 keeps five and hides the last two.
void UpgradeCategoryContainer::ShowPlaceholders(size_t count) {
  while (emptyStats.size() < count) {
    engine::Object& mark = engine::Copy(*emptyStatTemplate, emptyStatTemplate->Parent());
    mark.SetName("EmptyStat");
    mark.SetSiblingIndex(emptyStatTemplate->SiblingIndex());
    emptyStats.emplace_back(&mark);
  }
  for (size_t i = 0; i < emptyStats.size(); ++i) emptyStats[i]->SetActive(i < count);
}

}  // namespace Tovaru::Game
