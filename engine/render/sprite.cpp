/*
 * Draws sprites as quads and brings their drawings from SVG into the atlas. DrawSprite cuts an
 * area into up to nine parts, trims them to the fill and asks SpriteSizes which region to sample.
 * The source made for Assets hands a drawing to the rasteriser on the main thread and rasterises
 * it at once on others; Finish then places the pixels and lists the sprite. A change of scale
 * sends the listed sprites through MakeAnew.
 */
#include "engine/render/sprite.h"

#include <thread>

#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/render/blank_sprites.h"
#include "engine/render/rasteriser.h"
#include "engine/render/sprite_sizes.h"

namespace engine {

Vec2 Sprite::UvLow() const { return UvLowOf(region); }
Vec2 Sprite::UvHigh() const { return UvHighOf(region); }

Sprite::~Sprite() {
  // Finish empties `pixels`, so a sprite that still holds some was never listed or placed. It must
  // leave the shared objects alone, as they are not meant for a worker.
  const bool isOnItsWay = !pixels.IsEmpty();  // then this may be a worker
  Sprites* sprites = isOnItsWay ? nullptr : FindThe<Sprites>();
  if (!sprites) return;
  if (auto* rasteriser = FindThe<Rasteriser>()) rasteriser->Forget(*this);
  // Free ignores a region whose texture is none of its pages, so a sprite that never got a place
  // may pass through here.
  sprites->atlas.Free(region);
  if (auto* sizes = FindThe<SpriteSizes>()) sizes->Forget(*this);
  std::erase(sprites->loaded, this);
}

// ---- Drawing ----

namespace {

// Where the four lines between the parts lie along one side, on the target and in the texture (0 to 1).
struct Cuts {
  std::array<float, 4> place, share;
  size_t count = 4;
};

// Gives two lines for a plain stretch and four with borders. Borders of 32 and 32 on a length of
// 48 shrink by 0.75 to 24 each; the middle is then empty, and DrawSprite leaves it out. The
// texture shares stay those of the full borders.
Cuts CutSide(float from, float length, float size, float low, float high, bool nineParts) {
  if (!nineParts || low + high <= 0 || size <= 0) return {{from, from + length}, {0, 1}, 2};
  const float fits = low + high > length ? length / (low + high) : 1;  // borders shrink before they overlap
  return {{from, from + low * fits, from + length - high * fits, from + length},
          {0, low / size, 1 - high / size, 1}};
}

// `begin` and `end` are shares of the length. With lines at 0 and 100 and a fill of 0.25 from the
// left, the second line moves to 25 and its texture share to 0.25, so the picture is cut and not
// squeezed.
void CutFill(Cuts& cuts, float from, float length, float begin, float end) {
  const float low = from + length * begin, high = from + length * end;
  for (size_t i = 0; i < cuts.count; ++i) {
    // Move a line that is cut off onto the cut, with the texture in step.
    auto shareAt = [&](float place) {
      size_t part = 0;
      while (part + 2 < cuts.count && place > cuts.place[part + 1]) ++part;
      const float width = cuts.place[part + 1] - cuts.place[part];
      const float along = width > 0 ? (place - cuts.place[part]) / width : 0;
      return Lerp(cuts.share[part], cuts.share[part + 1], Clamp01(along));
    };
    const float place = std::clamp(cuts.place[i], low, high);
    if (place == cuts.place[i]) continue;
    // The share has to be found before the line moves, because shareAt measures between the lines
    // as they stand.
    const float share = shareAt(place);
    cuts.place[i] = place;
    cuts.share[i] = share;
  }
}

}  // namespace

void DrawSprite(DrawList& list, const Sprite& sprite, const Rect& area, const Affine& toTarget,
                const SpriteLook& look) {
  if (area.IsEmpty() || look.color.a <= 0 || !HasPixels(sprite)) return;
  const Borders& b = sprite.borders;
  Cuts x = CutSide(area.x, area.width, sprite.size.x, b.left, b.right, look.nineParts);
  Cuts y = CutSide(area.y, area.height, sprite.size.y, b.bottom, b.top, look.nineParts);
  const float fill = Clamp01(look.fill);
  switch (look.fillSide) {
    case FillSide::FromLeft:
      CutFill(x, area.x, area.width, 0, fill);
      break;
    case FillSide::FromRight:
      CutFill(x, area.x, area.width, 1 - fill, 1);
      break;
    case FillSide::FromBottom:
      CutFill(y, area.y, area.height, 0, fill);
      break;
    case FillSide::FromTop:
      CutFill(y, area.y, area.height, 1 - fill, 1);
      break;
    default:
      break;
  }
  const Vec2 scale = toTarget.Scale();
  // With nine parts the borders keep their size, so only the scale of the target counts; otherwise
  // the stretch counts too. A sprite 100 wide on an area of 200 at a target scale of 2 asks for 4
  // pixels per unit.
  const Region& region =
      The<SpriteSizes>().RegionFor(sprite, {scale.x * (x.count > 2 ? 1 : area.width / sprite.size.x),
                                            scale.y * (y.count > 2 ? 1 : area.height / sprite.size.y)});
  const Vec2 low = UvLowOf(region), high = UvHighOf(region);
  const uint32_t color = PackColor(look.color);
  auto corner = [&](size_t i, size_t j) {
    return Vertex{toTarget.Apply({x.place[i], y.place[j]}),
                  color,
                  {Lerp(low.x, high.x, x.share[i]), Lerp(low.y, high.y, y.share[j])}};
  };
  for (size_t j = 0; j + 1 < y.count; ++j) {
    for (size_t i = 0; i + 1 < x.count; ++i) {
      // Parts without width or height come from a fill or from shrunken borders.
      if (x.place[i + 1] <= x.place[i] || y.place[j + 1] <= y.place[j]) continue;
      list.AddQuad(region.texture, look.material,
                   {corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j)});
    }
  }
}

