/*
 * Fills the hub's list of heroes. Init gathers the blueprints to show into units; the list then
 * asks for their count and binds each row by its index into that vector, where HeroRow::Show sets
 * portrait, texts and rarity colour.
 */
#include "game/hub/heroes_page.h"

namespace Tovaru::Game {

using Blueprints::BlueprintsConfig;

void HeroRow::Show(const Blueprints::UnitBlueprintData& unit, const Components::Description& description) {
  portrait->SetSprite(description.portrait);
  title->SetKey(description.title);
  rarity->SetKey(Components::GetLocalizationKey(unit.rarity));
  rarity->SetColor(Components::GetColor(unit.rarity));
  text->SetKey(description.description);
}

engine::Task<> HeroesPage::Init() {
  disp += OnBack().Subscribe([this] { GoBack(); });
  disp += close->OnClick().Subscribe([this] { GoBack(); });
  const auto* blueprints = DI::Get<Providers::Configs::IConfigsProvider>()->GetConfig<BlueprintsConfig>();
  // Emptied first, so that a second Init does not list the heroes twice.
  units.clear();
  for (const HeroData& hero : DI::Get<HeroesConfig>()->heroes) {
    // An unavailable hero, or one whose key has no blueprint, gets no row, so binding can
    // dereference units without a null check.
    const auto* unit = hero.isAvailable ? blueprints->GetUnitBlueprintDataById(hero.key) : nullptr;
    if (unit) units.push_back(unit);
  }
  list->SetSource({.count = [this] { return int32_t(units.size()); },
                   .bind =
                       [this, blueprints](engine::ui::ListRow& row) {
                         const auto& unit = *units[size_t(row.Index())];
                         row.Get<HeroRow>().Show(unit, blueprints->GetUnitDescriptionById(unit.id));
                       }});
  return UICanvas::Init();
}

}  // namespace Tovaru::Game
