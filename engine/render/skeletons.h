#pragma once
#include "engine/render/world.h"
#include "engine/skeletal/figure.h"

namespace engine {

// Plays a skeleton at its object: in the world beside a SkeletonRenderer, in the interface beside a
// SkeletonGraphic.
//
//   "skeleton": { "skeleton": "hero", "animation": "idle_1" }
//
//   player.State().Play(0, "attack_1");
//   player.State().Queue(0, "idle_1", true);
//
// Skeletons look to the right; SetScale({-1, 1}) turns them round.
class SkeletonPlayer final : public Component {
 public:
  void SetSkeleton(Asset<skeletal::SkeletonData> next, std::string_view nextSkin = {});
  const Asset<skeletal::SkeletonData>& Data() const { return data; }
  bool IsReady() const { return figure.IsReady(); }
  skeletal::Skeleton& Skeleton() { return figure.skeleton; }
  skeletal::AnimationState& State() { return figure.state; }

  float Speed() const { return speed; }
  void SetSpeed(float factor) { speed = std::max(0.0f, factor); }
  void SetRealTime(bool on) { realTime = on; }  // it goes on while the game's time stands still
  // Off: it moves only by Advance, which any thread may call, and tells what happened only by
  // State().Deliver().
  void SetRunsByItself(bool on) { runsByItself = on; }
  void Advance(float seconds) { figure.Advance(seconds); }

  Affine ToWorld() const;  // from the skeleton's own space
  // In the world. An unknown bone lies at the skeleton's origin.
  Affine PlaceOfBone(std::string_view name) const;
  Rect Bounds() const;
  // Shifts the picture alone: bones, slots and bounds stay where they are.
  Vec2 DrawOffset() const { return drawOffset; }
  void SetDrawOffset(Vec2 inWorld) { drawOffset = inWorld; }

  static constexpr int32_t kAllParts = -1;
  // One of the parts between the skeleton's separators, or all of it.
  void Draw(DrawList& list, const Affine& toTarget, int32_t part, Color tint, Material material);

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("skeleton", self.data);
    field("skin", self.skin);
    field("animation", self.animation);
    field("speed", self.speed, {.min = 0});
    field("realTime", self.realTime);
  }

 private:
  friend class Skeletons;
  void Rebuild();

  Asset<skeletal::SkeletonData> data;
  std::string skin, animation;  // the animation loops
  float speed = 1;
  bool realTime = false;
  bool runsByItself = true;
  Vec2 drawOffset;

  skeletal::Figure figure;
  std::shared_ptr<const std::vector<Asset<Sprite>>> drawings;
  int64_t seenIn = -1, builtIn = -1;  // frames
  size_t slot = 0;                    // its place among all that are in effect
};

// All skeletons in effect. They take their next step in one job a frame, on all threads; those that nobody
// sees only keep time.
class Skeletons {
 public:
  Skeletons();
  // The pictures of a skeleton. They stay loaded for as long as it does.
  std::shared_ptr<const std::vector<Asset<Sprite>>> DrawingsOf(const Asset<skeletal::SkeletonData>& data);
  Task<> LoadDrawings(Asset<skeletal::SkeletonData> data);  // before it is shown, without holding the game up

 private:
  friend class SkeletonPlayer;
  void Run();

  struct Drawings {
    std::weak_ptr<const skeletal::SkeletonData> owner;
    std::shared_ptr<const std::vector<Asset<Sprite>>> sprites;
  };
  std::vector<SkeletonPlayer*> players;
  std::vector<Drawings> drawings;
  Bag bag;
};

// Shows the skeleton of its object, or of the nearest one above, in the world.
class SkeletonRenderer final : public WorldGraphic {
 public:
  // Leaves the drawing to new objects below, one for each part between the separators and the first behind
  // all others. Each can have its own place among what stands in the world.
  std::vector<SkeletonRenderer*> Split();

  Rect Bounds() const override;
  void Draw(DrawList& list, const Affine& toTarget) const override;

  static void Fields(auto& self, auto& field) {
    WorldGraphic::Fields(self, field);
    field("part", self.part);
  }

 private:
  SkeletonPlayer* Player() const;
  int32_t part = SkeletonPlayer::kAllParts;
  mutable Ref<SkeletonPlayer> player;
};

// Keeps its object at a bone.
class BoneFollower final : public Component {
 public:
  void Follow(SkeletonPlayer& next, std::string nextBone);
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) {
    field("skeleton", self.player, {.optional = true});
    field("bone", self.bone, {.required = true});
    field("turns", self.turns);
  }

 private:
  Ref<SkeletonPlayer> player;
  std::string bone;
  bool turns = true;
};

// In templates a skeleton stands by its name.
template <>
struct Codec<Asset<skeletal::SkeletonData>> {
  static std::string Expected() { return "skeleton"; }
  static void Read(const Json& json, Asset<skeletal::SkeletonData>& value, Reading& reading);
  static Json Write(const Asset<skeletal::SkeletonData>& value);
};

}  // namespace engine
