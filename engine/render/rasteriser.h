#pragma once
#include "engine/render/sprite.h"

namespace engine {

// A screen names dozens of drawings at once, and does not show them all. So a drawing that is wanted at once
// comes with its size alone, while workers make its pixels; they are waited for when it is first drawn.
class Rasteriser {
 public:
  void Begin(Sprite& sprite, std::string svg, float scale);  // it has no region until it is completed
  bool Complete(const Sprite& sprite);                       // false when it has no pixels even then
  void Forget(const Sprite& sprite) { jobs.erase(&sprite); }

 private:
  struct Job;
  struct Line;
  std::shared_ptr<Line> line;
  std::unordered_map<const Sprite*, std::shared_ptr<Job>> jobs;
};

// Whoever draws a sprite asks this before he reads its region.
inline bool HasPixels(const Sprite& sprite) {
  return sprite.region.texture || The<Rasteriser>().Complete(sprite);
}

Pixels Rasterise(std::string_view svg, float scale);  // throws

// In the atlas of the sprites. A large picture becomes a texture as it is: copying it would cost a frame.
Region PlaceDrawing(Pixels pixels);

}  // namespace engine
