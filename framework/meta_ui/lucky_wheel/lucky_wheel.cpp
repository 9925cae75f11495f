/*
 * Animates one sector of the wheel and registers the sector component and the reward alert under
 * their string names. Swell and ScaleIcon drive only the icon, while Tint drives only the three
 * sector images, so the two can run at once with different lengths. StopAnimation ends both by
 * tweening back to the resting colour and to scale 1.
 */
#include "framework/meta_ui/lucky_wheel/lucky_wheel.h"

#include "engine/ui/ui_tweens.h"
#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::GameCore::Features::LuckyWheel {

namespace {

// Shows what the lucky wheel has given.
class RewardAlertController final : public Alerts::NoticeAlertControllerOf<RewardAlert> {
  void ProcessClose() override {
    if (IsShown()) Hide();
  }
};

}  // namespace

void LuckyWheelSectorAnimator::StartIdleSequence(float scaleSize, engine::Color target) {
  Tint(target, 0.2f);
  Swell(scaleSize, 0.15f, 0.65f);
}

// With the default preparedTime of 0.15 the icon grows for 0.15 seconds and shrinks for another
// 0.15, yet the caller gets 0.15: the moment of the peak, not the end.
float LuckyWheelSectorAnimator::StartPreparedIdleSequence(float scaleSize) {
  Swell(scaleSize, preparedTime, preparedTime);
  return preparedTime;
}

void LuckyWheelSectorAnimator::StopAnimation() {
  Tint(currentSectorColor, resetTime);
  // The running sequence is killed first, or its remaining steps would go on scaling the icon
  // against the reset.
  iconTween.Kill();
  iconTween = ScaleIcon(1, resetTime);
}

void LuckyWheelSectorAnimator::Tint(engine::Color color, float seconds) {
  // All three old tweens go before new ones start, so no image is recoloured by two at once. A
  // filled sector gets no new fill tween below.
  for (engine::Tween* tween : {&sectorTween, &fillTween, &animationTween}) tween->Kill();
  sectorTween = engine::ui::Recolor(*sectorImage, color, seconds);
  animationTween = engine::ui::Recolor(*sectorAnimationFillImage, color, seconds);
  if (!filled) fillTween = engine::ui::Recolor(*sectorFillImage, color, seconds);
}

void LuckyWheelSectorAnimator::Swell(float scaleSize, float up, float down) {
  iconTween.Kill();
  iconTween = engine::Sequence().Append(ScaleIcon(scaleSize, up)).Append(ScaleIcon(1, down));
}

engine::Tween LuckyWheelSectorAnimator::ScaleIcon(float scale, float seconds) const {
  return engine::Tween::Scale(*iconRect, scale, seconds).SetEase(engine::Ease::InOutQuad);
}

void DeclareLuckyWheel() {
  engine::The<engine::ComponentTypes>().Add<LuckyWheelSectorAnimator>("LuckyWheelSectorAnimator");
  Alerts::DeclareAlertView<RewardAlert, RewardAlertController>("LuckyWheelRewardAlertController",
                                                               "luckyWheelRewardAlertController");
}

}  // namespace Tovaru::GameCore::Features::LuckyWheel
