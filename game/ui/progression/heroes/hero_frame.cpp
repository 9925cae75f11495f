#include "game/ui/progression/heroes/hero_frame.h"

#include "foundation/base/amounts.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/ui/kit/basics/asset_config.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

Components::Rarity RarityOfHero(const std::string& key) {
  const auto* unit = AssetConfig<Blueprints::BlueprintsConfig>().GetUnitBlueprintDataById(key);
  return unit ? unit->rarity : Components::Rarity::None;
}

void HeroFrame::Show(const Picture& picture, Components::Rarity rarity) {
  const RarityViewConfig& frames = GetUiConfig().rarityViewConfig;
  ShowPicture(*background, frames.background).Forget();
  ShowPicture(*border, frames.border).Forget();
  if (const RarityViewItem* look = frames.GetRarityViewItem(rarity)) {
    background->SetColor(look->backgroundColor);
    border->SetColor(look->borderColor);
    if (tint) tint->SetColor(look->borderColor);
  }
  portrait->SetMaterial({});
  portrait->SetColor({1, 1, 1, 1});
  if (picture != shown) ShowPortrait(picture).Forget();
}

void HeroFrame::ShowClosed(const Picture& picture) {
  Show(picture, Components::Rarity::None);
  portrait->SetMaterial({.tone = engine::Tone::White});
  portrait->SetColor(closedColor);
}

engine::Task<> HeroFrame::ShowPortrait(Picture picture) {
  const engine::Ref<HeroFrame> self = this;
  Release();
  shown = picture;
  co_await ShowPicture(*portrait, picture);
  if (self) SetShown(portrait, bool(portrait->GetSprite()));
}

void HeroFrame::Release() {
  shown = {};
  ShowPicture(*portrait, shown).Forget();  // calls off the one that is on its way
  portrait->SetSprite(engine::Asset<engine::Sprite>());
  SetShown(portrait, false);
}

void LevelContainer::UpdateViewLevel(int32_t level) {
  levelText->SetText(Utils::AmountUtils::ToPrettyString(level));
}

}  // namespace Tovaru::Game
