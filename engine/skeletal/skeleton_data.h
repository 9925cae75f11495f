#pragma once
#include "engine/core/geometry.h"

// What a skeleton is made of. Read once from its file, then shared by every figure that wears it; never
// changed.
namespace engine::skeletal {

// Where a bone stands on its parent.
struct Pose {
  Vec2 at;
  float turn = 0;  // degrees, counter-clockwise
  Vec2 scale{1, 1};

  Affine Place() const;
};

struct Bone {
  std::string name;
  int32_t parent = -1;  // stands before its children; only the first bone, "root", has none
  Pose rest;
};

enum class Blend : int32_t { Normal, Additive };

// What a slot can show: a picture, a picture that bends with several bones, or nothing but a named point.
struct Attachment {
  struct Corner {
    Vec2 at;  // on the slot's bone
    Vec2 uv;  // (0, 0) is the upper left of the picture
  };
  struct Pull {  // a corner's place on one of the bones that move it
    uint16_t bone = 0;
    float share = 0;
    Vec2 at;
  };

  bool IsPoint() const { return picture < 0; }

  std::string name;
  int32_t picture = -1;  // in SkeletonData::pictures
  Color tint;
  Affine place;  // on the slot's bone
  std::vector<Corner> corners;
  std::vector<uint16_t> indices;             // three for each triangle
  std::vector<std::pair<Pull, Pull>> pulls;  // one pair for each corner of what bends, otherwise none
};

struct Slot {
  std::string name;
  int32_t bone = 0;
  Color color;
  Blend blend = Blend::Normal;
  bool hidden = false;               // never drawn, whatever an animation shows here
  int32_t shows = -1;                // in SkeletonData::attachments; -1 for nothing
  std::vector<int32_t> attachments;  // all that it can show
};

// Other pictures for the same figure.
struct Skin {
  std::string name;
  std::vector<int32_t> instead;  // for each attachment the one that stands in for it
};

// How a value comes to its next key: a curve from (0, 0) to (1, 1), which may overshoot.
class Curve {
 public:
  Curve(Vec2 first, Vec2 second);  // the two handles of a cubic curve
  float At(float share) const {
    const float place = Clamp01(share) * kSteps;
    const auto step = std::min(int32_t(place), kSteps - 1);
    return Lerp(heights[size_t(step)], heights[size_t(step) + 1], place - float(step));
  }

 private:
  static constexpr int32_t kSteps = 32;
  std::array<float, kSteps + 1> heights;
};

struct Animation {
  static constexpr int32_t kLinear = -1, kStepped = -2;  // instead of a curve

  template <class T>
  struct Key {
    float time = 0;
    int32_t curve = kLinear;
    T value{};
  };
  template <class T>
  struct Timeline {
    int32_t target = 0;  // a bone or a slot
    std::vector<Key<T>> keys;
  };
  struct Event {
    float time = 0;
    std::string name;
  };

  float TimeOf(std::string_view event) const;  // of the first event with that name; 0 when there is none

  std::string name;
  float length = 0;
  float mix = 0;  // seconds over which the one before it fades into it
  std::vector<Curve> curves;
  std::vector<Timeline<Vec2>> moves, scales;  // changes to the pose at rest
  std::vector<Timeline<float>> turns;
  std::vector<Timeline<Color>> colors;
  std::vector<Timeline<int32_t>> shows;
  std::vector<Key<std::vector<uint16_t>>> orders;  // slots from back to front
  std::vector<Event> events;
};

struct SkeletonData {
  int32_t FindBone(std::string_view name) const;  // -1 when there is none
  int32_t FindSlot(std::string_view name) const;
  const Skin* FindSkin(std::string_view name) const;
  std::shared_ptr<const Animation> FindAnimation(std::string_view name) const;

  std::string name;
  std::vector<Bone> bones;
  std::vector<Slot> slots;
  std::vector<uint16_t> order;  // of the slots at rest, from back to front
  std::vector<Attachment> attachments;
  std::vector<Skin> skins;
  std::vector<std::string> pictures;
  std::vector<std::shared_ptr<const Animation>> animations;
};

}  // namespace engine::skeletal
