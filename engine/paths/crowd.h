#pragma once
#include "engine/paths/avoidance.h"

namespace engine::paths {

class Agent;
struct Seconds;

// Everybody on a ground as the others see them, sorted by where they stand.
class Crowd {
 public:
  // Who gets no seconds stands still in this step.
  void Watch(std::span<Agent* const> agents, Seconds seconds);

  // What an agent makes of the velocity it wants, with regard to those around it.
  Vec2 ChooseVelocity(const Agent& agent, Vec2 wanted) const;

 private:
  struct Square {
    int32_t column = 0, row = 0;
    friend bool operator==(Square, Square) = default;
  };
  struct Seen : Body {
    const Agent* agent = nullptr;
    Square square;
    int32_t layer = 0;  // copied, since it is asked for so often
    bool standsStill = false;
  };
  Square SquareAt(Vec2 point) const;
  size_t Slot(Square square) const;  // several squares may share one

  float squareSize = 1;             // nobody looks further than this
  std::vector<Seen> seen;           // sorted by slot, within a slot in the agents' own order
  std::vector<uint32_t> slotStart;  // where each slot begins in `seen`
};

}  // namespace engine::paths
