#pragma once
#include "engine/skeletal/animation_state.h"

namespace engine::skeletal {

// An animated skeleton with its own clock. In each frame:
//   figure.Advance(seconds);   // on any thread, one figure per thread
//   figure.state.Deliver();    // on the main thread: tells what happened meanwhile
//   figure.Rebuild();          // only when it can be seen
class Figure {
 public:
  Figure() = default;
  explicit Figure(std::shared_ptr<const SkeletonData> data, std::string_view skin = {}) {
    Init(std::move(data), skin);
  }

  // Also later, to become another figure. Colour and scale go back to theirs, listeners of the state stay.
  void Init(std::shared_ptr<const SkeletonData> data, std::string_view skin = {});
  bool IsReady() const { return skeleton.IsReady(); }

  void Advance(float seconds);
  void Rebuild();

  Skeleton skeleton;
  AnimationState state;
  Mesh mesh;
};

}  // namespace engine::skeletal
