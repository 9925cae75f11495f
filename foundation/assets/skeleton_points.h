#pragma once
#include "engine/scene/object.h"
#include "engine/skeletal/skeleton.h"

namespace Tovaru {

// A point that the animator has placed on a skeleton, as it lies in the world at this moment:
//
//   auto hand = SkeletonUtils::GetPoint(skeleton, "shot-slot", &unit, scale);
//   if (hand) arrow.SetPosition(hand->WorldVector3());
//
// `root` is the object that draws the skeleton; once that is gone, the point lies at (0, 0).
class SkeletonPoint {
 public:
  SkeletonPoint(const engine::skeletal::Skeleton& skeleton, int32_t slot, engine::Ref<engine::Object> root,
                engine::Vec3 rendererScale, int32_t id = 0);

  int32_t Id() const { return id; }  // 3 for the slot "hand-3"
  const std::string& SlotName() const { return data->slots[size_t(slot)].name; }

  engine::Vec2 LocalVector2() const;
  engine::Vec3 LocalVector3() const;  // its height is its depth, too
  engine::Vec2 WorldVector2() const { return WorldVector3().Flat(); }
  engine::Vec3 WorldVector3() const;
  engine::Vec2 Direction() const;  // from the point to its bone
  engine::Vec3 Scale() const;

 private:
  bool IsThere() const { return root && skeleton->SharedData() == data; }

  const engine::skeletal::Skeleton* skeleton;  // belongs to the root
  std::shared_ptr<const engine::skeletal::SkeletonData> data;
  int32_t slot, id;
  bool isPoint;  // a slot that shows a picture lies at the skeleton's origin
  engine::Ref<engine::Object> root;
  engine::Vec3 rendererScale;
};

namespace SkeletonUtils {

std::optional<SkeletonPoint> GetPoint(const engine::skeletal::Skeleton& skeleton, std::string_view slot,
                                      engine::Ref<engine::Object> root, engine::Vec3 rendererScale);
// Of all slots that have the key in their names.
std::vector<SkeletonPoint> GetPoints(const engine::skeletal::Skeleton& skeleton, std::string_view key,
                                     engine::Ref<engine::Object> root, engine::Vec3 rendererScale);

int32_t TryParseId(std::string_view name);  // the number behind the last "-", or 0
inline bool HasKey(std::string_view name, std::string_view key) { return name.find(key) != name.npos; }
float GetDuration(const engine::skeletal::SkeletonData& data, std::string_view animation);  // seconds, or 0

// Lets an object stay at a point.
void CreatePointFollower(engine::Object& object, const SkeletonPoint& point);
void RemovePointFollower(engine::Object& object, const SkeletonPoint& point);
void RemovePointFollowers(engine::Object& object);

}  // namespace SkeletonUtils
}  // namespace Tovaru
