#pragma once
#include "engine/render/sprite.h"
#include "engine/scene/templates.h"

namespace engine {

constexpr float kPixelsPerUnit = 100;  // how large drawings stand in the world

// The layers of the world, from back to front: content/config/layers.json.
class Layers {
 public:
  Layers();
  std::optional<int32_t> Find(std::string_view name) const;
  const std::string& Name(int32_t index) const { return names.at(size_t(index)); }

 private:
  std::vector<std::string> names;
};

struct Layer {
  Layer();
  explicit Layer(std::string_view name);  // an unknown name is logged and reads as "Default"
  int32_t index = 0;
};

template <>
struct Codec<Layer> {  // by its name
  static std::string Expected() { return "layer"; }
  static void Read(const Json& json, Layer& value, Reading& reading);
  static Json Write(const Layer& value) { return Json(The<Layers>().Name(value.index)); }
};

// Something that stands in the world and is seen through a camera. Sorted by layer, then order, then depth:
// what has the smaller depth lies in front. Derived classes that have these hooks of their own call them here
// too.
class WorldGraphic : public Component {
 public:
  void OnActivated() override;
  void OnDeactivated() override;

  void SetLayer(std::string_view name) { layer = Layer(name); }
  int32_t Order() const { return order; }
  void SetOrder(int32_t value) { order = value; }
  Color GetColor() const { return color; }
  void SetColor(Color value) { color = value; }
  // Fades it as a whole and alone, whatever its colours are.
  float Opacity() const { return opacity; }
  void SetOpacity(float value) { opacity = value; }
  const Material& GetMaterial() const { return material; }
  void SetMaterial(Material value) { material = value; }

  // Whether the camera saw any of it when it last looked. Right also when drawing is left out.
  bool IsVisible() const { return visible; }
  virtual Rect Bounds() const = 0;  // in the world
  virtual void Draw(DrawList& list, const Affine& toTarget) const = 0;

  static void Fields(auto& self, auto& field) {
    field("layer", self.layer);
    field("order", self.order);
    field("color", self.color);
    field("blend", self.material.blend);
  }

 protected:
  Color ShownColor() const { return color.WithAlpha(color.a * opacity); }
  Layer layer;
  int32_t order = 0;
  Color color;
  Material material;

 private:
  friend class World;
  float opacity = 1;
  bool visible = false;
  size_t slot = 0;  // its place among all graphics
};

// A drawing in the world, around its pivot.
class SpriteRenderer final : public WorldGraphic {
 public:
  const Asset<Sprite>& GetSprite() const { return sprite; }
  void SetSprite(Asset<Sprite> next) { sprite = std::move(next); }
  Vec2 Size() const;                          // in units of the world
  void SetSize(Vec2 value) { size = value; }  // stretches it; (0, 0) gives it its own size back

  Rect Bounds() const override;
  void Draw(DrawList& list, const Affine& toTarget) const override;

  static void Fields(auto& self, auto& field) {
    WorldGraphic::Fields(self, field);
    field("sprite", self.sprite);
    field("size", self.size);
  }

 private:
  Asset<Sprite> sprite;
  Vec2 size;
};

// All graphics in effect, of all scenes.
class World {
 public:
  // Puts in order what has moved, and finds out what can be seen. Done in each frame, also when nothing is
  // drawn.
  void Look(const Rect& view);
  void Draw(DrawList& list, const Affine& toTarget) const;  // what was seen

 private:
  friend class WorldGraphic;
  struct Entry {
    uint64_t place = 0;   // layer, order and depth in one number
    uint64_t serial = 0;  // the newer one lies in front
    WorldGraphic* graphic = nullptr;
    bool operator<(const Entry& other) const {
      return place != other.place ? place < other.place : serial < other.serial;
    }
  };
  static uint64_t PlaceOf(const WorldGraphic& graphic);
  void Sort();

  std::vector<Entry> entries, moved;
  uint64_t nextSerial = 0;
};

// The components of the world and its effects, for templates. Called once at start.
void DeclareWorldComponents();

}  // namespace engine
