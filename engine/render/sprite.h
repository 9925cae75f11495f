#pragma once
#include "engine/data/assets.h"
#include "engine/data/fields.h"
#include "engine/render/draw_list.h"

namespace engine {

class Content;

inline NameTable<Blend> EnumNames(Blend) {
  return {{"normal", Blend::Normal}, {"additive", Blend::Additive}};
}

struct Borders {
  float left = 0, bottom = 0, right = 0, top = 0;
  friend bool operator==(const Borders&, const Borders&) = default;
};

// A picture of the game in its own units: one unit is a pixel at scale 1, whatever the device shows.
struct Sprite {
  std::string name;
  Region region;
  Vec2 size;
  Vec2 pivot{0.5f, 0.5f};
  Borders borders;  // the parts that keep their size when it is stretched in nine parts

  Vec2 UvLow() const;  // lower left and upper right corner in its texture
  Vec2 UvHigh() const;

  ~Sprite();
  Pixels pixels;        // on its way into the atlas
  float madeScale = 0;  // of those pixels, when a worker has made them
};

// Draws a sprite over an area, placed by `toTarget`. Stretched in nine parts when it has borders; `fill` cuts
// it at a share of its width or height.
enum class FillSide : int32_t { All, FromLeft, FromRight, FromBottom, FromTop };
struct SpriteLook {
  Color color = kWhite;
  Material material;
  bool nineParts = true;
  FillSide fillSide = FillSide::All;
  float fill = 1;
};
void DrawSprite(DrawList& list, const Sprite& sprite, const Rect& area, const Affine& toTarget,
                const SpriteLook& look);

// The drawings of the game: "coin" is content/art/coin.svg, rasterised at the scale of the device. Its <svg>
// may say
//   data-borders="32" or "left bottom right top"   what keeps its size when the picture is stretched
//   data-pivot="0.5 0"                             the point, from 0 to 1, by which it stands in the world
class Sprites {
 public:
  Sprites();
  float Scale() const { return scale; }
  void SetScale(float pixelsPerUnit);  // rasterises everything loaded anew
  Atlas& GetAtlas() { return atlas; }
  Assets<Sprite>::Source Source();

 private:
  friend struct Sprite;
  std::shared_ptr<Sprite> Load(const std::string& address) const;
  void Finish(Sprite& sprite);
  void MakeAnew(Sprite& sprite);
  const Content& content;        // workers read it too,
  std::atomic<float> scale = 1;  // and this
  Atlas atlas;
  std::vector<Sprite*> loaded;
};

template <>
Assets<Sprite>::Assets();  // with the source above

// In templates a sprite stands by its name.
template <>
struct Codec<Asset<Sprite>> {
  static std::string Expected() { return "picture"; }
  static void Read(const Json& json, Asset<Sprite>& value, Reading& reading);
  static Json Write(const Asset<Sprite>& value);
};

}  // namespace engine
