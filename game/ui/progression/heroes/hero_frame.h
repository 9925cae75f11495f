#pragma once
#include "engine/ui/label.h"
#include "game/ui/kit/basics/rarity_frame.h"

namespace Tovaru::Game {

// A hero's portrait in the colours of his rarity.
class HeroFrame final : public engine::Component {
 public:
  void Show(const Picture& picture, Components::Rarity rarity);
  void ShowClosed(const Picture& picture);  // only his outline
  void Release();                           // of the portrait, until it is shown again

  static void Fields(auto& self, auto& field) {
    field("portrait", self.portrait);
    field("background", self.frame.background);
    field("border", self.frame.border);
    field("tint", self.tint, {.optional = true});
    field("closedColor", self.closedColor);
  }

 private:
  engine::Task<> ShowPortrait(Picture picture);

  RarityFrame frame;
  engine::Ref<engine::ui::Image> portrait;
  engine::Ref<engine::ui::Image> tint;  // the border's colour, running into the background
  engine::Color closedColor;
  Picture shown;
};

// A level on a shield.
class LevelContainer final : public engine::Component {
 public:
  void UpdateViewLevel(int32_t level);

  static void Fields(auto& self, auto& field) { field("text", self.levelText); }

 private:
  engine::Ref<engine::ui::Label> levelText;
};

}  // namespace Tovaru::Game
