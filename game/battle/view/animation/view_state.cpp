/*
 * Handles the two skeletons of a unit's view, front and back, of which one is active at a time. It
 * loads and slices them, tints and measures them, and finds the points on them where a unit is hit
 * or shoots from. currentRender says which side is meant, and Shown reads it on each call, so
 * points and bounds follow a turn by themselves. A skeleton may not be ready yet, so much of the
 * code tests for that and has an answer in its place.
 */
#include "game/battle/view/animation/view_state.h"

#include "engine/core/text.h"
#include "foundation/assets/skeleton_points.h"

namespace Tovaru::Game::Animation {

void RenderDirectionData::SetSkeleton(engine::Asset<engine::skeletal::SkeletonData> data,
                                      std::string_view skin) {
  player->SetSkeleton(std::move(data), skin);
  engine::skeletal::Mesh mesh;
  // The mesh is built once only to learn its bounds, which Bounds later uses without building it
  // again. If the skeleton is not ready, the bounds are those of an empty mesh.
  if (player->IsReady()) player->Skeleton().Build(mesh);
  boundsAtRest = mesh.bounds;
}

void RenderDirectionData::SliceMesh(const ItemSlotsData& slots) {
  constexpr float kGap = 0.000002f;  // what is equipped lies half of this in front of the unit's own depth
  engine::Object& object = player->GetObject();
  for (auto* part : object.AllBelow<engine::SkeletonRenderer>(true)) {
    // Removes the parts of an earlier slicing and spares the main renderer, so a view can be
    // sliced again for another look.
    if (part != renderer.Get()) part->GetObject().Destroy();
  }
  renderer->SetEnabled(true);

  std::vector<const ItemData*> items;
  std::vector<int32_t> separators;
  for (const ItemData& item : slots.itemDatas) {
    const int32_t slot = player->Data()->FindSlot(item.separatorSlotName);
    // Both lists grow together or not at all, so an item and its separator keep the same index.
    if (slot < 0 || item.layerName.empty()) continue;
    items.push_back(&item);
    separators.push_back(slot);
  }
  // Set even when the list is empty, which clears the separators from before.
  player->Skeleton().SetSeparators(std::move(separators));
  if (items.empty()) return;

  const auto parts = renderer->Split();
  for (size_t fromFront = 0; fromFront < parts.size(); ++fromFront) {
    // Walks the parts from the last to the first. With two items and three parts, the layers go to
    // item 0, item 1 and again item 0, as the part furthest back has no item of its own.
    engine::SkeletonRenderer& part = *parts[parts.size() - 1 - fromFront];
    part.SetLayer(items[fromFront < items.size() ? fromFront : 0]->layerName);
    part.SetOrder(items[0]->maxRenderIndex);
    // Three parts come to lie at -1, 0 and 1 times the gap, so the middle one keeps the unit's own
    // depth.
    part.GetObject().SetLocalPosition({0, 0, (float(fromFront) - 1) * kGap});
  }
}

void RenderDirectionData::Forget() const {
  if (IsReady()) player->State().Reset(player->Data());
}

engine::Rect RenderDirectionData::Bounds() const {
  if (!IsReady()) return {};
  engine::Rect own = boundsAtRest;
  // Mirrors the rectangle: one from -1 to 3 has its high end at 3, so it now starts at -3 and with
  // its width of 4 ends at 1.
  if (player->Skeleton().scale.x < 0) own.x = -own.High().x;
  return player->ToWorld().Around(own);
}

void UnitViewState::Show(RenderDirectionType side) {
  // Must come before currentRender changes, since Shown would otherwise give the new side. Showing
  // the same side again does not disturb its animation.
  if (side != currentRender) Shown().Forget();
  currentRender = side;
  for (const RenderDirectionData& each : skeletons) each.player->GetObject().SetActive(&each == &Shown());
}

bool UnitViewState::IsReInitSkeleton() const {
  // One skeleton that is not ready is enough to set up both again. A different skin alone is not.
  return lastRigId != look->rigInfo->data.id || !skeletons[0].IsReady() || !skeletons[1].IsReady();
}

bool UnitViewState::IsVisible() const {
  if (!setUp) return false;
  const engine::Rect bounds = Shown().Bounds();
  // Without cameras to ask, a bound unit counts as visible.
  return !setUp->cameras || setUp->cameras->IsVisible(bounds.Center(), bounds.Size() / 2);
}

float UnitViewState::GetAnimationDuration(AnimationType type) const {
  constexpr float kOfMissing = 0.3f;  // seconds for which a skeleton pauses in its place
  const auto names = namesDirection.find(type);
  if (names == namesDirection.end()) return 0;
  // Measures the first name in the list, whatever the facing. FillPattern gives five names, so
  // there is a first. A type without names lasts 0 seconds, a name that the skeleton lacks 0.3.
  const auto animation =
      Shown().IsReady() ? Shown().player->Data()->FindAnimation(names->second[0]) : nullptr;
  return animation ? animation->length : kOfMissing;
}

void UnitViewState::SetColor(Color next) {
  color = next;
  // Alpha is not weakened: pure red with alpha 0.4 at a strength of 0.5 shows as (1, 0.5, 0.5)
  // with alpha 0.4. The full colour is what is stored, so setting it again does not fade it
  // further.
  const Color shown = engine::Lerp(engine::kWhite, color, tintStrength).WithAlpha(color.a);
  for (const RenderDirectionData& each : skeletons) {
    if (each.IsReady()) each.player->Skeleton().color = shown;
  }
}

void UnitViewState::SetRecoil(Vec2 offset) const {
  // Moves both sides, so the offset holds when the view turns.
  for (const RenderDirectionData& each : skeletons) {
    if (each.player) each.player->SetDrawOffset(offset);
  }
}

IUnitMoveController* UnitViewState::Mover() const {
  return setUp && setUp->unitController ? setUp->unitController->MoveController() : nullptr;
}

void UnitViewState::ForgetFacing() {
  currentDirection = prevDirection = UnitDirection::None;
  // With the held direction at zero, a walking state takes over the next wanted one without
  // waiting.
  currentDirectionCache = prevDirectionCache = {};
}

namespace {

class SkeletonPointsBase : public engine::Referable, public ISkeletonPoints {
 public:
  // Keeps a reference, so the view must outlive its points and stay where it is in memory.
  explicit SkeletonPointsBase(const UnitViewState& view) : view(view) {}
  Vec2 GetPosition(std::string_view key) const override {
    const auto point = view.Shown().IsReady() ? Find(*view.Shown().player, key) : std::nullopt;
    // Falls back to the place of the render slot, and to zero when there is none.
    return point ? *point : view.renderSlot ? view.renderSlot->Position().Flat() : Vec2();
  }

