#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

Components::Rarity RarityOfHero(const std::string& key);  // None for one without a unit

// A hero's portrait in the colours of his rarity.
class HeroFrame final : public engine::Component {
 public:
  void Show(const Picture& picture, Components::Rarity rarity);
  void ShowClosed(const Picture& picture);  // only his outline
  void Release();                           // of the portrait, until it is shown again

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("portrait", self.portrait, {.required = true});
    field("background", self.background, {.required = true});
    field("border", self.border, {.required = true});
    field("tint", self.tint);
    field("closedColor", self.closedColor);
  }

 private:
  engine::Task<> ShowPortrait(Picture picture);

  engine::Ref<engine::ui::Image> portrait, background, border;
  engine::Ref<engine::ui::Image> tint;  // the border's colour, running into the background
  engine::Color closedColor;
  Picture shown;
};

// A level on a shield.
class LevelContainer final : public engine::Component {
 public:
  void UpdateViewLevel(int32_t level);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("text", self.levelText, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> levelText;
};

}  // namespace Tovaru::Game
