/*
 * Fills a tab's header with an icon and an optional title, which comes either from a localization
 * key or as ready text.
 */
#pragma once
#include "engine/ui/label.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

// The header of a tab of upgrades or researches.
class PropContainer final : public engine::Component {
 public:
  void SetData(const PropertyTabViewConfig& tab) {
    SetIcon(tab.icon);
    if (titleText) titleText->SetKey(tab.nameKey.Text());
  }
  void SetText(std::string text) {
    if (titleText) titleText->SetText(std::move(text));
  }
  // Nobody waits for the picture's task, so the caller goes on whether or not the icon is there
  // yet.
  void SetIcon(const Picture& picture) { ShowPicture(*icon, picture).Forget(); }

  static void Fields(auto& self, auto& field) {
    field("titleText", self.titleText, {.optional = true});
    field("icon", self.icon);
  }

 private:
  engine::Ref<engine::ui::Label> titleText;
  engine::Ref<engine::ui::Image> icon;
};

}  // namespace Tovaru::Game
