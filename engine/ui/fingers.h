#pragma once

namespace engine::ui {

// How many may touch the screen at once: The<Fingers>().multiTouch = false;
struct Fingers {
  bool multiTouch = true;  // without it, one that comes down while another is held counts for nothing
};

}  // namespace engine::ui
