/*
 * Loads pictures into pixels, keeps them in textures and packs the smaller ones onto the pages of
 * an atlas. Files, PNG and SVG all come in through Take, which brings them to one format. A page
 * is a stack of shelves filled from left to right, with freed stretches kept as gaps: Place looks
 * for room through PlaceOn, and Clear gives room back and joins what is empty. While somebody
 * keeps the token from Hold, Free only notes regions, and a later Place clears them.
 */
#include "engine/render/texture.h"

#include <SDL_image.h>
#include <sys/mman.h>

#include <iterator>
#include <sstream>

namespace engine {

namespace {

constexpr size_t kMostOpaque = 1000;           // parts of one texture that are known
constexpr int64_t kLargestDrawing = 32 << 20;  // in pixels; a few words may ask for any size
constexpr int kGap = 1;  // between neighbours of an atlas, so that smoothing does not mix them

// Takes over the surface and frees it. `what` begins the message of the error when there is none.
Pixels Take(SDL_Surface* surface, const std::string& what) {
  if (!surface) throw std::runtime_error(what + " is no picture that can be read: " + IMG_GetError());
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> loaded(surface, SDL_FreeSurface);
  // A surface in the right format changes owner through release; otherwise `loaded` keeps the
  // original and frees it after the conversion.
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> converted(
      surface->format->format == SDL_PIXELFORMAT_RGBA32 && !SDL_HasColorKey(surface)
          ? loaded.release()
          : SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0),
      SDL_FreeSurface);
  Pixels pixels(converted->w, converted->h);
  for (int y = 0; y < pixels.height; ++y) {
    // Rows are copied one by one, because a surface may pad them beyond width * 4 bytes.
    std::memcpy(&pixels.At(0, y), static_cast<char*>(converted->pixels) + y * converted->pitch,
                size_t(pixels.width) * 4);
  }
  return pixels;
}

// The stream reads the bytes where they are, so they have to outlive it.
std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)> Memory(std::string_view bytes) {
  return {SDL_RWFromConstMem(bytes.data(), int(bytes.size())), SDL_FreeRW};
}

// Most of a page is soon written to, and the system is slow to hand out sixteen megabytes in steps of four
// kilobytes.
void TakeInLargeSteps(const Pixels& pixels) {
  constexpr uintptr_t kStep = 2 << 20;
  const auto start = reinterpret_cast<uintptr_t>(pixels.data.data());
  // Only whole steps inside the memory are named: 16 MiB that start at 3 MiB give 4 to 18 MiB.
  // Memory without a whole step is left as it is, and a refusal does no harm, since this is only
  // advice.
  const uintptr_t first = (start + kStep - 1) / kStep * kStep;
  const uintptr_t end = (start + pixels.data.size() * sizeof(uint32_t)) / kStep * kStep;
  if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}

}  // namespace

