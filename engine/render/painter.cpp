/*
 * Paints a list into a picture held in memory, tile by tile, and leaves alone the tiles that would
 * come out the same. Paint turns the list into shapes with signatures, lays them into the tiles
 * they touch from the bottom up, and drops layers that a later shape covers. Comparing the layers
 * with those of the last list gives the parts to paint, each within one row of tiles. Parts do not
 * overlap and only read the shapes, so workers can paint them at the same time.
 */
#include "engine/render/painter.h"

#include "engine/core/workers.h"

namespace engine {

namespace {

constexpr int kTile = 32;  // pixels along each side
constexpr uint32_t kNothing = 0xFF000000;
// 262144 pixels, as many as 256 full tiles.
constexpr int kWorthWaking = 256 << 10;  // fewer pixels cost less than the workers' coming and going

// Rounds up, so a tile that is cut off by the edge counts: 32 pixels make one tile, 33 make two.
int TilesIn(int pixels) { return (pixels + kTile - 1) / kTile; }

Signature LookOf(const DrawList::Batch& batch) {
  Signature look;
  look.Add(reinterpret_cast<uintptr_t>(batch.texture.get()));
  // The address stays the same when a texture gets new pixels; the number of writes tells them
  // apart.
  look.Add(batch.texture ? uint64_t(batch.texture->CountWrites()) : 0);
  look.Add(uint64_t(batch.material.blend) << 32 | uint64_t(batch.material.tone));
  return look;
}

// Makes one area of both when they share a whole side.
bool Join(PixelArea& area, const PixelArea& other) {
  const bool inRow = area.top == other.top && area.bottom == other.bottom &&
                     (area.right == other.left || area.left == other.right);
  const bool inColumn = area.left == other.left && area.right == other.right &&
                        (area.bottom == other.top || area.top == other.bottom);
  // An empty area takes on the other as it is, which is how a row begins. Otherwise {0, 0, 32, 32}
  // and {32, 0, 64, 32} become {0, 0, 64, 32}, while areas that overlap or are offset stay apart.
  if (!inRow && !inColumn && !area.IsEmpty()) return false;
  area = area.IsEmpty() ? other
                        : PixelArea{std::min(area.left, other.left), std::min(area.top, other.top),
                                    std::max(area.right, other.right), std::max(area.bottom, other.bottom)};
  return true;
}

// `look` is taken by value: the batch's part is worked out once, and each shape carries on from
// its own copy.
Signature SignatureOf(const Shape& shape, Signature look) {
  for (const Vertex* corner : {shape.a, shape.b, shape.c}) {
    look.Add(std::bit_cast<uint64_t>(corner->position));
    look.Add(std::bit_cast<uint64_t>(corner->uv));
  }
  look.Add(uint64_t(shape.a->color) << 32 | shape.b->color);
  look.Add(uint64_t(shape.c->color) << 32 | uint64_t(shape.isRectangle));
  look.Add(uint64_t(shape.area.left) << 32 | uint64_t(shape.area.top));
  look.Add(uint64_t(shape.area.right) << 32 | uint64_t(shape.area.bottom));
  return look;
}

void Clear(Pixels& picture, const PixelArea& area) {
  for (int y = area.top; y < area.bottom; ++y) std::fill_n(&picture.At(area.left, y), area.Width(), kNothing);
}

void Copy(const Pixels& from, Pixels& to, const PixelArea& area) {
  for (int y = area.top; y < area.bottom; ++y)
    std::copy_n(from.data.data() + y * from.width + area.left, area.Width(), &to.At(area.left, y));
}

// To ask it of every letter would cost more than it saves.
bool Hides(const Shape& shape) {
  constexpr int kLeastSide = 16;
  return std::min(shape.area.Width(), shape.area.Height()) >= kLeastSide && shape.HidesAll();
}

}  // namespace

Painting::Painting(int width, int height)
    : picture(width, height), grounds(width, height), rows(size_t(TilesIn(height))) {
  for (Row& row : rows) row.tiles.resize(size_t(TilesIn(width)));
  // A tile without layers equals its empty past and is not painted, so the picture has to begin as
  // black.
  Clear(picture, {0, 0, width, height});
}

void Painting::Paint(const DrawList& list) {
  FindShapes(list);
  for (Row& row : rows) {
    row.shapes.clear();
    for (Tile& tile : row.tiles) {
      // The last list's layers become the ones to compare with, and the older vector is reused
      // with its memory.
      std::swap(tile.layers, tile.shown);
      tile.layers.clear();
    }
  }
  for (size_t i = 0, known = 0; i < shapes.size(); ++i) {
    // HiddenFrom moves `known` to the end of the group, so its other members are not asked again.
    // Hiding comes before adding, so that only what lies below the group is dropped and not the
    // group itself.
    if (i >= known) Hide(HiddenFrom(known = i));
    Add(i);
  }
  FindChanges();
  int pixels = 0;
  for (const PixelArea& part : changes) pixels += part.Width() * part.Height();
  if (pixels < kWorthWaking) {
    for (const PixelArea& part : changes) PaintPart(part);
  } else {
    The<Workers>().ForEach(changes.size(), [this](size_t i) { PaintPart(changes[i]); });
  }
  shown = list.Batches();
}

void Painting::FindShapes(const DrawList& list) {
  shapes.clear();
  signatures.clear();
  const PixelArea all{0, 0, picture.width, picture.height};
  for (const DrawList::Batch& batch : list.Batches()) {
    const Signature look = LookOf(batch);
    const Vertex* corners = list.Vertices().data() + batch.firstVertex;
    std::span indices = std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount);
    while (indices.size() >= 3) {
      const Shape shape(batch, corners, indices, all);
      // A rectangle is made of two triangles and uses up six indices.
      indices = indices.subspan(shape.isRectangle ? 6 : 3);
      if (shape.area.IsEmpty()) continue;
      shapes.push_back(shape);
      signatures.push_back(SignatureOf(shape, look));
    }
  }
}

