/*
 * Drives the loading screens with endless routines that start when a view is activated. The
 * progress view polls the app's latest start event, which moves the bar and decides when tips may
 * appear. The loading text waits for the game to be initialized and then cycles its dots.
 */
#include "game/app/loading_views.h"

#include "engine/core/random.h"
#include "engine/core/wait.h"
#include "engine/ui/ui_tweens.h"
#include "game/app/app_controller.h"

namespace Tovaru::Game {

// The slider is optional, the tips are not.
void LoadingProgressView::OnActivated() {
  if (progressSlider) StartRoutine(UpdateProgress());
  StartRoutine(ShowTips());
}

// Without an app the number is 0; with one that has reported nothing yet, it is that of
// StartingInit.
int32_t LoadingProgressView::Reached() const {
  return app ? int32_t(app->RecentInitializationEvent().Get().value_or(InitializationEvent::StartingInit))
             : 0;
}

// The bar jumps to each step that is reached, and creeps on towards the next one.
engine::Routine LoadingProgressView::UpdateProgress() {
  // The last event's number stands for the full bar. At step 2 the bar jumps to 2 / kSteps and
  // creeps to 3 / kSteps within 3 seconds, then rests there.
  constexpr float kSteps = float(InitializationEvent::GameInitialized), kCreepSeconds = 3;
  for (int32_t shown = 0;;) {
    co_await engine::Until([this, shown] { return Reached() != shown; });
    shown = Reached();
    // Otherwise the old creep would go on moving the slider against the new value.
    creeping.Kill();
    progressSlider->SetValue(float(shown) / kSteps);
    creeping = engine::ui::Slide(*progressSlider, float(shown + 1) / kSteps, kCreepSeconds)
                   .SetEase(engine::Ease::Linear)
                   .SetRealTime();
  }
}

// One tip takes 3 seconds: 0.5 to fade in, 2 to read, 0.5 to fade out. Without tips the default
// text stays.
engine::Routine LoadingProgressView::ShowTips() {
  constexpr float kFadeSeconds = 0.5f, kReadSeconds = 2;
  const auto hasTexts = [this] { return Reached() >= int32_t(InitializationEvent::StartingGameInit); };
  progressTextContainer->SetActive(false);
  if (!hasTexts()) co_await engine::Until(hasTexts);
  progressTextContainer->SetActive(true);
  progressText->SetKey(defaultLocalizeKey);
  fading.Kill();
  while (!tipKeys.empty()) {
    progressText->SetKey(DrawTip());
    progressText->SetAlpha(0);
    fading = engine::Sequence()
                 .Append(engine::ui::Fade(*progressText, 1, kFadeSeconds))
                 .Wait(kReadSeconds)
                 .Append(engine::ui::Fade(*progressText, 0, kFadeSeconds))
                 .SetRealTime();
    co_await fading.Done();
  }
}

// Deals from a shuffled copy, so no entry repeats within a round, though the last of one round may
// open the next. The list of tips must not be empty; ShowTips() checks that.
LocalizeKey LoadingProgressView::DrawTip() {
  if (tipCache.empty()) {
    tipCache = tipKeys;
    engine::The<engine::Random>().Shuffle(tipCache);
  }
  const LocalizeKey tip = tipCache.back();
  tipCache.pop_back();
  return tip;
}

engine::Routine LoadingText::DotAnimation() {
  const auto isKnown = [this] { return app && app->OnGameInitialized().Get(); };
  text->SetText("");
  if (!isKnown()) co_await engine::Until(isKnown);
  // With a dotCount of 3 the dots run 1, 2, 3, 1 and the padding 2, 1, 0, 2. A dotCount of 0 still
  // shows one dot.
  for (int32_t dots = 1;; dots = dots < dotCount ? dots + 1 : 1) {
    // Translated anew at each step, so a change of language shows with the next one.
    std::string line = engine::ToUpper(engine::Translate(key.Text())) + std::string(size_t(dots), '.');
    for (int32_t i = dots; i < dotCount; ++i) line += "\u00A0";  // so that the word stands still
    text->SetText(std::move(line));
    co_await engine::DelayUnscaled(dotDelay);
  }
}

}  // namespace Tovaru::Game
