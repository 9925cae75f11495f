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
  void SetIcon(const Picture& picture) { ShowPicture(*icon, picture).Forget(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("titleText", self.titleText);
    field("icon", self.icon, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> titleText;
  engine::Ref<engine::ui::Image> icon;
};

}  // namespace Tovaru::Game
