#pragma once
#include "engine/ui/slider.h"
#include "game/core/game_timer.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::Game {

// Counts between two moments of the game's clock, and is shown only meanwhile. Its owner ticks it.
class TimerContainer final : public engine::Component {
 public:
  // Completes at once when there is no time between.
  void StartTimer(int64_t startTime, int64_t completeTime);
  void Tick();
  void InstantComplete();
  void StopTimer();  // without completing
  const engine::Event<>& OnComplete() const { return completed; }

  static void Fields(auto& self, auto& field) {
    field("isCountingUp", self.isCountingUp);
    field("isSimplify", self.isSimplify);
    field("value", self.value);
    field("progressBar", self.progressBar, {.optional = true});
  }

 private:
  void Complete();

  bool isCountingUp = false;
  bool isSimplify = false;  // no hours below one
  engine::Ref<UIText> value;
  engine::Ref<engine::ui::Slider> progressBar;
  std::optional<GameTimer> timer;
  engine::EventSource<> completed;
};

// A length of time in words, in its largest unit: "45 min".
class WordTimerController final : public engine::Component {
 public:
  void SetTime(double seconds);

  static void Fields(auto& self, auto& field) {
    field("timerText", self.timerText);
    field("secondsKey", self.secondsKey);
    field("minutesKey", self.minutesKey);
    field("hoursKey", self.hoursKey);
  }

 private:
  engine::Ref<engine::ui::Label> timerText;
  LocalizeKey secondsKey = "SECONDS_SHORT", minutesKey = "MINUTES_SHORT", hoursKey = "HOURS_SHORT";
};

}  // namespace Tovaru::Game
