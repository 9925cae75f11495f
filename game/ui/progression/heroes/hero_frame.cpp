/*
 * Draws a hero's portrait inside a rarity frame and remembers the picture it was last asked for,
 * so a repeated Show renews the colours without loading again. A new picture first clears the old
 * one, and the portrait stays hidden until loading has brought a sprite.
 */
#include "game/ui/progression/heroes/hero_frame.h"

#include "foundation/base/amounts.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void HeroFrame::Show(const Picture& picture, Components::Rarity rarity) {
  frame.Show(rarity);
  if (tint) tint->SetColor(frame.border->GetColor());
  // Undoes the white tone and flat colour that ShowClosed leaves behind; ShowClosed therefore sets
  // them after its call to Show.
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
  // The frame may be destroyed during the wait, so this reference is tested before the portrait is
  // touched again.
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
