/*
 * Runs a countdown or count-up label with an optional bar, and puts a length of time into words.
 * StartTimer, Tick and InstantComplete all end in Complete, which hides the object before it tells
 * the listeners.
 */
#include "game/ui/kit/widgets/timers.h"

#include "engine/core/numbers.h"
#include "foundation/base/dates.h"

namespace Tovaru::Game {

namespace DateUtils = Utils::DateUtils;

void TimerContainer::StartTimer(int64_t startTime, int64_t completeTime) {
  timer.reset();
  if (startTime >= completeTime) return Complete();
  // The callback is empty because Tick learns of the end from the timer's return value.
  timer.emplace(double(std::max<int64_t>(startTime, 0)), double(completeTime), [] {});
  GetObject().SetActive(true);
  Tick();
}

void TimerContainer::Tick() {
  if (!timer) return;
  const bool isOver = timer->Tick();
  const int64_t seconds = isCountingUp ? timer->CountdownValue() : timer->TimerValue();
  const bool isShort = isSimplify && seconds < DateUtils::SecondsInHour;
  value->SetText({isShort ? DateUtils::BuildMMSS(double(seconds)) : DateUtils::BuildHHMMSS(double(seconds))});
  if (progressBar) progressBar->SetShare(timer->NormalizedProgress());
  if (isOver) Complete();  // last: a listener may start the next one
}

void TimerContainer::InstantComplete() {
  if (!timer) return;
  timer->Complete();
  // This tick shows the final value and then raises the event by the usual path.
  Tick();
}

void TimerContainer::StopTimer() {
  timer.reset();
  GetObject().SetActive(false);
}

void TimerContainer::Complete() {
  StopTimer();
  completed.Raise();
}

void WordTimerController::SetTime(double seconds) {
  // Both limits are exclusive: exactly one hour is still told in minutes, and exactly 60 seconds
  // in seconds.
  if (seconds > DateUtils::SecondsInHour) {
    timerText->SetKey(hoursKey, DateUtils::SecondsToFullHours(seconds));
  } else if (seconds > 60) {
    timerText->SetKey(minutesKey, DateUtils::SecondsToFullMinutes(seconds));
  } else {
    timerText->SetKey(secondsKey, engine::Saturate<int32_t>(seconds));
  }
}

}  // namespace Tovaru::Game
