#pragma once
#include "engine/core/clock.h"
#include "engine/core/context.h"
#include "engine/render/sprite.h"

namespace engine::ui {

// The last picture of something that has gone: it shrinks a little and fades, in real time. Nothing of it can
// be touched, and whatever it showed may have ended already.
class Parting {
 public:
  explicit Parting(int32_t order) : order(order) {}
  int32_t Order() const { return order; }  // of its canvas

  // While the picture is recorded, everything between two of these calls will shrink about a point of the
  // target, to this scale.
  void BeginShrinking(Vec2 center, float scale);
  void EndShrinking();

  void Draw(DrawList& list) const;
  bool IsOver() const;

  DrawList picture;

 private:
  struct Piece {
    Vec2 center;
    float scale = 1;
    size_t firstVertex = 0, endVertex = 0;
  };
  float Share() const;  // of the way, from 0 to 1
  int32_t order;
  std::shared_ptr<const void> sprites = The<Sprites>().GetAtlas().Hold();
  std::vector<Piece> pieces;
  int32_t depth = 0;  // what shrinks within something that shrinks goes along with it
  double startedAt = The<Clock>().UnscaledTime();
};

}  // namespace engine::ui
