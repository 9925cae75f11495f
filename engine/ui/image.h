#pragma once
#include "engine/ui/layout.h"

namespace engine::ui {

// A picture: stretched in nine parts when it has borders, filled up to a share for bars.
class Image final : public Graphic, public ILayoutSize {
 public:
  const Asset<Sprite>& GetSprite() const { return sprite; }
  void SetSprite(Asset<Sprite> next);
  void SetSprite(const std::string& name);  // one that is loaded or small; large ones are awaited before
  void UseNativeSize();
  float Fill() const { return fill; }
  void SetFill(float share) { fill = share; }

  void Draw(const DrawState& state) override;
  // That of its picture; of one with borders, what they need.
  LayoutSize WantedSize(Axis axis) const override;

  static void Fields(auto& self, auto& field) {
    Graphic::Fields(self, field);
    field("sprite", self.sprite);
    field("keepShape", self.keepShape);
    field("tiled", self.tiled);
    field("fillSide", self.fillSide);
    field("fill", self.fill, {.min = 0, .max = 1});
  }

 private:
  void DrawTiles(const DrawState& state, const Affine& toTarget) const;

  Asset<Sprite> sprite;    // none: a plain area of its colour
  bool keepShape = false;  // as large as fits, without stretching
  bool tiled = false;      // repeated at its own size, from the upper left corner
  FillSide fillSide = FillSide::All;
  float fill = 1;
};

}  // namespace engine::ui

namespace engine {
inline NameTable<FillSide> EnumNames(FillSide) {
  return {{"all", FillSide::All},
          {"left", FillSide::FromLeft},
          {"right", FillSide::FromRight},
          {"bottom", FillSide::FromBottom},
          {"top", FillSide::FromTop}};
}
}  // namespace engine
