#pragma once
#include "engine/render/skeletons.h"

namespace Tovaru {

// A point that the animator has placed on a skeleton, as it lies at this moment:
//
//   auto hand = SkeletonUtils::GetPoint(player, "shot-slot");
//   if (hand) arrow.SetPosition(hand->WorldVector3());
//
// Once its skeleton is gone, or another one has taken its place, the point lies at (0, 0).
class SkeletonPoint {
 public:
  SkeletonPoint(engine::SkeletonPlayer& player, int32_t slot, int32_t id = 0);

  int32_t Id() const { return id; }  // 3 for the slot "hand-3"
  const std::string& SlotName() const { return Slot().name; }

  engine::Vec2 LocalVector2() const { return LocalVector3().Flat(); }
  engine::Vec3 LocalVector3() const;  // from the skeleton's object; its height is its depth, too
  engine::Vec2 WorldVector2() const;
  engine::Vec3 WorldVector3() const;
  engine::Vec2 Direction() const;  // from the point to its bone
  engine::Vec3 Scale() const;

 private:
  bool IsThere() const { return player && player->Data() == data; }
  const engine::skeletal::Slot& Slot() const { return data->slots[size_t(slot)]; }

  engine::Ref<engine::SkeletonPlayer> player;
  engine::Asset<engine::skeletal::SkeletonData> data;
  int32_t slot, id;
};

namespace SkeletonUtils {

std::optional<SkeletonPoint> GetPoint(engine::SkeletonPlayer& player, std::string_view slot);
// Of all slots that have the key in their names.
std::vector<SkeletonPoint> GetPoints(engine::SkeletonPlayer& player, std::string_view key);

int32_t TryParseId(std::string_view name);  // the number behind the last "-", or 0
inline bool HasKey(std::string_view name, std::string_view key) { return name.find(key) != name.npos; }
float GetDuration(const engine::skeletal::SkeletonData& data, std::string_view animation);  // seconds, or 0

// Lets an object stay at a point.
void CreatePointFollower(engine::Object& object, const SkeletonPoint& point);
void RemovePointFollower(engine::Object& object, const SkeletonPoint& point);
void RemovePointFollowers(engine::Object& object);

}  // namespace SkeletonUtils
}  // namespace Tovaru
