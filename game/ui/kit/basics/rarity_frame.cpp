/*
 * Looks up heroes in the blueprints for their rarity and portrait, and dresses a frame in the
 * colours of a rarity.
 */
#include "game/ui/kit/basics/rarity_frame.h"

#include "game/battle/combat/units/blueprints_config.h"
#include "game/core/asset_config.h"

namespace Tovaru::Game {

Components::Rarity RarityOfHero(const std::string& key) {
  const auto* unit = AssetConfig<Blueprints::BlueprintsConfig>().GetUnitBlueprintDataById(key);
  return unit ? unit->rarity : Components::Rarity::None;
}

void ShowPortrait(engine::ui::Image& image, const std::string& hero) {
  ShowPicture(image, AssetConfig<Blueprints::BlueprintsConfig>().GetUnitDescriptionById(hero).portrait)
      .Forget();
}

void RarityFrame::Show(Components::Rarity rarity) const {
  const RarityViewConfig& frames = GetUiConfig().rarityViewConfig;
  // The pictures are the same for any rarity; only the colours below tell them apart.
  ShowPicture(*background, frames.background).Forget();
  ShowPicture(*border, frames.border).Forget();
  // A rarity without an entry leaves the colours of the last use in place.
  if (const RarityViewItem* look = frames.GetRarityViewItem(rarity)) {
    background->SetColor(look->backgroundColor);
    border->SetColor(look->borderColor);
  }
}

}  // namespace Tovaru::Game
