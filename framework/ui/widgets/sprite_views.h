#pragma once
#include "engine/ui/image.h"
#include "foundation/assets/icons.h"
#include "framework/ui/widgets/sprite_request.h"

namespace Tovaru::GameCore {

// Marks the image on its object, and hands it out.
class TQImage : public engine::Component {
 public:
  engine::ui::Image& Image() const { return GetObject().Get<engine::ui::Image>(); }
};

// Shows a picture that has yet to be loaded, and holds it for as long as it is shown. Without a picture it
// shows nothing.
class AddressableSpriteView : public TQImage {
 public:
  // Done when it is shown or given up.
  engine::Task<> SetSprite(const AddressableSprites::AddressableSprite& sprite);
  void Clear();
  engine::ui::AspectFitter* Fitter() const { return GetObject().Find<engine::ui::AspectFitter>(); }
  static bool IsActiveLoading();  // of any view
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("presetImageTransparency", self.presetImageTransparency);
    field("setNativeSize", self.setNativeSize);
  }

 private:
  void Show(SpriteRequest::Sprite sprite);
  bool presetImageTransparency = false;  // clear while it loads, then as opaque as it was made
  bool setNativeSize = false;
  std::optional<float> defaultAlpha;
  SpriteRequest request;
};

// Loads one picture by itself.
class AutoAddressableSingleSpriteView final : public AddressableSpriteView {
 public:
  void OnStarted() override { SetSprite(singleSprite).Forget(); }

  static void Fields(auto& self, auto& field) {
    AddressableSpriteView::Fields(self, field);
    field("singleSprite", self.singleSprite, {.required = true});
  }

 private:
  AddressableSprites::AddressableSprite singleSprite;
};

// Shows the small or the big picture of a pack.
class SpritePackView final : public AddressableSpriteView {
 public:
  void SetSpritePack(const SpritePack* pack);  // none empties it

  static void Fields(auto& self, auto& field) {
    AddressableSpriteView::Fields(self, field);
    field("bigImage", self.bigImage);
  }

 private:
  bool bigImage = false;
};

// Progress as a row of notches, the reached ones first.
class NotchProgressView final : public engine::Component {
 public:
  void UpdateNotches(int32_t totalNotches, int32_t activeNotches);

  static void Fields(auto& self, auto& field) {
    field("itemTemplate", self.itemTemplate);
    field("activeSprite", self.activeSprite, {.required = true});
    field("inactiveSprite", self.inactiveSprite, {.required = true});
  }

 private:
  using Notches = std::vector<engine::Ref<engine::Object>>;  // those that are not needed are switched off
  void ShowNotches(Notches& notches, int32_t count, const AddressableSprites::AddressableSprite& sprite);

  engine::Ref<AddressableSpriteView> itemTemplate;
  AddressableSprites::AddressableSprite activeSprite, inactiveSprite;
  Notches active, inactive;
};

}  // namespace Tovaru::GameCore
