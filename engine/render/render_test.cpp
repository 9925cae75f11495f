#include <gtest/gtest.h>

#include "engine/core/context.h"
#include "engine/data/content.h"
#include "engine/render/sprite.h"
#include "engine/render/window.h"

namespace engine {
namespace {

TEST(Atlas, PicturesNeverOverlapAndPlacesAreUsedAgain) {
  Atlas atlas(256);
  std::vector<Region> regions;
  for (int i = 0; i < 60; ++i) regions.push_back(atlas.Place(Pixels(10 + i * 7 % 40, 10 + i * 5 % 30)));
  for (size_t i = 0; i < regions.size(); ++i) {
    for (size_t j = 0; j < i; ++j) {
      const Region &a = regions[i], &b = regions[j];
      const bool apart = a.texture != b.texture || a.x >= b.x + b.width || b.x >= a.x + a.width ||
                         a.y >= b.y + b.height || b.y >= a.y + a.height;
      ASSERT_TRUE(apart) << i << " and " << j;
    }
  }
  const size_t pages = atlas.CountPages();
  for (int i = 0; i < 500; ++i) {
    atlas.Free(regions[5]);
    regions[5] = atlas.Place(Pixels(regions[5].width, regions[5].height));
  }
  EXPECT_EQ(atlas.CountPages(), pages);
}

struct DrawTest : testing::Test {
  Context context;
  Window& window = The<Window>();
  DrawList list;
  DrawTest() { window.Open({100, 100}); }
  // The sprite's own corner colours make every part of it recognisable.
  static Sprite Corners() {
    Sprite sprite;
    Pixels pixels(12, 12);
    for (int y = 0; y < 12; ++y) {
      for (int x = 0; x < 12; ++x) pixels.At(x, y) = x < 4 ? 0xFF0000FF : x >= 8 ? 0xFF00FF00 : 0xFFFF0000;
    }
    sprite.region = {std::make_shared<Texture>(pixels), 0, 0, 12, 12};
    sprite.size = {12, 12};
    sprite.borders = {4, 4, 4, 4};
    return sprite;
  }
  uint32_t At(int x, int y) { return window.Screenshot().At(x, y); }
};

TEST_F(DrawTest, NinePartsKeepTheirBorders) {
  const Sprite sprite = Corners();
  const Affine flip{1, 0, 0, -1, 0, 100};
  DrawSprite(list, sprite, {10, 10, 80, 80}, flip, {});
  window.Draw(list);
  EXPECT_EQ(At(12, 50), 0xFF0000FFu);
  EXPECT_EQ(At(16, 50), 0xFFFF0000u);
  EXPECT_EQ(At(84, 50), 0xFFFF0000u);
  EXPECT_EQ(At(88, 50), 0xFF00FF00u);
  EXPECT_EQ(At(5, 50), 0xFF000000u);
}

TEST_F(DrawTest, FillClipToneAndResize) {
  const Sprite sprite = Corners();
  const Affine flip{1, 0, 0, -1, 0, 100};
  SpriteLook look;
  look.fillSide = FillSide::FromLeft;
  look.fill = 0.5f;
  look.material.tone = Tone::White;
  for (int round = 0; round < 2; ++round) {
    list.Clear();
    list.PushClip({0, 0, 100, 50});
    DrawSprite(list, sprite, {10, 10, 80, 80}, flip, look);
    list.PopClip();
    window.Draw(list);
    EXPECT_EQ(At(45, 40), 0xFFFFFFFFu);
    EXPECT_EQ(At(55, 40), 0xFF000000u);
    EXPECT_EQ(At(45, 60), 0xFF000000u);
    window.Resize(120, 100);  // textures come along to the new device
  }
}

}  // namespace
}  // namespace engine
