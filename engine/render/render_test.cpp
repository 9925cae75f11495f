/*
 * Checks drawing from the packing of pictures into atlas pages up to finished pixels. DrawTest
 * opens a window, has it draw a DrawList and reads colours back from a screenshot. PaintingTest
 * does without a window: its Painting keeps the picture from one list to the next, and after each
 * Paint the result must equal, pixel by pixel, what Whole makes from nothing with the same list.
 */
#include <gtest/gtest.h>

#include "engine/core/context.h"
#include "engine/core/random.h"
#include "engine/data/content.h"
#include "engine/render/painter.h"
#include "engine/render/rasteriser.h"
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
    // i * i % 60 takes only 12 values, such as 0, 1, 4 and 9, so those places are freed and filled
    // with other sizes over and over, while the other 48 pictures stay and must not be overlapped.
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
  // No picture was narrower or lower than 10 pixels, so 250 of 256 fit only on a page that is new
  // or wholly empty again.
  atlas.Place(Pixels(250, 250));
  EXPECT_LE(atlas.CountPages(), pages + 1);
}

TEST(Atlas, NeighboursThatWentMakeRoomForSomethingWider) {
  Atlas atlas(128);
  std::vector<Region> regions;
  // Pictures of 9 with a pixel between them go 12 to a row of 128, and 12 rows fill the page: the
  // 8 pixels left over are too few for another.
  for (int i = 0; i < 144; ++i) regions.push_back(atlas.Place(Pixels(9, 9)));
  ASSERT_EQ(atlas.CountPages(), 1u);
  // The middle one goes last, so it has to join free room on both its sides. The wide picture then
  // needs all of it: 29 is three times 9 and the two pixels between.
  for (int i : {13, 15, 14}) atlas.Free(regions[size_t(i)]);
  const Region wide = atlas.Place(Pixels(29, 9));
  EXPECT_EQ(atlas.CountPages(), 1u);
  EXPECT_EQ(wide.x, regions[13].x);
  EXPECT_EQ(wide.y, regions[13].y);
}

TEST(Pixels, ADrawingOfAnUnbearableSizeIsRefused) {
  EXPECT_EQ(Rasterise(R"(<svg width="20" height="10"></svg>)", 2).width, 40);
  EXPECT_THROW(Rasterise(R"(<svg width="30000" height="30000"></svg>)", 1), std::runtime_error);
}

TEST(Pixels, ADrawingWhoseDashesWouldBeCountedForEverIsRefused) {
  // The picture is only 9 by 9, so its size cannot be the reason for refusal: the line is about
  // 8.9 billion units long, with dashes of 1.
  const char* line =
      R"(<svg width="9" height="9"><path stroke="#000" stroke-dasharray="1" d="M9e7 0H9e9"/></svg>)";
  EXPECT_THROW(Rasterise(line, 1), std::runtime_error);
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
  // The borders keep their 4 pixels: the left one is 10 to 14, the middle 14 to 86, the right one
  // 86 to 90.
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
    // The half fill ends at x = 50 and the clip at row 50, so the first point lies within both,
    // the second is past the fill and the third past the clip.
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
      // 2000 pixels show 1024 texels, and the colour rises by one every four texels: 1024 / 2000 /
      // 4 = 0.128 a pixel. At x = 400 that is 500 * 0.128 = 64.
      ASSERT_NEAR(double(shown.At(x, y) & 255), (x + 100) * 0.128, 1.5) << x << " " << y;
      ASSERT_NEAR(double(shown.At(x, y) >> 8 & 255), (y + 100) * 0.128, 1.5) << x << " " << y;
    }
  }
}

struct PaintingTest : testing::Test {
  static constexpr int kWidth = 200, kHeight = 150;  // the last tiles are cut off
  struct Piece {
    std::shared_ptr<Texture> texture;
    Material material;
    Rect clip{0, 0, kWidth, kHeight};
    std::array<Vertex, 4> corners;
  };
  static Pixels Same(uint32_t color, int side = 40) {
    Pixels pixels(side, side);
    std::ranges::fill(pixels.data, color);
    return pixels;
  }
  static Piece Upright(const Rect& area, std::shared_ptr<Texture> texture, uint32_t color = ~0u) {
    const Vec2 low = area.Low(), high = area.High();
    return {.texture = std::move(texture),
            .corners = {{{{low.x, high.y}, color, {0, 1}},
                         {low, color, {0, 0}},
                         {{high.x, low.y}, color, {1, 0}},
                         {high, color, {1, 1}}}}};
  }
  void Paint() {
    DrawList list;
    for (const Piece& piece : pieces) {
      list.PushClip(piece.clip);
      list.AddQuad(piece.texture, piece.material, piece.corners);
      list.PopClip();
    }
    painting.Paint(list);
    // A failed ASSERT leaves only this method, so a caller that wants to stop has to ask
    // HasFatalFailure.
    ASSERT_EQ(painting.Picture().data, Whole(list).data);
  }
  // One shape over the other, also what nobody will see.
  static Pixels Whole(const DrawList& list) {
    const PixelArea all{0, 0, kWidth, kHeight};
    Pixels picture(kWidth, kHeight);
    std::ranges::fill(picture.data, 0xFF000000);
    spans::Brush brush;
    for (const DrawList::Batch& batch : list.Batches()) {
      std::span indices = std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount);
      while (indices.size() >= 3) {
        const Shape shape(batch, &list.Vertices()[batch.firstVertex], indices, all);
        if (!shape.area.IsEmpty()) shape.Paint(brush, all, picture);
        // A rectangle uses up both its triangles, six indices; anything else goes one triangle at
        // a time.
        indices = indices.subspan(shape.isRectangle ? 6 : 3);
      }
    }
    return picture;
  }

  Context context;
  Painting painting{kWidth, kHeight};
  std::vector<Piece> pieces;
};