// ---- Loading ----

namespace {

// Shared by LoadSpritesAsBlanks, the source and SetScale; when it is off, sprites get their
// measures but no drawing.
struct Rasterising {
  bool isOn = true;
};

std::shared_ptr<Sprite> BlankSprite(const std::string& address, const std::string& svg) {
  auto sprite = std::make_shared<Sprite>();
  sprite->name = address;
  sprite->size = Pixels::SvgSize(svg);
  const std::vector<float> borders = Pixels::SvgNumbers(svg, "data-borders");
  // One number stands for all four sides. Any count but one or four leaves the borders at 0.
  if (borders.size() == 1) sprite->borders = {borders[0], borders[0], borders[0], borders[0]};
  if (borders.size() == 4) sprite->borders = {borders[0], borders[1], borders[2], borders[3]};
  if (const auto pivot = Pixels::SvgNumbers(svg, "data-pivot"); pivot.size() == 2)
    sprite->pivot = {pivot[0], pivot[1]};
  // A single pixel is not empty, so Finish still gives the sprite a region with a texture.
  sprite->pixels = Pixels(1, 1);
  return sprite;
}

std::shared_ptr<Sprite> BegunSprite(const std::string& address, float scale) {
  std::string svg = The<Content>().Read(FileOfDrawing(address));
  auto sprite = BlankSprite(address, svg);
  const bool looksWhole = sprite->size.x > 0 && sprite->size.y > 0;  // else the caller is told what is wrong
  sprite->pixels = looksWhole ? Pixels() : Rasterise(svg, scale);
  // The text is moved away here, so everything else that needs it has to come before. madeScale
  // stays 0, which keeps Finish from starting the same work again.
  if (looksWhole) The<Rasteriser>().Begin(*sprite, std::move(svg), scale);
  return sprite;
}

}  // namespace

void LoadSpritesAsBlanks() { The<Rasterising>().isOn = false; }

template <>
Assets<Sprite>::Assets() : source(The<Sprites>().Source()) {}

Sprites::Sprites() : content(The<Content>()) {}

Assets<Sprite>::Source Sprites::Source() {
  // The thread that calls Source is remembered as the main one, and the switch is looked up here
  // once, so that workers need not look for it.
  return {[this](const std::string& address) { return content.Has(FileOfDrawing(address)); },
          [this, &rasterising = The<Rasterising>(),
           main = std::this_thread::get_id()](const std::string& address) {
            if (!rasterising.isOn) return BlankSprite(address, content.Read(FileOfDrawing(address)));
            return std::this_thread::get_id() == main ? BegunSprite(address, scale) : Load(address);
          },
          false, [this](Sprite& sprite) { Finish(sprite); }};
}

std::shared_ptr<Sprite> Sprites::Load(const std::string& address) const {
  const std::string svg = content.Read(FileOfDrawing(address));
  auto sprite = BlankSprite(address, svg);
  // The scale is read once and used from the sprite, since it may change while a worker draws.
  // Finish compares this very value with the current one.
  sprite->madeScale = scale;
  sprite->pixels = Rasterise(svg, sprite->madeScale);
  return sprite;
}

void Sprites::Finish(Sprite& sprite) {
  // Emptying `pixels` also tells the destructor that the sprite is no longer on its way.
  sprite.region = PlaceDrawing(std::exchange(sprite.pixels, {}));
  // The list holds bare pointers; the destructor takes them out again.
  loaded.push_back(&sprite);
  const bool isOutdated = sprite.madeScale != 0 && sprite.madeScale != scale;  // the window has changed since
  if (isOutdated) MakeAnew(sprite);
}

// One whose bundle has gone stays as sharp as it is.
void Sprites::MakeAnew(Sprite& sprite) {
  const std::string file = FileOfDrawing(sprite.name);
  // This comes before Free, so that a sprite that cannot be drawn again keeps its region.
  if (!content.Has(file)) return;
  atlas.Free(sprite.region);
  The<Rasteriser>().Begin(sprite, content.Read(file), scale);
}

// The new scale is set first because MakeAnew passes it on. Atlas and sizes are replaced before
// the loop, as the old regions lie in the old atlas; until a sprite is redrawn, its region keeps
// the old texture alive.
void Sprites::SetScale(float pixelsPerUnit) {
  if (pixelsPerUnit == scale) return;
  scale = pixelsPerUnit;
  if (!The<Rasterising>().isOn) return;
  atlas = Atlas();
  The<SpriteSizes>().Clear();
  for (Sprite* sprite : loaded) MakeAnew(*sprite);
}

void Codec<Asset<Sprite>>::Read(const Json& json, Asset<Sprite>& value, Reading& reading) {
  // Nothing or an empty text means no sprite and is no error; after a failure the value stays null
  // too.
  value = nullptr;
  if (json.IsNothing() || json.Text().empty()) return;
  try {
    value = The<Assets<Sprite>>().LoadNow(json.Text());  // mostly it is loaded, and the disk is not asked
  } catch (const std::exception& error) {
    if (!The<Assets<Sprite>>().Exists(json.Text()))
      return reading.Fail(json, "there is no drawing content/art/" + json.Text() + ".svg");
    reading.Fail(json, "\"" + json.Text() + "\" cannot be drawn: " + error.what());
  }
}

Json Codec<Asset<Sprite>>::Write(const Asset<Sprite>& value) { return value ? Json(value->name) : Json(); }

}  // namespace engine
