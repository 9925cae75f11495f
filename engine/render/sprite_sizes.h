#pragma once
#include <atomic>

#include "engine/render/sprite.h"

namespace engine {

// A drawing that is shown much larger than it was rasterised is blurred, and a much smaller one ragged. So it
// is rasterised again at a quarter, half, twice or four times its size, on a worker, when it is first shown
// so.
class SpriteSizes {
 public:
  // What suits best of what there is; at first the sprite's own region.
  const Region& RegionFor(const Sprite& sprite, Vec2 pixelsPerUnit);
  void Forget(const Sprite& sprite);  // it has ended, and gives its places in the atlas back
  void Clear() { sizes.clear(); }     // the atlas is a new one

 private:
  static constexpr int kSteps = 2;  // halvings and doublings

  struct Job {
    Pixels pixels;
    std::atomic<bool> isDone = false;
  };
  struct Size {
    bool isAsked = false;
    std::shared_ptr<Job> job;
    Region region;
  };
  static int StepFor(const Sprite& sprite, Vec2 pixelsPerUnit);
  static std::shared_ptr<Job> Start(const Sprite& sprite, int step);

  std::unordered_map<const Sprite*, std::array<Size, 2 * kSteps + 1>> sizes;
};

// The lower left and the upper right corner of a region in its texture.
Vec2 UvLowOf(const Region& region);
Vec2 UvHighOf(const Region& region);

// Where a drawing lies below the content folder.
inline std::string FileOfDrawing(const std::string& address) { return "art/" + address + ".svg"; }

}  // namespace engine
