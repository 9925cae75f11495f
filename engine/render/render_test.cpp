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
  const auto place = [&](int i) { return atlas.Place(Pixels(10 + i * 7 % 40, 10 + i * 5 % 30)); };
  for (int i = 0; i < 60; ++i) regions.push_back(place(i));
  const size_t pages = atlas.CountPages();
  for (int i = 0; i < 5000; ++i) {
    Region& region = regions[size_t(i * i) % 60];
    atlas.Free(region);
    region = place(i * 11);
  }
  for (size_t i = 0; i < regions.size(); ++i) {
    for (size_t j = 0; j < i; ++j) {
      const Region &a = regions[i], &b = regions[j];
      const bool apart = a.texture != b.texture || a.x >= b.x + b.width || b.x >= a.x + a.width ||
                         a.y >= b.y + b.height || b.y >= a.y + a.height;
      ASSERT_TRUE(apart) << i << " and " << j;
    }
  }
  EXPECT_LE(atlas.CountPages(), pages + 1);
  for (const Region& region : regions) atlas.Free(region);
  atlas.Place(Pixels(250, 250));
  EXPECT_LE(atlas.CountPages(), pages + 1);
}

TEST(Atlas, NeighboursThatWentMakeRoomForSomethingWider) {
  Atlas atlas(128);
  std::vector<Region> regions;
  for (int i = 0; i < 144; ++i) regions.push_back(atlas.Place(Pixels(9, 9)));
  ASSERT_EQ(atlas.CountPages(), 1u);
  for (int i : {13, 15, 14}) atlas.Free(regions[size_t(i)]);
  const Region wide = atlas.Place(Pixels(29, 9));
  EXPECT_EQ(atlas.CountPages(), 1u);
  EXPECT_EQ(wide.x, regions[13].x);
  EXPECT_EQ(wide.y, regions[13].y);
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
  EXPECT_EQ(At(50, 50), 0xFFFF0000u);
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

TEST_F(DrawTest, LargePicturesBeyondTheEdgesAreDrawnWhole) {
  The<Window>().Resize(600, 900);
  Pixels pixels(1024, 1024);
  for (int y = 0; y < 1024; ++y) {
    for (int x = 0; x < 1024; ++x) pixels.At(x, y) = 0xFF000000u | uint32_t(x / 4) | uint32_t(y / 4) << 8;
  }
  const auto texture = std::make_shared<Texture>(std::move(pixels));
  list.AddQuad(texture, {},
               {{{{-100, 1900}, ~0u, {0, 1}},
                 {{-100, -100}, ~0u, {0, 0}},
                 {{1900, -100}, ~0u, {1, 0}},
                 {{1900, 1900}, ~0u, {1, 1}}}});
  window.Draw(list);
  const Pixels shown = window.Screenshot();
  for (int y = 0; y < 900; y += 7) {
    for (int x = 0; x < 600; x += 7) {
      ASSERT_NEAR(double(shown.At(x, y) & 255), (x + 100) * 0.128, 1.5) << x << " " << y;
      ASSERT_NEAR(double(shown.At(x, y) >> 8 & 255), (y + 100) * 0.128, 1.5) << x << " " << y;
    }
  }
}

}  // namespace
}  // namespace engine
