/*
 * Shows, hides and fades the parts of an effect with tweens. Each component keeps the tweens it
 * has started and settles them before they can disturb what comes next: fades are completed, waits
 * are killed. Two of the components run purely on being activated and deactivated.
 * VfxViewContainer can also be switched and sized from outside, and goes back to its visible state
 * and remembered size at each activation.
 */
#include "game/battle/view/effects/fx_containers.h"

#include "engine/core/clock.h"
#include "game/battle/view/effects/declare.h"

namespace Tovaru::Game {

using engine::Object;
using engine::Ref;
using engine::Tween;
using engine::WorldGraphic;

namespace {

// The member list is emptied before the first tween completes, so nothing that a completion sets
// off can change the list being walked.
void CompleteAll(std::vector<Tween>& tweens) {
  for (Tween& tween : std::exchange(tweens, {})) tween.Complete();
}

Tween FadeGraphic(WorldGraphic& graphic, float opacity, float seconds) {
  return Tween::Change(graphic, &WorldGraphic::Opacity, &WorldGraphic::SetOpacity, opacity, seconds);
}

// Shows the parts of an effect one after another.
class DelayActivateContainer final : public engine::Component {
 public:
  void OnActivated() override {
    // Frames are turned into seconds once, by the length of the current frame: a delay of 3 at
    // 0.02 seconds a frame is 0.06 seconds, even if later frames take longer.
    const float frame = engine::The<engine::Clock>().Delta();
    for (const auto& [delayFrame, root] : datas) {
      if (root)
        waits.push_back(Tween::After(frame * float(delayFrame), [root = root] {
                          root->SetActive(true);
                        }).SetTarget(*root));
    }
  }
  void OnDeactivated() override {
    // Killed and not completed, as a wait that came due now would switch its part on while the
    // effect is being hidden. Switching all parts off afterwards lets the next activation start
    // from nothing shown.
    for (Tween& wait : std::exchange(waits, {})) wait.Kill();
    for (const DelayData& data : datas) {
      if (data.root) data.root->SetActive(false);
    }
  }

  static void Fields(auto& self, auto& field) { field("datas", self.datas); }

 private:
  struct DelayData {
    int32_t delayFrame = 0;
    Ref<Object> root;

    static void Fields(auto& self, auto& field) {
      field("delayFrame", self.delayFrame, {.min = 0});
      field("root", self.root, {.optional = true});
    }
  };
  std::vector<DelayData> datas;
  std::vector<Tween> waits;
};

// Fades particles or drawings of an effect after a pause, each time that it is shown.
class FadeVfxContainer final : public engine::Component {
 public:
  void OnActivated() override {
    for (const Parameters& each : parameters) {
      if (!each.graphic) continue;
      // Set at once, because FadeGraphic is told only where to end. The graphic holds this opacity
      // during the pause: with a pause of 0.5 and a duration of 1, it reaches endAlpha after 1.5
      // seconds.
      each.graphic->SetOpacity(each.startAlpha);
      fades.push_back(FadeGraphic(*each.graphic, each.endAlpha, each.fadeDuration)
                          .SetDelay(each.startPause)
                          .SetRealTime(isUnscaledTime));
    }
  }
  void OnDeactivated() override { CompleteAll(fades); }

  static void Fields(auto& self, auto& field) {
    field("parameters", self.parameters);
    field("isUnscaledTime", self.isUnscaledTime);
  }

 private:
  struct Parameters {
    Ref<WorldGraphic> graphic;
    float startPause = 0, fadeDuration = 0;  // seconds
    float startAlpha = 1, endAlpha = 0;

    static void Fields(auto& self, auto& field) {
      field("graphic", self.graphic, {.optional = true});
      field("startPause", self.startPause, {.min = 0});
      field("fadeDuration", self.fadeDuration, {.min = 0});
      field("startAlpha", self.startAlpha, {.min = 0, .max = 1});
      field("endAlpha", self.endAlpha, {.min = 0, .max = 1});
    }
  };
  std::vector<Parameters> parameters;
  bool isUnscaledTime = false;
  std::vector<Tween> fades;
};

}  // namespace

void VfxViewContainer::OnActivated() {
  // The first activation has nothing to restore and remembers the x scale of the first part. Later
  // ones put that scale on all parts, which undoes any SetScale made during the last use.
  if (authoredScale) SetScale(*authoredScale);
  if (!authoredScale && !parts.empty() && parts[0].container) authoredScale = parts[0].container->Scale().x;
  SwitchState(State::Visible);
}

// What appears is switched on first, what disappears is switched off last.
void VfxViewContainer::SwitchState(State state) {
  // Old fades must be settled before any part is switched on. The OnDone of an unfinished fade-out
  // would otherwise switch off a part that has just been shown again.
  CompleteAll(fades);
  for (const Part& part : parts) {
    if (!part.container) continue;
    // A part may belong to either state: one marked InVisible fades in when the group becomes
    // InVisible, and fades out when it is Visible.
    const bool isShown = part.state == state;
    if (isShown) part.container->SetActive(true);
    if (auto* graphic = part.container->Find<WorldGraphic>()) {
      fades.push_back(FadeGraphic(*graphic, isShown ? 1 : 0, part.fadeDuration).OnDone([graphic, isShown] {
        graphic->GetObject().SetActive(isShown);
      }));
    }
  }
}

void VfxViewContainer::SetScale(float scale) {
  for (const Part& part : parts) {
    if (part.container) part.container->SetScale(scale);
  }
}

void DeclareFxContainers() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<VfxViewContainer>("VfxViewContainer");
  types.Add<DelayActivateContainer>("DelayActivateContainer");
  types.Add<FadeVfxContainer>("FadeVfxContainer");
}

}  // namespace Tovaru::Game
