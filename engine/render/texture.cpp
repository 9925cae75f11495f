#include "engine/render/texture.h"

#include <SDL_image.h>

namespace engine {

namespace {

constexpr int kGap = 1;  // between neighbours of an atlas, so that smoothing does not mix them

Pixels Take(SDL_Surface* surface, const std::string& what) {
  if (!surface) throw std::runtime_error(what + " is no picture that can be read: " + IMG_GetError());
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> loaded(surface, SDL_FreeSurface);
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> converted(
      SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  Pixels pixels(converted->w, converted->h);
  for (int y = 0; y < pixels.height; ++y) {
    std::memcpy(&pixels.At(0, y), static_cast<char*>(converted->pixels) + y * converted->pitch,
                size_t(pixels.width) * 4);
  }
  return pixels;
}

SDL_RWops* Memory(std::string_view bytes) { return SDL_RWFromConstMem(bytes.data(), int(bytes.size())); }

}  // namespace

uint32_t PackColor(Color color) {
  auto byte = [](float channel) { return uint32_t(Clamp01(channel) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Pixels Pixels::FromFile(const std::string& path) { return Take(IMG_Load(path.c_str()), "\"" + path + "\""); }
Pixels Pixels::FromPng(std::string_view bytes) { return Take(IMG_LoadPNG_RW(Memory(bytes)), "The data"); }

Pixels Pixels::FromSvg(std::string_view text, int width, int height) {
  std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)> memory(Memory(text), SDL_FreeRW);
  return Take(IMG_LoadSizedSVG_RW(memory.get(), width, height), "The drawing");
}

Vec2 Pixels::SvgSize(std::string_view text) {
  auto number = [&](std::string_view name) {
    const size_t at = text.substr(0, text.find('>', text.find("<svg"))).find(name);
    return at == std::string_view::npos ? 0 : float(std::atof(std::string(text.substr(at + name.size(), 12)).c_str()));
  };
  return {number(" width=\""), number(" height=\"")};
}

std::string Pixels::ToPng() const {
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(data.data()), width, height, 32, width * 4,
                                         SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  std::string bytes(size_t(width) * size_t(height) * 5 + 4096, '\0');
  std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)> out(SDL_RWFromMem(bytes.data(), int(bytes.size())), SDL_FreeRW);
  if (IMG_SavePNG_RW(surface.get(), out.get(), 0) != 0) throw std::runtime_error("The picture cannot be written");
  bytes.resize(size_t(SDL_RWtell(out.get())));
  return bytes;
}

Texture::~Texture() = default;

void Texture::Write(int x, int y, const Pixels& part) {
  for (int row = 0; row < part.height; ++row) {
    std::memcpy(&pixels.At(x, y + row), &part.data[size_t(row) * size_t(part.width)], size_t(part.width) * 4);
  }
  auto grow = [&](Area& area) {
    if (area.x1 == area.x0) {
      area = {x, y, x + part.width, y + part.height};
    } else {
      area = {std::min(area.x0, x), std::min(area.y0, y), std::max(area.x1, x + part.width),
              std::max(area.y1, y + part.height)};
    }
  };
  for (Area& area : toUpload) grow(area);
}

Region Atlas::Place(const Pixels& picture) {
  Region region{nullptr, 0, 0, picture.width, picture.height};
  if (picture.IsEmpty()) return region;
  if (std::max(picture.width, picture.height) + kGap > pageSize) {
    region.texture = std::make_shared<Texture>(picture);
    return region;
  }
  bool placed = std::any_of(pages.begin(), pages.end(), [&](Page& page) {
    return PlaceOn(page, picture.width + kGap, picture.height + kGap, region);
  });
  if (!placed) {
    pages.push_back({std::make_shared<Texture>(pageSize, pageSize), {}, 0});
    PlaceOn(pages.back(), picture.width + kGap, picture.height + kGap, region);
  }
  region.texture->Write(region.x, region.y, picture);
  return region;
}

bool Atlas::PlaceOn(Page& page, int width, int height, Region& region) {
  region.texture = page.texture;
  Shelf* best = nullptr;
  for (Shelf& shelf : page.shelves) {
    if (shelf.height < height || shelf.height > height * 5 / 4 + 8) continue;
    auto gap = std::find_if(shelf.gaps.begin(), shelf.gaps.end(), [&](auto& each) { return each.second >= width; });
    if (gap != shelf.gaps.end()) {
      region.x = gap->first;
      region.y = shelf.y;
      gap->first += width;
      gap->second -= width;
      return true;
    }
    if (shelf.used + width <= pageSize && (!best || shelf.height < best->height)) best = &shelf;
  }
  if (!best) {
    if (page.used + height > pageSize) return false;
    page.shelves.push_back({page.used, height, 0, {}});
    page.used += height;
    best = &page.shelves.back();
  }
  region.x = best->used;
  region.y = best->y;
  best->used += width;
  return true;
}

void Atlas::Free(const Region& region) {
  for (Page& page : pages) {
    if (page.texture != region.texture) continue;
    for (Shelf& shelf : page.shelves) {
      if (shelf.y == region.y) shelf.gaps.emplace_back(region.x, region.width + kGap);
    }
  }
}

}  // namespace engine
