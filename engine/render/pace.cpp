#include "engine/render/pace.h"

#include <thread>

#include "engine/core/haste.h"
#include "engine/core/loop.h"
#include "engine/render/window.h"

namespace engine {

using Time = std::chrono::steady_clock;

constexpr Time::duration kSecond = std::chrono::seconds(1);

float Pace::Begin() {
  const auto before = std::exchange(begun, Time::now());
  return std::chrono::duration<float>(begun - before).count();
}

void Pace::Show(const Screen& ofCard) {
  const Screen& screen = HasMadeUpScreen() ? madeUp : ofCard;
  const int rate = The<Loop>().FrameRate();
  due += rate > 0 ? double(screen.refreshRate) / rate : 1;
  const int refreshes = std::max(1, int(due));
  due = std::max(0.0, due - refreshes);
  stay = kSecond * refreshes / (screen.refreshRate + 1);  // it is rounded, and must not seem too long
  const auto enough = begun + stay - stay / refreshes / 2;
  screen.show();
  // One that refreshes more slowly than it says has kept the picture for a frame of the game already.
  if (rate == 0 || Time::now() > begun + kSecond / rate * 9 / 10) return;
  for (int shown = 1; shown < refreshes && Time::now() < enough; ++shown) screen.show();
}

void Pace::AwaitNext() {
  constexpr int kUsual = 60, kUnwatched = 15, kHurried = 500;  // frames a second
  const Window& window = The<Window>();
  const bool isHurried = The<Haste>().IsAsked(), isUnwatched = !window.HasFocus();
  const bool isOnScreen = window.HasWaited() && !isHurried && !isUnwatched;
  int rate = The<Loop>().FrameRate() > 0 ? The<Loop>().FrameRate() : kUsual;
  if (isUnwatched) rate = std::min(rate, kUnwatched);
  if (isHurried) rate = kHurried;

  // Where the card waits, nothing else does, but for a frame that is more than one ahead of its time.
  const Time::duration length = isOnScreen ? stay : kSecond / rate;
  const auto earliest = std::max(next, begun);
  next = earliest + length;
  std::this_thread::sleep_until(isOnScreen ? earliest : begun + length);
}

}  // namespace engine
