/*
 * Works out where a skeleton's slots lie from its current pose, and lets objects follow them. A
 * SkeletonPoint stores no position: each call asks the player again, after checking that it still
 * shows the data the point was made from. Followers are components that copy the point's place to
 * their object in every late frame.
 */
#include "foundation/assets/skeleton_points.h"

#include "engine/core/numbers.h"

using engine::Object;
using engine::SkeletonPlayer;
using engine::Vec2;
using engine::Vec3;

namespace Tovaru {

// The data is kept beside the player so that a change of skeleton can be noticed; `slot` is an
// index into that data only.
SkeletonPoint::SkeletonPoint(SkeletonPlayer& player, int32_t slot, int32_t id)
    : player(&player), data(player.Data()), slot(slot), id(id) {}

Vec2 SkeletonPoint::WorldVector2() const {
  return IsThere() ? player->ToWorld().Apply(player->Skeleton().PointOf(slot)) : Vec2();
}

Vec3 SkeletonPoint::LocalVector3() const {
  if (!IsThere()) return {};
  const Vec2 place = WorldVector2() - player->GetObject().Position().Flat();
  // The height doubles as depth: with the object at (10, 5) and the point at (12, 8), this is (2,
  // 3, 3).
  return {place, place.y};
}

Vec3 SkeletonPoint::WorldVector3() const {
  return IsThere() ? player->GetObject().Position() + LocalVector3() : Vec3();
}

Vec2 SkeletonPoint::Direction() const {
  if (!IsThere()) return {};
  // Not normalized: its length is the distance from the point to the bone.
  return player->ToWorld().Apply(player->Skeleton().PositionOf(Slot().bone)) - WorldVector2();
}

Vec3 SkeletonPoint::Scale() const {
  if (!IsThere()) return {1, 1, 1};
  // Only the bone's x scale counts, so a bone scaled by (2, 3) gives (2, 2, 1).
  const float scale = player->Skeleton().BonePose(Slot().bone).scale.x;
  return {scale, scale, 1};
}

namespace SkeletonUtils {

namespace {

class PointFollower final : public engine::Component {
 public:
  explicit PointFollower(SkeletonPoint point) : point(std::move(point)) {}
  void OnLateFrame() override {
    const Vec2 place = point.WorldVector2();
    // Only the place is taken from the point; the object keeps its own depth.
    GetObject().SetPosition({place, GetObject().Depth()});
  }
  SkeletonPoint point;
};

}  // namespace

std::optional<SkeletonPoint> GetPoint(SkeletonPlayer& player, std::string_view slot) {
  // A player that is not ready is treated like one without such a slot.
  const int32_t index = player.IsReady() ? player.Data()->FindSlot(slot) : -1;
  return index < 0 ? std::nullopt : std::optional<SkeletonPoint>(std::in_place, player, index);
}

std::vector<SkeletonPoint> GetPoints(SkeletonPlayer& player, std::string_view key) {
  std::vector<SkeletonPoint> points;
  if (!player.IsReady()) return points;
  int32_t index = 0;
  for (const auto& slot : player.Data()->slots) {
    if (HasKey(slot.name, key)) points.emplace_back(player, index, TryParseId(slot.name));
    // Slots without the key are counted too, as a point needs the slot's place in the full list.
    ++index;
  }
  return points;
}

int32_t TryParseId(std::string_view name) {
  // Without a "-", rfind gives npos, and adding 1 wraps to 0, so the whole name is tried: "hand-3"
  // gives 3, "7" gives 7, "hand" gives 0.
  return engine::ParseNumber<int32_t>(name.substr(name.rfind('-') + 1)).value_or(0);
}

float GetDuration(const engine::skeletal::SkeletonData& data, std::string_view animation) {
  const auto found = data.FindAnimation(animation);
  return found ? found->length : 0;
}

void CreatePointFollower(Object& object, const SkeletonPoint& point) { object.Add<PointFollower>(point); }

void RemovePointFollower(Object& object, const SkeletonPoint& point) {
  for (const auto& component : object.Components()) {
    auto* follower = dynamic_cast<PointFollower*>(component.get());
    // Slot names alone are compared, so an equal name on another skeleton matches as well.
    if (follower && follower->point.SlotName() == point.SlotName()) follower->Destroy();
  }
}

void RemovePointFollowers(Object& object) {
  while (auto* follower = object.Find<PointFollower>()) follower->Destroy();
}

}  // namespace SkeletonUtils
}  // namespace Tovaru
