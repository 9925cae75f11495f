/*
 * Fills the page that presents the available heroes. Init gathers their blueprints into units and
 * gives the list a count and a bind callback; the list then asks for rows by index, and
 * HeroRow::Show fills each one.
 */
#include "game/ui/progression/heroes/heroes_page.h"

#include "engine/tween/tween.h"
#include "game/battle/combat/units/looks.h"
#include "game/core/configs/units_view_config.h"

namespace Tovaru::Game {

using Blueprints::BlueprintsConfig;

void HeroRow::Show(const Blueprints::UnitBlueprintData& unit, const Components::Description& description,
                   int32_t place) {
  const auto* looks = LazyInject<Providers::Configs::IConfigsProvider>()->GetConfig<UnitsViewConfig>();
  const RigData& look = Needed(looks->FindRig(Components::DefaultRigIdOf(unit)));
  figure->SetSkeleton(engine::The<engine::Assets<engine::skeletal::SkeletonData>>().LoadNow(look.frontAsset));
  figure->State().Play(0, "idle_1", true);
  // Comes after Play, because it moves the animation just begun: row 0 starts at 0 seconds, row 3
  // at 2.1.
  figure->Advance(0.7f * float(place));  // so that they don't breathe in step
  title->SetKey(description.title);
  rarity->SetKey(Components::GetLocalizationKey(unit.rarity));
  rarity->SetColor(Components::GetColor(unit.rarity));
  text->SetKey(description.description);
}

engine::Task<> HeroesPage::Init() {
  co_await UICanvas::Init();
  disp += OnBack().Subscribe([this] { GoBack(); });
  disp += close->OnClick().Subscribe([this] { GoBack(); });
  const auto* blueprints = DI::Get<Providers::Configs::IConfigsProvider>()->GetConfig<BlueprintsConfig>();
  units.clear();
  for (const HeroData& hero : DI::Get<HeroesConfig>()->heroes) {
    // Heroes who are unavailable or have no blueprint are left out, so a row's index counts in
    // units and not in the configuration.
    const auto* unit = hero.isAvailable ? blueprints->GetUnitBlueprintDataById(hero.key) : nullptr;
    if (unit) units.push_back(unit);
  }
  list->SetSource({.count = [this] { return int32_t(units.size()); },
                   .bind =
                       [this, blueprints](engine::ui::ListRow& row) {
                         const auto& unit = *units[size_t(row.Index())];
                         row.Get<HeroRow>().Show(unit, blueprints->GetUnitDescriptionById(unit.id),
                                                 row.Index());
                       }});
  // The panel grows from 0.9 to full size in 0.2 seconds, going slightly past it on the way. Real
  // time keeps this moving while game time is stopped.
  panel->SetScale({0.9f, 0.9f, 1});
  engine::Tween::Scale(*panel, 1, 0.2f).SetEase(engine::Ease::OutBack).SetRealTime();
}

}  // namespace Tovaru::Game
