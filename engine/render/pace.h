#pragma once
#include <chrono>

namespace engine {

// How long a frame lasts, and its picture stays on the screen.
//
// Where a graphics card waits for the screen, that sets the pace, as no clock of ours keeps in step with it.
// On a fast one the game's own rate stays the limit, and whole refreshes are counted, so that 120 Hz show
// each picture twice.
class Pace {
 public:
  struct Screen {
    int refreshRate = 0;         // a second
    std::function<void()> show;  // the frame's picture; ends when the card has waited
  };
  Pace() = default;
  // For tests and benchmarks, in place of a real card's. It has to be there before the window opens.
  explicit Pace(Screen madeUp) : madeUp(std::move(madeUp)) {}
  bool HasMadeUpScreen() const { return madeUp.show != nullptr; }

  float Begin();  // a frame; says how many seconds after the last one
  void Show(const Screen& screen);
  void AwaitNext();  // ends when the next frame may begin

 private:
  Screen madeUp;
  std::chrono::steady_clock::time_point begun = std::chrono::steady_clock::now(), next;
  std::chrono::steady_clock::duration stay{};  // of the last picture on the screen
  double due = 0;                              // refreshes until the next picture
};

}  // namespace engine
