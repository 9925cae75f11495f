#pragma once
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

Components::Rarity RarityOfHero(const std::string& key);  // None for one without a unit
void ShowPortrait(engine::ui::Image& image, const std::string& hero);

// The two pictures around a portrait, in the colours of a rarity.
struct RarityFrame {
  engine::Ref<engine::ui::Image> background, border;

  void Show(Components::Rarity rarity) const;
  void Show(const std::string& hero) const { Show(RarityOfHero(hero)); }
};

}  // namespace Tovaru::Game
