#pragma once
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameServer {

// The avatar of a player, or the crest of a clan, in the image on its object.
class PredefinedIconView final : public GameCore::AddressableSpriteView {
 public:
  // Without either it shows nothing.
  void SetIcon(std::optional<GameCore::Icon> icon, const GameCore::PredefinedIconsContainer* container);
  void ClearIcon() { SetIcon({}, nullptr); }
  engine::Color Color() const { return Image().GetColor(); }
  void SetColor(engine::Color color) { Image().SetColor(color); }
  const engine::Asset<engine::Sprite>& GetIcon() const { return Image().GetSprite(); }

  static void Fields(auto& self, auto& field) {
    AddressableSpriteView::Fields(self, field);
    field("useBigIcon", self.useBigIcon);
  }

 private:
  bool useBigIcon = false;
};

}  // namespace Tovaru::GameServer
