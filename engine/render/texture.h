#pragma once
#include "engine/core/geometry.h"

namespace engine {

// Memory that the system hands out as zeros, page by page when it is touched: much of a large picture never
// is.
template <class T>
struct LazyZeros {
  using value_type = T;
  LazyZeros() = default;
  template <class U>
  LazyZeros(const LazyZeros<U>&) {}
  T* allocate(size_t count) {
    if (void* memory = std::calloc(count, sizeof(T))) return static_cast<T*>(memory);
    throw std::bad_alloc();
  }
  void deallocate(T* memory, size_t) { std::free(memory); }
  void construct(T*) {}
  void construct(T* at, const T& value) { *at = value; }
  friend bool operator==(const LazyZeros&, const LazyZeros&) { return true; }
};

// A picture in memory: red, green, blue, alpha, row by row from the top, not multiplied by alpha.
struct Pixels {
  int width = 0, height = 0;
  std::vector<uint32_t, LazyZeros<uint32_t>> data;  // 0xAABBGGRR; never resized

  Pixels() = default;
  Pixels(int width, int height) : width(width), height(height), data(size_t(width) * size_t(height)) {}
  uint32_t& At(int x, int y) { return data[size_t(y) * size_t(width) + size_t(x)]; }
  uint32_t At(int x, int y) const { return data[size_t(y) * size_t(width) + size_t(x)]; }
  bool IsEmpty() const { return data.empty(); }

  static Pixels FromFile(const std::string& path);  // PNG, JPEG, or SVG at its own size; throws
  static Pixels FromPng(std::string_view bytes);    // throws
  static Pixels FromSvg(std::string_view text, int width, int height);
  static Vec2 SvgSize(std::string_view text);
  static std::vector<float> SvgNumbers(std::string_view text, std::string_view attribute);  // of its <svg>
  std::string ToPng() const;
};

// Whole pixels, without those in the column `right` and the row `bottom`.
struct PixelArea {
  int left = 0, top = 0, right = 0, bottom = 0;
  static PixelArea Around(const Rect& area) {
    return {int(std::floor(area.x)), int(std::floor(area.y)), int(std::ceil(area.x + area.width)),
            int(std::ceil(area.y + area.height))};
  }
  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  bool IsEmpty() const { return left >= right || top >= bottom; }
  friend auto operator<=>(const PixelArea&, const PixelArea&) = default;
};

constexpr PixelArea Intersection(const PixelArea& a, const PixelArea& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
          std::min(a.bottom, b.bottom)};
}

uint32_t PackColor(Color color);

// How a picture's colours are changed as a whole.
enum class Tone : int32_t { Normal, Grey, White };

// A picture that can be drawn. Pixels may be changed later.
class Texture {
 public:
  static constexpr int kTile = 128;  // texels along each side

  Texture(int width, int height) : Texture(Pixels(width, height)) {}
  explicit Texture(Pixels pixels);
  Texture(const Texture&) = delete;

  int Width() const { return pixels.width; }
  int Height() const { return pixels.height; }
  const Pixels& GetPixels() const { return pixels; }
  void Write(int x, int y, const Pixels& part);
  int64_t CountWrites() const { return writes; }
  // Who keeps a copy asks tile by tile what has changed.
  int64_t LastWrite(size_t tile) const { return lastWrites[tile]; }
  size_t CountTiles() const { return lastWrites.size(); }
  // Calls `visit` with the number and the area of each tile that has a part of this one.
  template <class Visit>
  void ForEachTile(const PixelArea& part, Visit visit) const {
    for (int y = part.top / kTile; y * kTile < part.bottom; ++y) {
      for (int x = part.left / kTile; x * kTile < part.right; ++x) {
        visit(size_t(y * tilesAcross + x), PixelArea{x * kTile, y * kTile, std::min((x + 1) * kTile, Width()),
                                                     std::min((y + 1) * kTile, Height())});
      }
    }
  }
  bool IsOpaque(const PixelArea& part) const;  // only for the main thread

 private:
  friend class GraphicsCard;
  Pixels pixels;
  std::shared_ptr<void> onCard[3];  // one per tone
  int64_t writes = 0;
  int tilesAcross;
  std::vector<int64_t> lastWrites;           // to each tile
  mutable std::map<PixelArea, bool> opaque;  // as far as it was asked since the last write
};

// A part of a texture.
struct Region {
  std::shared_ptr<Texture> texture;
  int x = 0, y = 0, width = 0, height = 0;
};

// Packs many small pictures into few textures, so that a whole screen is drawn in few calls.
class Atlas {
 public:
  explicit Atlas(int pageSize = 2048) : pageSize(pageSize) {}
  Region Place(const Pixels& picture);  // something larger than a page gets a texture of its own
  void Free(const Region& region);      // its place is used again
  // As long as somebody keeps one of these, what is freed can still be drawn.
  std::shared_ptr<const void> Hold();
  size_t CountPages() const { return pages.size(); }

 private:
  struct Shelf {
    int y = 0, height = 0, used = 0;
    std::vector<std::pair<int, int>> gaps;  // x and width of places given back
  };
  struct Page {
    std::shared_ptr<Texture> texture;
    std::vector<Shelf> shelves;  // from the top to the bottom of the page, empty ones included
  };
  bool PlaceOn(Page& page, int width, int height, Region& region);
  void Clear(const Region& region);
  int pageSize;
  std::vector<Page> pages;
  std::weak_ptr<const void> hold;
  std::vector<Region> freedMeanwhile;
};

}  // namespace engine
