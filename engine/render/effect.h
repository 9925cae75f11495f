#pragma once
#include "engine/core/random.h"
#include "engine/render/sprite.h"

namespace engine {

// A number picked anew each time: 3 or [2, 4].
struct FloatRange {
  float from = 0, to = 0;
  float Pick(Random& random) const { return from == to ? from : random.Range(from, to); }
  friend bool operator==(const FloatRange&, const FloatRange&) = default;
};

template <>
struct Codec<FloatRange> {
  static std::string Expected() { return "number or [from, to]"; }
  static void Read(const Json& json, FloatRange& value, Reading& reading);
  static Json Write(const FloatRange& value);
};

// Where particles are born: anywhere in a box or ellipse, or on the ellipse's edge.
enum class EmissionShape : int32_t { Box, Circle, Ring };
inline NameTable<EmissionShape> EnumNames(EmissionShape) {
  return {{"box", EmissionShape::Box}, {"circle", EmissionShape::Circle}, {"ring", EmissionShape::Ring}};
}

struct ParticleEffect;
template <>
struct Codec<Asset<ParticleEffect>> {  // the name of another effect, or one written on the spot
  static std::string Expected() { return "effect"; }
  static void Read(const Json& json, Asset<ParticleEffect>& value, Reading& reading);
  static Json Write(const Asset<ParticleEffect>&) { return Json(); }
};

// How a cloud of particles looks and moves: content/assets/effects/NAME.json. Lengths are pixels of the
// drawings, angles degrees, counter-clockwise from the right; what happens over life is a list of evenly
// spaced stops.
struct ParticleEffect {
  struct Burst {
    float time = 0;
    FloatRange count{10, 10};

    static void Fields(auto& self, auto& field) {
      field("time", self.time, {.min = 0});
      field("count", self.count, {.required = true});
    }
  };

  std::string name;
  std::vector<Asset<Sprite>> sprites;  // each particle shows one of them
  Blend blend = Blend::Normal;
  std::vector<Asset<ParticleEffect>> children;  // play along with it

  float delay = 0;     // seconds before it begins
  float duration = 1;  // seconds over which particles are born
  bool loops = false;
  bool realTime = false;  // goes on while the game's time stands still
  std::vector<Burst> bursts;
  float perSecond = 0;
  float perDistance = 0;  // for each 100 pixels that the emitter moves
  int32_t limit = 1000;   // alive at the same time
  bool stays = false;     // particles stay where they are when the emitter moves

  EmissionShape shape = EmissionShape::Circle;
  Vec2 area;
  FloatRange direction{0, 360};
  bool outward = false;  // from the middle of the area instead
  FloatRange speed;
  Vec2 gravity;
  float drag = 0;  // share of the speed lost in a second, roughly

  FloatRange lifetime{1, 1};
  FloatRange size{1, 1};
  bool alongWay = false;   // the angle counts from the way it sets out on
  FloatRange angle, spin;  // spin is per second
  FloatRange tumble;       // turns per second about its own length, as paper does
  std::vector<Color> colors;
  std::vector<float> sizeOverLife;
  std::vector<Color> colorOverLife;

  static void Fields(auto& self, auto& field) {
    field("sprites", self.sprites);
    field("blend", self.blend);
    field("children", self.children);
    field("delay", self.delay, {.min = 0});
    field("duration", self.duration, {.min = 0.001});
    field("loops", self.loops);
    field("realTime", self.realTime);
    field("bursts", self.bursts);
    field("perSecond", self.perSecond, {.min = 0});
    field("perDistance", self.perDistance, {.min = 0});
    field("limit", self.limit, {.min = 1});
    field("stays", self.stays);
    field("shape", self.shape);
    field("area", self.area);
    field("direction", self.direction);
    field("outward", self.outward);
    field("speed", self.speed);
    field("gravity", self.gravity);
    field("drag", self.drag, {.min = 0});
    field("lifetime", self.lifetime);
    field("size", self.size);
    field("alongWay", self.alongWay);
    field("angle", self.angle);
    field("spin", self.spin);
    field("tumble", self.tumble);
    field("colors", self.colors);
    field("sizeOverLife", self.sizeOverLife);
    field("colorOverLife", self.colorOverLife);
  }
};

// Lets everybody load effects by their name: The<Assets<ParticleEffect>>().Load("confetti").
void DeclareEffects();

}  // namespace engine