// Channels are clamped and rounded, so 0.5 becomes 128. Red ends up in the lowest byte and alpha
// in the highest.
uint32_t PackColor(Color color) {
  auto byte = [](float channel) { return uint32_t(Clamp01(channel) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Pixels Pixels::FromFile(const std::string& path) { return Take(IMG_Load(path.c_str()), "\"" + path + "\""); }
Pixels Pixels::FromPng(std::string_view bytes) {
  return Take(IMG_LoadPNG_RW(Memory(bytes).get()), "The data");
}

Pixels Pixels::FromSvg(std::string_view text, int width, int height) {
  // The product is taken in 64 bits, as 65536 by 65536 would not fit into 32.
  if (int64_t(width) * height > kLargestDrawing) throw std::runtime_error("The drawing is too large");
  // Tiny ones far from the origin would be counted for ever.
  if (text.find("stroke-dasharray") != text.npos)
    throw std::runtime_error("The drawing has a stroke-dasharray; draw each dash as a line of its own");
  return Take(IMG_LoadSizedSVG_RW(Memory(text).get(), width, height), "The drawing");
}

std::vector<float> Pixels::SvgNumbers(std::string_view text, std::string_view attribute) {
  // Looks no further than the end of the opening <svg> tag, so that attributes of the shapes
  // inside do not count.
  const std::string_view head = text.substr(0, text.find('>', text.find("<svg")));
  // The blank in front keeps "width" from matching "stroke-width"; an attribute after a line break
  // is therefore not found.
  const std::string opening = " " + std::string(attribute) + "=\"";
  const size_t at = head.find(opening);
  if (at == std::string_view::npos) return {};
  std::istringstream value{std::string(head.substr(at + opening.size()))};
  value.imbue(std::locale::classic());
  // Reading stops at the first thing that is no number, at the latest the closing quote. The
  // classic locale above makes the point the decimal sign on every system.
  return {std::istream_iterator<float>(value), {}};
}

Vec2 Pixels::SvgSize(std::string_view text) {
  const std::vector<float> width = SvgNumbers(text, "width"), height = SvgNumbers(text, "height");
  return {width.empty() ? 0 : width[0], height.empty() ? 0 : height[0]};
}

std::string Pixels::ToPng() const {
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(data.data()), width, height, 32, width * 4,
                                         SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  // The memory stream cannot grow, so there is room for more than the four raw bytes of a pixel;
  // the rest is cut off below.
  std::string bytes(size_t(width) * size_t(height) * 5 + 4096, '\0');
  std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)> out(SDL_RWFromMem(bytes.data(), int(bytes.size())),
                                                        SDL_FreeRW);
  if (IMG_SavePNG_RW(surface.get(), out.get(), 0) != 0)
    throw std::runtime_error("The picture cannot be written");
  bytes.resize(size_t(SDL_RWtell(out.get())));
  return bytes;
}

Texture::Texture(Pixels picture)
    : pixels(std::move(picture)),
      tilesAcross((Width() + kTile - 1) / kTile),
      lastWrites(size_t(tilesAcross) * size_t((Height() + kTile - 1) / kTile)) {}

// The part has to lie within the texture. Answers of IsOpaque are dropped, as they may no longer
// hold, and the tiles it touches are marked with the number of this write.
void Texture::Write(int x, int y, const Pixels& part) {
  for (int row = 0; row < part.height; ++row) {
    std::memcpy(&pixels.At(x, y + row), &part.data[size_t(row) * size_t(part.width)], size_t(part.width) * 4);
  }
  ++writes;
  opaque.clear();
  ForEachTile({x, y, x + part.width, y + part.height},
              [this](size_t tile, const PixelArea&) { lastWrites[tile] = writes; });
}

bool Texture::IsOpaque(const PixelArea& part) const {
  if (opaque.size() > kMostOpaque) opaque.clear();
  // A part that is known skips the loop. A new one counts as opaque until a row proves otherwise,
  // so an empty part is opaque.
  const auto [known, isNew] = opaque.try_emplace(part, true);
  for (int y = part.top; isNew && known->second && y < part.bottom; ++y) {
    const uint32_t* row = &pixels.data[size_t(y) * size_t(pixels.width)];
    known->second =
        std::all_of(row + part.left, row + part.right, [](uint32_t texel) { return texel >> 24 == 255; });
  }
  return known->second;
}

Region Atlas::Place(const Pixels& picture) {
  Region region{nullptr, 0, 0, picture.width, picture.height};
  if (picture.IsEmpty()) return region;
  // Nobody holds the regions any more, so those freed meanwhile can be cleared before room is
  // sought.
  if (hold.expired()) {
    for (const Region& freed : std::exchange(freedMeanwhile, {})) Clear(freed);
  }
  // A picture that does not fit a page with its gap gets a texture of its own, which Free later
  // passes over.
  if (std::max(picture.width, picture.height) + kGap > pageSize) {
    region.texture = std::make_shared<Texture>(picture);
    return region;
  }
  bool placed = std::any_of(pages.begin(), pages.end(), [&](Page& page) {
    return PlaceOn(page, picture.width + kGap, picture.height + kGap, region);
  });
  if (!placed) {
    pages.push_back({std::make_shared<Texture>(pageSize, pageSize), {{0, pageSize, 0, {}}}});
    TakeInLargeSteps(pages.back().texture->GetPixels());
    // This finds room for certain: the page is one empty shelf, and larger pictures were sorted
    // out above.
    PlaceOn(pages.back(), picture.width + kGap, picture.height + kGap, region);
  }
  region.texture->Write(region.x, region.y, picture);
  return region;
}

// Tries gaps on shelves of a fitting height first, then the end of the lowest such shelf, and last
// cuts a new shelf from the lowest empty one that is high enough. Width and height include the gap
// to the neighbours.
bool Atlas::PlaceOn(Page& page, int width, int height, Region& region) {
  region.texture = page.texture;
  auto best = page.shelves.end(), empty = page.shelves.end();
  for (auto shelf = page.shelves.begin(); shelf != page.shelves.end(); ++shelf) {
    if (shelf->height < height) continue;
    if (shelf->used == 0) {
      if (empty == page.shelves.end() || shelf->height < empty->height) empty = shelf;
      continue;
    }
    // Keeps low pictures off high shelves: one of 40 takes a shelf of up to 40 * 5 / 4 + 8 = 58.
    if (shelf->height > height * 5 / 4 + 8) continue;
    auto gap = std::find_if(shelf->gaps.begin(), shelf->gaps.end(),
                            [&](auto& each) { return each.second >= width; });
    if (gap != shelf->gaps.end()) {
      region.x = gap->first;
      region.y = shelf->y;
      gap->first += width;
      gap->second -= width;
      if (gap->second == 0) shelf->gaps.erase(gap);
      return true;
    }
    if (shelf->used + width <= pageSize && (best == page.shelves.end() || shelf->height < best->height))
      best = shelf;
  }
  if (best == page.shelves.end()) {
    if (empty == page.shelves.end()) return false;
    const Shelf rest{empty->y + height, empty->height - height, 0, {}};
    empty->height = height;
    // Inserting may move the shelves, so `best` is found from the iterator that insert returns. A
    // height of 100 on an empty shelf of 2048 leaves a rest of 1948 below it.
    best = rest.height > 0 ? page.shelves.insert(empty + 1, rest) - 1 : empty;
  }
  region.x = best->used;
  region.y = best->y;
  best->used += width;
  return true;
}

// All holders share one token, and the atlas keeps only a weak pointer to it, so the hold ends
// with the last of them.
std::shared_ptr<const void> Atlas::Hold() {
  std::shared_ptr<const void> held = hold.lock();
  if (!held) hold = held = std::make_shared<char>();
  return held;
}

void Atlas::Free(const Region& region) {
  if (std::ranges::find(pages, region.texture, &Page::texture) == pages.end())
    return;  // it has one of its own
  hold.expired() ? Clear(region) : freedMeanwhile.push_back(region);
}

void Atlas::Clear(const Region& region) {
  for (Page& page : pages) {
    if (page.texture != region.texture) continue;
    // What stayed would show at the edges of a smaller picture that takes its place.
    page.texture->Write(region.x, region.y, Pixels(region.width, region.height));
    // PlaceOn gives a region the y of its shelf, which makes y enough to find it again.
    auto shelf = std::find_if(page.shelves.begin(), page.shelves.end(),
                              [&](auto& each) { return each.y == region.y; });
    std::pair<int, int> gap{region.x, region.width + kGap};
    // Freeing 20 at 10 between gaps of 10 at 0 and 10 at 30 leaves a single gap of 40 at 0.
    std::erase_if(shelf->gaps, [&](const auto& other) {  // neighbours become one
      if (other.first + other.second != gap.first && gap.first + gap.second != other.first) return false;
      gap = {std::min(gap.first, other.first), gap.second + other.second};
      return true;
    });
    shelf->gaps.push_back(gap);
    // Only a gap over all that was used makes the shelf empty; then it can be cut to another
    // height.
    if (gap != std::pair(0, shelf->used)) return;
    shelf->used = 0;
    shelf->gaps.clear();
    // Empty neighbours are joined at once, so that high pictures find room again. The shelf below
    // goes first, because joining with the one above removes this shelf itself.
    if (shelf + 1 != page.shelves.end() && shelf[1].used == 0) {
      shelf->height += shelf[1].height;
      page.shelves.erase(shelf + 1);
    }
    if (shelf != page.shelves.begin() && shelf[-1].used == 0) {
      shelf[-1].height += shelf->height;
      page.shelves.erase(shelf);
    }
    return;
  }
}

}  // namespace engine
