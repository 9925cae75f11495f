#pragma once
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"

namespace Tovaru::GameCore::Features::Alerts {

// The entrance of something precious: it pops up, flips and flashes, rays and sparks follow, then the texts.
class BadgeAlertAnimator final : public engine::Component {
 public:
  void StartAnimation();
  bool IsAnimationsActive() const { return animationsCount > 0; }  // the first 1.3 s
  void OnFrame() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("iconRect", self.iconRect, {.required = true});
    field("iconRootRect", self.iconRootRect, {.required = true});
    field("reflectionImage", self.reflectionImage, {.required = true});
    field("raysRect", self.raysRect, {.required = true});
    field("contentGroup", self.contentGroup, {.required = true});
    field("bgGroup", self.bgGroup, {.required = true});
    field("iconLightImage", self.iconLightImage, {.required = true});
    field("startSparksParticles", self.startSparksParticles, {.required = true});
    field("pulseParticles", self.pulseParticles, {.required = true});
    field("orbitSparksParticles", self.orbitSparksParticles, {.required = true});
  }

 private:
  void Play(engine::Sequence& steps);  // as a part of the entrance
  void AnimateIcon();
  void AnimateLight();
  void AnimateParticles();
  engine::Sequence Reflection(float wait, float seconds, float alpha);

  engine::Ref<engine::Object> iconRect, iconRootRect, raysRect;
  engine::Ref<engine::ui::Group> contentGroup, bgGroup;
  engine::Ref<engine::ui::Image> reflectionImage, iconLightImage;
  engine::Ref<engine::ParticleEmitter> startSparksParticles, pulseParticles, orbitSparksParticles;
  int32_t animationsCount = 0;
};

}  // namespace Tovaru::GameCore::Features::Alerts