TEST_F(PaintingTest, WhateverChangesThePictureIsThatOfPaintingItWhole) {
  Random random(1);
  // Range leaves out its upper end, so four times its result reaches 0xFFFFFFFC at most and does
  // not overflow. About half of the colours are then made opaque.
  auto color = [&] { return uint32_t(random.Range(0, 1 << 30)) * 4 | (random.Chance(0.5) ? 0xFF000000 : 0); };
  auto place = [&] { return Vec2{random.Range(-50.0f, 250.0f), random.Range(-50.0f, 200.0f)}; };
  auto area = [&] { return Rect::Between({}, place()); };
  // Each is one kind of change that the painting has to notice: shape, texture, contents of a
  // texture, corners, clip, material or order. The square written into a texture is 10 wide and
  // starts at 29 at most, so it stays within the 40 pixels.
  const std::function<void(Piece&)> changes[] = {
      [&](Piece& piece) {
        piece = Upright({place().x, place().y, 120, 90}, piece.texture, color());
      },
      [&](Piece& piece) { piece.texture = std::make_shared<Texture>(Same(color())); },
      [&](Piece& piece) { piece.texture->Write(random.Range(0, 30), 7, Same(color(), 10)); },
      [&](Piece& piece) { piece.corners[size_t(random.Range(0, 4))].position = place(); },
      [&](Piece& piece) { piece.corners[size_t(random.Range(0, 4))].color = color(); },
      [&](Piece& piece) { piece.corners[size_t(random.Range(0, 4))].uv.x = random.Value(); },
      [&](Piece& piece) { piece.clip = area(); },
      [&](Piece& piece) { piece.material.tone = Tone(random.Range(0, 3)); },
      [&](Piece& piece) { piece.material.blend = Blend(random.Range(0, 2)); },
      [&](Piece& piece) { std::swap(piece, pieces.front()); },
  };
  for (int i = 0; i < 12; ++i) pieces.push_back(Upright({}, std::make_shared<Texture>(Same(color()))));
  for (int round = 0; round < 300; ++round) {
    const auto change = size_t(random.Range(0, int32_t(std::size(changes))));
    changes[change](pieces[size_t(random.Range(0, int32_t(pieces.size())))]);
    Paint();
    ASSERT_FALSE(HasFatalFailure()) << "after change " << change << " in round " << round;
  }
}

TEST_F(PaintingTest, OnlyWhatComesOutDifferentlyIsPainted) {
  const auto ground = std::make_shared<Texture>(Same(0xFF00FF00));
  pieces = {Upright({10, 10, 20, 20}, nullptr)};
  // Twelve opaque squares cover the whole 200 by 150, above the first piece and below the last.
  for (float y = 0; y < kHeight; y += 50) {
    for (float x = 0; x < kWidth; x += 50) pieces.push_back(Upright({x, y, 50, 50}, ground));
  }
  pieces.push_back(Upright({100, 70, 20, 20}, nullptr, 0x80FFFFFF));
  Paint();
  EXPECT_FALSE(painting.Changes().empty());
  Paint();
  EXPECT_TRUE(painting.Changes().empty());
  pieces.front().corners[0].color = 0;
  Paint();
  EXPECT_TRUE(painting.Changes().empty()) << "The ground hides it";
  pieces.back().corners[0].color = 0;
  Paint();
  // The last piece spans 100 to 120 across and 70 to 90 down, which lies within a single tile of
  // 32 that begins at 3 * 32 = 96 and 2 * 32 = 64.
  EXPECT_EQ(painting.Changes(), (std::vector<PixelArea>{{96, 64, 128, 96}}));
}

}  // namespace
}  // namespace engine