// What the shape hides together with those that follow and adjoin it, like the parts of a tiled ground.
// `next` goes on to the first that does not belong to them.
PixelArea Painting::HiddenFrom(size_t& next) const {
  // Shapes are joined into a row, and finished rows into the whole. Two rows of three tiles, each
  // 32 pixels wide and high, make rows of 96 by 32 and then a whole of 96 by 64.
  PixelArea whole, row;
  size_t rowStart = next;
  for (; next < shapes.size() && Hides(shapes[next]); ++next) {
    if (Join(row, shapes[next].area)) continue;
    if (!Join(whole, row)) break;
    row = shapes[next].area;
    rowStart = next;
  }
  // The last row does not fit, for instance because it is shorter. `next` goes back to its start,
  // so that it can hide things on its own.
  if (!Join(whole, row)) next = rowStart;
  return whole;
}

void Painting::Hide(const PixelArea& area) {
  // Only tiles that are covered completely lose their layers, so the start rounds up and the end
  // down. An area from 10 to 100 covers tiles 1 and 2. At the picture's own edge a tile that is
  // cut off counts as complete.
  auto end = [](int pixel, int size) { return size_t(pixel == size ? TilesIn(size) : pixel / kTile); };
  const size_t bottom = end(area.bottom, picture.height), right = end(area.right, picture.width);
  for (size_t y = size_t(TilesIn(area.top)); y < bottom; ++y) {
    for (size_t x = size_t(TilesIn(area.left)); x < right; ++x) rows[y].tiles[x].layers.clear();
  }
}

void Painting::Add(size_t index) {
  const PixelArea& area = shapes[index].area;
  for (int y = area.top / kTile; y < TilesIn(area.bottom); ++y) {
    Row& row = rows[size_t(y)];
    for (int x = area.left / kTile; x < TilesIn(area.right); ++x) {
      std::vector<Layer>& layers = row.tiles[size_t(x)].layers;
      // Each sum takes in the one below, so after a first difference the sums above differ as
      // well, and the first unequal one marks the lowest change.
      Signature sum = layers.empty() ? Signature() : layers.back().sum;
      sum.Add(signatures[index]);
      // The place the shape is about to get: it joins the row once, after all its tiles.
      layers.push_back({sum, row.shapes.size()});
    }
    row.shapes.push_back(uint32_t(index));
  }
}

size_t Painting::Row::FirstChange(const Tile& tile) const {
  // When layers were only taken off the top, nothing is left to paint above the ground, and the
  // end of the row's shapes says so.
  return tile.still < tile.layers.size() ? tile.layers[tile.still].place : shapes.size();
}

void Painting::FindChanges() {
  changes.clear();
  for (size_t y = 0; y < rows.size(); ++y) {
    const int top = int(y) * kTile, bottom = std::min(top + kTile, picture.height);
    const Tile* last = nullptr;
    for (size_t x = 0; x < rows[y].tiles.size(); ++x) {
      Tile& tile = rows[y].tiles[x];
      const auto change = std::ranges::mismatch(tile.layers, tile.shown, {}, &Layer::sum, &Layer::sum);
      tile.still = size_t(change.in1 - tile.layers.begin());
      // Leaves `last` null if this tile turns out unchanged, so that no part reaches across it.
      const Tile* before = std::exchange(last, nullptr);
      if (change.in1 == tile.layers.end() && change.in2 == tile.shown.end()) continue;
      last = &tile;
      const int left = int(x) * kTile, right = std::min(left + kTile, picture.width);
      // Neighbours share a part only if their first change is the same shape, because PaintPart
      // starts the whole part from one place.
      if (!before || rows[y].FirstChange(*before) != rows[y].FirstChange(tile))
        changes.push_back({left, top, left, bottom});
      changes.back().right = right;
    }
  }
}

// What lies below the first change, as it was. Whatever moves mostly goes on moving, so its ground is kept.
void Painting::PaintGround(spans::Brush& brush, const Row& row, Tile& tile, const PixelArea& area) {
  // The kept ground holds a layer that has changed since, so it is built again from nothing.
  if (tile.kept > tile.still) tile.kept = 0;
  if (tile.kept > 0) {
    Copy(grounds, picture, area);
  } else {
    Clear(picture, area);
  }
  // The ground is already complete, or there is none. Otherwise the layers that have become still
  // are painted on top of it and kept for the next time.
  if (tile.kept == tile.still) return;
  for (; tile.kept < tile.still; ++tile.kept)
    shapes[row.shapes[tile.layers[tile.kept].place]].Paint(brush, area, picture);
  Copy(picture, grounds, area);
}

void Painting::PaintPart(const PixelArea& part) {
  Row& row = rows[size_t(part.top / kTile)];
  spans::Brush brush;
  for (int left = part.left; left < part.right; left += kTile) {
    PaintGround(brush, row, row.tiles[size_t(left / kTile)],
                {left, part.top, std::min(left + kTile, part.right), part.bottom});
  }
  // These are painted over the whole part in one go. A shape that is hidden in one of its tiles
  // may be painted there too, but what hides it comes later and covers it.
  for (size_t i = row.FirstChange(row.tiles[size_t(part.left / kTile)]); i < row.shapes.size(); ++i) {
    const Shape& shape = shapes[row.shapes[i]];
    if (!Intersection(shape.area, part).IsEmpty()) shape.Paint(brush, part, picture);
  }
}

}  // namespace engine