 private:
  virtual std::optional<Vec2> Find(engine::SkeletonPlayer& player, std::string_view key) const = 0;
  const UnitViewState& view;
};

// In the three slots that the animator has made for them.
class SkeletonPointsDataSlot final : public SkeletonPointsBase {
  using SkeletonPointsBase::SkeletonPointsBase;
  std::optional<Vec2> Find(engine::SkeletonPlayer& player, std::string_view key) const override {
    const char* slot = key == "arm"    ? "shot-slot"
                       : key == "head" ? "head-slot"
                       : key == "body" ? "hit-slot"
                                       : "";
    const auto point = SkeletonUtils::GetPoint(player, slot);
    return point ? std::optional(point->WorldVector2()) : std::nullopt;
  }
};

// At the bone of the first slot that has the word in its name.
class SkeletonPointsDataRegex final : public SkeletonPointsBase {
  using SkeletonPointsBase::SkeletonPointsBase;
  std::optional<Vec2> Find(engine::SkeletonPlayer& player, std::string_view key) const override {
    if (key != "arm" && key != "head" && key != "body") return std::nullopt;
    for (const auto& slot : player.Data()->slots) {
      // The key is in lower case, so the slot's name is lowered too: "RightArm" answers to "arm".
      // If several match, the order of the slots decides.
      if (engine::ToLower(slot.name).find(key) != std::string::npos)
        return player.ToWorld().Apply(player.Skeleton().PositionOf(slot.bone));
    }
    return std::nullopt;
  }
};

}  // namespace

std::unique_ptr<ISkeletonPoints> MakeSkeletonPoints(const UnitViewState& view, SkeletonPointsType type) {
  if (type == SkeletonPointsType::SkeletonPoints) return std::make_unique<SkeletonPointsDataSlot>(view);
  if (type == SkeletonPointsType::NotOptimized) return std::make_unique<SkeletonPointsDataRegex>(view);
  // Other types have no points, and the caller gets null.
  return nullptr;
}

}  // namespace Tovaru::Game::Animation
