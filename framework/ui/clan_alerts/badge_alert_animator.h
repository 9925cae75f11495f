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

  static void Fields(auto& self, auto& field) {
    field("iconRect", self.iconRect);
    field("iconRootRect", self.iconRootRect);
    field("reflectionImage", self.reflectionImage);
    field("raysRect", self.raysRect);
    field("contentGroup", self.contentGroup);
    field("bgGroup", self.bgGroup);
    field("iconLightImage", self.iconLightImage);
    field("startSparksParticles", self.startSparksParticles);
    field("pulseParticles", self.pulseParticles);
    field("orbitSparksParticles", self.orbitSparksParticles);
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
