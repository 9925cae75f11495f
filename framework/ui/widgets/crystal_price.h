#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "foundation/base/keys.h"

namespace Tovaru::GameCore {

// What a button asks for, in crystals. While the player has less, it looks like any price that is too dear.
class CrystalPrice final : public engine::Component {
 public:
  void Show(double amount);

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override { changes.End(); }

  static void Fields(auto& self, auto& field) {
    field("face", self.face);
    field("text", self.text);
    field("tooDearFace", self.tooDearFace, {.required = true});
    field("tooDearColor", self.tooDearColor, {.required = true});
  }

 private:
  void UpdateLook();

  engine::Ref<engine::ui::Image> face;
  engine::Ref<engine::ui::Label> text;
  engine::Asset<engine::Sprite> ownFace, tooDearFace;
  engine::Color ownColor, tooDearColor;
  double price = 0;
  engine::Subscription changes;
};

}  // namespace Tovaru::GameCore
