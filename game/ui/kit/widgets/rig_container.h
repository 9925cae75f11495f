#pragma once
#include "engine/ui/effects.h"
#include "game/core/configs/units_view_config.h"

namespace Tovaru::Game {

// A unit's figure on a screen. It moves in real time.
class RigContainer final : public engine::Component {
 public:
  // Done when the look is worn, or when there is none, it was called off or a newer one was asked for.
  engine::Task<> Init(const RigData* rig, engine::CancelToken token = {}, bool isPlayer = true);
  engine::Task<> Init(std::string_view rigId, engine::CancelToken token = {}, bool isPlayer = true);
  bool IsInit() const { return isInit; }
  void Disable();

  // These do nothing, or answer 0, until the look is worn.
  void SetAnimation(AnimationType type, bool isLoop);
  float GetAnimationDuration(AnimationType type) const;
  void SetTimeScale(float scale) { skeletonView->SetSpeed(scale); }

  static void Fields(auto& self, auto& field) {
    field("skeletonView", self.skeletonView);
    field("scale", self.scale);
    field("isRaycastTarget", self.isRaycastTarget);
  }

 private:
  void Wear(bool isPlayer);
  std::string NameOf(AnimationType type) const;  // empty when the figure cannot play it

  engine::Ref<engine::SkeletonPlayer> skeletonView;
  engine::Vec2 scale{1, 1};
  bool isRaycastTarget = true;
  std::shared_ptr<const RigInfo> rigInfo;
  int32_t serial = 0;
  bool isInit = false;
};

}  // namespace Tovaru::Game
