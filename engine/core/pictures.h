#pragma once

namespace engine {

// How many frames a picture takes: mostly one. But rules that act once a frame are as quick as frames are
// short. Whoever wants them to come out the same however many pictures a device paints asks for a usual
// delta; then a picture takes as many frames as bring theirs near to it, and the last one is painted.
class Pictures {
 public:
  void SetUsualDelta(float seconds) { usualDelta = seconds; }  // scaled ones; 0: one frame each
  int Frames() const { return frames; }                        // of the present picture
  bool IsPainted() const { return left == 0; }                 // the frame that runs

  // The program's own side.
  void Begin(float seconds);
  float TakeFrame();  // how long it lasts

 private:
  float usualDelta = 0, length = 0;
  int frames = 1, left = 0;
};

}  // namespace engine
