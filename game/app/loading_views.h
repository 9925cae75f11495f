#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "foundation/base/di.h"
#include "foundation/base/keys.h"

namespace Tovaru {
class AppController;
}

// What moves on the loading screens, in real time and anew at each showing.

namespace Tovaru::Game {

// How far the start has come, and a tip after the other.
class LoadingProgressView final : public engine::Component {
 public:
  void OnActivated() override;

  static void Fields(auto& self, auto& field) {
    field("progressSlider", self.progressSlider, {.optional = true});
    field("progressTextContainer", self.progressTextContainer);
    field("progressText", self.progressText);
    field("defaultLocalizeKey", self.defaultLocalizeKey);
    field("tipKeys", self.tipKeys);
  }

 private:
  int32_t Reached() const;  // the number of the start's latest event
  engine::Routine UpdateProgress();
  engine::Routine ShowTips();
  LocalizeKey DrawTip();

  engine::Ref<engine::ui::Slider> progressSlider;
  engine::Ref<engine::Object> progressTextContainer;
  engine::Ref<engine::ui::Label> progressText;
  LocalizeKey defaultLocalizeKey;  // when there are no tips
  std::vector<LocalizeKey> tipKeys;
  std::vector<LocalizeKey> tipCache;  // not yet shown in this round
  LazyInject<AppController> app;
  engine::Tween creeping, fading;
};

// A word with dots that grow behind it, from when the player is known.
class LoadingText final : public engine::Component {
 public:
  void OnActivated() override { StartRoutine(DotAnimation()); }

  static void Fields(auto& self, auto& field) {
    field("text", self.text);
    field("key", self.key, {.required = true});
    field("dotDelay", self.dotDelay, {.min = 0});
    field("dotCount", self.dotCount, {.min = 0});
  }

 private:
  engine::Routine DotAnimation();

  engine::Ref<engine::ui::Label> text;
  LocalizeKey key;
  float dotDelay = 0.35f;
  int32_t dotCount = 3;
  LazyInject<AppController> app;
};

}  // namespace Tovaru::Game
