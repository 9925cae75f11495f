#pragma once
#include "engine/render/skeletons.h"
#include "game/battle/view/units/unit_set_up.h"

namespace Tovaru::Game::Animation {

enum class RenderDirectionType : int32_t { Front = 0, Back = 1 };
enum class UnitDirection : int32_t { None = 0, LeftBottom = 1, LeftTop = 2, RightBottom = 3, RightTop = 4 };

constexpr bool IsBottom(UnitDirection facing) {
  return facing == UnitDirection::LeftBottom || facing == UnitDirection::RightBottom;
}
constexpr bool IsRight(UnitDirection facing) {
  return facing == UnitDirection::RightBottom || facing == UnitDirection::RightTop;
}

// One of the two skeletons of a view.
struct RenderDirectionData {
  bool IsReady() const { return player && player->IsReady(); }
  void SetSkeleton(engine::Asset<engine::skeletal::SkeletonData> data, std::string_view skin);
  void SliceMesh(const ItemSlotsData& slots);  // into the parts between which equipment stands
  void Forget() const;  // what it plays, so that the next animation grows out of nothing
  // In the world. The same whether it is painted or not, which its mesh is not.
  engine::Rect Bounds() const;

  engine::Ref<engine::SkeletonPlayer> player;
  engine::Ref<engine::SkeletonRenderer> renderer;
  engine::Rect boundsAtRest;  // in the skeleton's own space
};

// What a unit's view shares with its states, its points and its falls.
struct UnitViewState {
  RenderDirectionData& Shown() { return skeletons[size_t(currentRender)]; }
  const RenderDirectionData& Shown() const { return skeletons[size_t(currentRender)]; }
  void Show(RenderDirectionType side);  // and hides the other

  bool IsReInitSkeleton() const;  // its skeletons are not yet those of its look
  bool IsVisible() const;         // to the camera
  float GetAnimationDuration(AnimationType type) const;
  Color GetColor() const { return color; }
  void SetColor(Color next);
  void SetRecoil(Vec2 offset) const;  // only of the picture: where it is hit and shoots from stays
  IUnitMoveController* Mover() const;
  void ForgetFacing();

  // Of the template.
  std::array<RenderDirectionData, 2> skeletons;  // front and back
  engine::Ref<engine::Object> renderSlot;        // holds them
  engine::Ref<engine::Object> obstacleRoot;      // may be none
  float tintStrength = 1;  // how much of a tint shows: a pure colour would swallow the drawing

  // Of the unit that it is bound to.
  Entity entity;
  std::shared_ptr<UnitTempState> setUp;
  std::shared_ptr<const AnimTempState> look;
  std::unique_ptr<ISkeletonPoints> points;
  std::vector<engine::Ref<engine::Object>> equipSceneObjects;

  // Of the look that its skeletons wear.
  std::string lastRigId, lastSkinName;
  std::map<AnimationType, std::vector<std::string>> namesDirection;  // by the number of the facing

  Color color;
  RenderDirectionType currentRender = RenderDirectionType::Front;
  UnitDirection currentDirection = UnitDirection::None, prevDirection = UnitDirection::None;
  Vec2 currentDirectionCache, prevDirectionCache;  // where its mover wanted it to look
};

// Its "head", "arm" and "body", on the skeleton that is shown.
std::unique_ptr<ISkeletonPoints> MakeSkeletonPoints(const UnitViewState& view, SkeletonPointsType type);

}  // namespace Tovaru::Game::Animation
