#pragma once
#include "engine/skeletal/skeleton_data.h"

namespace engine::skeletal {

// A skeleton ready to be drawn: plain arrays in the skeleton's own space (y up), from back to front.
struct Mesh {
  struct Piece {
    int32_t picture = 0;  // in SkeletonData::pictures
    Blend blend = Blend::Normal;
    Color color;
    uint32_t firstVertex = 0, vertexCount = 0;
    uint32_t firstIndex = 0, indexCount = 0;
  };

  // What is drawn between the separators: one layer more than there are separators.
  size_t LayerCount() const { return cuts.size() + 1; }
  std::span<const Piece> Layer(size_t index) const;

  std::vector<Vec2> points;
  std::vector<Vec2> uvs;
  std::vector<uint16_t> indices;  // into points and uvs
  std::vector<Piece> pieces;
  std::vector<uint32_t> cuts;  // the pieces with which the second and later layers begin
  Rect bounds;
};

// All that animations can change.
struct Posture {
  struct SlotLook {
    Color color;
    int32_t shows = -1;
  };
  std::vector<Pose> bones;
  std::vector<SlotLook> slots;
  const std::vector<uint16_t>* order = nullptr;
};

// One instance of a skeleton. What the game sets here stays; animations play on top of it.
//   Skeleton hero(data);
//   hero.SetSkin("red");
//   hero.scale.x = -1;                                  // looks to the other side
//   Vec2 hand = hero.PointOf(hero.Data().FindSlot("shot-slot"));
class Skeleton {
 public:
  Skeleton() = default;
  explicit Skeleton(std::shared_ptr<const SkeletonData> data, std::string_view skin = {});
  bool IsReady() const { return data != nullptr; }
  const SkeletonData& Data() const { return *data; }

  Color color;       // of the whole figure
  Vec2 scale{1, 1};  // (-1, 1) mirrors it

  // "" is the look without a skin. False, and no change, for an unknown one.
  bool SetSkin(std::string_view name);
  std::string_view SkinName() const { return skin ? std::string_view(skin->name) : std::string_view(); }

  // A slot or bone that the skeleton does not have (-1) changes nothing, and lies at its origin.
  void SetSlotColor(int32_t slot, Color tint);
  bool SetAttachment(int32_t slot, std::string_view name);  // "" shows nothing
  const Attachment* AttachmentOf(int32_t slot) const;       // what it shows now, with the skin
  const Pose& BonePose(int32_t bone) const { return own.bones[size_t(bone)]; }

  // Where things are now, in the skeleton's space with its scale.
  Affine PlaceOf(int32_t bone) const { return bone < 0 ? Flip() : Flip() * places[size_t(bone)]; }
  Vec2 PositionOf(int32_t bone) const { return PlaceOf(bone).Apply({}); }
  Vec2 PointOf(int32_t slot) const;  // the point that the slot shows; without one, its bone

  // Slots in front of which drawing pauses, so that something else can stand between.
  void SetSeparators(std::vector<int32_t> slots) { separators = std::move(slots); }
  const std::vector<int32_t>& Separators() const { return separators; }

  // The two halves of a frame's work. Both touch only this skeleton: any thread may do them.
  void Stand(const Posture& posture);
  void Build(Mesh& mesh) const;

  const Posture& Own() const { return own; }
  const Posture& Now() const { return now; }
  bool IsChanged() const { return changed; }  // since it last took a stand

 private:
  Affine Flip() const { return {scale.x, 0, 0, scale.y, 0, 0}; }
  const Attachment* Resolve(int32_t attachment) const;

  std::shared_ptr<const SkeletonData> data;
  const Skin* skin = nullptr;
  Posture own;
  Posture now;
  std::vector<Affine> places;
  std::vector<int32_t> separators;
  bool changed = false;
};

}  // namespace engine::skeletal
