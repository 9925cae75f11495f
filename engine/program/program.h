#pragma once
#include <chrono>

#include "engine/core/context.h"
#include "engine/core/event.h"
#include "engine/render/draw_list.h"

namespace engine {

// A running program: window, frames, drawing. What it shows is up to whoever made it.
class Program {
 public:
  struct Options {
    int width = 720, height = 1280;
    bool headless = false;  // then all clocks follow the frames, the local servers' too
    std::optional<uint64_t> seed;
    int64_t frames = -1;  // ends after so many; below 0: never by itself
  };

  explicit Program(Options options);

  // Frames in real time until the program quits. Headless: as fast as they go, each a 60th of a second long.
  void Run();
  // One frame by hand. First waits for workers and loads, so that runs repeat.
  void Step(float seconds = 1.0f / 60);
  bool IsOver() const;

 private:
  void TakeOverClocks();
  void MoveClocks(float seconds);
  bool IsPictureDue() const;
  void NotePicture(std::chrono::steady_clock::time_point begun);
  void Draw();
  Options options;
  int64_t done = 0;
  bool isPaced = false;  // frames take as long as they say
  double clocksBehind = 0;
  std::chrono::steady_clock::time_point nextHurriedPicture;
  DrawList list;
  Bag bag;
};

}  // namespace engine
