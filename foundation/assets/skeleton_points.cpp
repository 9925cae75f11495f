#include "foundation/assets/skeleton_points.h"

#include "engine/core/numbers.h"

using engine::Object;
using engine::Ref;
using engine::Vec2;
using engine::Vec3;
using engine::skeletal::Skeleton;
using engine::skeletal::SkeletonData;

namespace Tovaru {

SkeletonPoint::SkeletonPoint(const Skeleton& skeleton, int32_t slot, Ref<Object> root, Vec3 scale, int32_t id)
    : skeleton(&skeleton),
      data(skeleton.SharedData()),
      slot(slot),
      id(id),
      root(std::move(root)),
      rendererScale(std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)) {
  const auto* shown = skeleton.AttachmentOf(slot);
  isPoint = shown && shown->IsPoint();
}

Vec2 SkeletonPoint::LocalVector2() const {
  if (!IsThere() || !isPoint) return {};
  return skeleton->PointOf(slot) * Vec2{root->Scale().x * rendererScale.x, rendererScale.y};
}

Vec3 SkeletonPoint::LocalVector3() const {
  const Vec2 place = LocalVector2();
  return {place.x, place.y, place.y};
}

Vec3 SkeletonPoint::WorldVector3() const { return root ? root->Position() + LocalVector3() : Vec3(); }

Vec2 SkeletonPoint::Direction() const {
  if (!IsThere()) return {};
  return root->ToWorld().Apply(skeleton->PositionOf(data->slots[size_t(slot)].bone)) - WorldVector2();
}

Vec3 SkeletonPoint::Scale() const {
  if (!IsThere()) return {1, 1, 1};
  const float scale = skeleton->BonePose(data->slots[size_t(slot)].bone).scale.x;
  return {scale, scale, 1};
}

namespace SkeletonUtils {

namespace {

class PointFollower final : public engine::Component {
 public:
  explicit PointFollower(SkeletonPoint point) : point(std::move(point)) {}
  void OnLateFrame() override {
    const Vec2 place = point.WorldVector2();
    GetObject().SetPosition({place, GetObject().Depth()});
  }
  SkeletonPoint point;
};

}  // namespace

std::optional<SkeletonPoint> GetPoint(const Skeleton& skeleton, std::string_view slot, Ref<Object> root,
                                      Vec3 rendererScale) {
  const int32_t index = skeleton.IsReady() ? skeleton.Data().FindSlot(slot) : -1;
  if (index < 0) return {};
  return SkeletonPoint(skeleton, index, std::move(root), rendererScale);
}

std::vector<SkeletonPoint> GetPoints(const Skeleton& skeleton, std::string_view key, Ref<Object> root,
                                     Vec3 rendererScale) {
  std::vector<SkeletonPoint> points;
  if (!skeleton.IsReady()) return points;
  int32_t index = 0;
  for (const auto& slot : skeleton.Data().slots) {
    if (HasKey(slot.name, key))
      points.emplace_back(skeleton, index, root, rendererScale, TryParseId(slot.name));
    ++index;
  }
  return points;
}

int32_t TryParseId(std::string_view name) {
  return engine::ParseNumber<int32_t>(name.substr(name.rfind('-') + 1)).value_or(0);
}

float GetDuration(const SkeletonData& data, std::string_view animation) {
  const auto found = data.FindAnimation(animation);
  return found ? found->length : 0;
}

void CreatePointFollower(Object& object, const SkeletonPoint& point) { object.Add<PointFollower>(point); }

void RemovePointFollower(Object& object, const SkeletonPoint& point) {
  for (const auto& component : object.Components()) {
    auto* follower = dynamic_cast<PointFollower*>(component.get());
    if (follower && follower->point.SlotName() == point.SlotName()) follower->Destroy();
  }
}

void RemovePointFollowers(Object& object) {
  while (auto* follower = object.Find<PointFollower>()) follower->Destroy();
}

}  // namespace SkeletonUtils
}  // namespace Tovaru
