/*
 * Shows what a skin adds to the unit's properties. KnownBonusesOf pairs each bonus with its
 * property from the config, and the container makes a row from each pair and then follows skin
 * changes to show whether the bonuses are in force.
 */
#include "game/ui/hub/skins/skin_bonuses.h"

#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

std::vector<KnownSkinBonus> KnownBonusesOf(const CastleSkinItemViewModel& skin) {
  const auto* properties = The<Providers::Configs::IConfigsProvider>().GetConfig<UnitPropertiesConfig>();
  std::vector<KnownSkinBonus> known;
  for (const SkinBonus& bonus : skin.GetUpgradePercent()) {
    // Without the config no property is found, so each bonus is logged and the list stays empty.
    if (const UnitPropertyView* property = properties ? properties->GetProperty(bonus.property) : nullptr) {
      known.push_back({property, bonus.percent});
    } else {
      DebugUtils::Warning(
          "SkinUpgradeContainer",
          "The skin " + skin.CommandId() + " raises the unknown property " + bonus.property.Text());
    }
  }
  return known;
}

void SkinUpgradeItem::Show(const KnownSkinBonus& bonus) const {
  if (propertyIcon) propertyIcon->SetIcon(bonus.property->icon).Forget();
  if (propertyText) propertyText->SetKey(bonus.property->NameKey());
  if (valueText) valueText->SetText("+" + Utils::AmountUtils::ToPrettyString(bonus.percent) + "%");
}

void SkinUpgradeContainer::Init(std::shared_ptr<const CastleSkinItemViewModel> model) {
  const std::vector<KnownSkinBonus> bonuses = KnownBonusesOf(*model);
  // Init may run again for another skin, so the old rows go first.
  rows.Clear();
  for (const KnownSkinBonus& bonus : bonuses) rows.Add().Show(bonus);
  GetObject().SetActive(!bonuses.empty());
  // The lambda shares ownership of the model, which keeps it alive as long as the subscription. It
  // takes any arguments, so the event and the direct call below can both use it.
  const auto showUse = [this, model](const auto&...) {
    looks.Show(model->IsSelected() ? SkinUseState::Select : SkinUseState::NotSelect);
  };
  changes = The<UnitSkinManager>().OnUpdateSkin().Subscribe(showUse);
  showUse();
}

}  // namespace Tovaru::Game
