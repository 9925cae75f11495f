/*
 * Finds out who is near enough to an agent to matter and lets Avoidance choose a velocity past
 * them. Watch sorts a copy of the agents into the squares of a hashed grid; ChooseVelocity then
 * reads only the nine squares around one agent. So Watch has to come first, and again once agents
 * have moved or gone, since the copy holds old positions and pointers to them.
 */
#include "engine/paths/crowd.h"

#include <bit>

#include "engine/paths/agent.h"

namespace engine::paths {

namespace {

struct Nearby {
  // A difference of squares, below 0 for two that overlap.
  float gap = 0;
  const Body* body = nullptr;
  float share = 0;
};

// The nearest few, in order. Later ones of the same distance stand behind.
class NearestFew {
 public:
  float Limit() const { return count == items.size() ? items.back().gap : std::numeric_limits<float>::max(); }
  void Add(const Nearby& item) {
    // When full, the last one is overwritten, so ask Limit first.
    size_t at = count < items.size() ? count++ : count - 1;
    for (; at > 0 && items[at - 1].gap > item.gap; --at) items[at] = items[at - 1];
    items[at] = item;
  }
  std::span<const Nearby> All() const { return {items.data(), count}; }

 private:
  std::array<Nearby, Avoidance::kMostOthers> items;
  size_t count = 0;
};

// The more one matters, the more of the way around is left to the other.
float ShareOf(const Agent& agent, const Agent& other) {
  // The shares of a pair add up to 1: priorities 0.75 and 0.25 leave 0.25 and 0.75 of the way.
  const float mine = std::max(0.0f, agent.priority), theirs = std::max(0.0f, other.priority);
  return mine + theirs > 0 ? theirs / (mine + theirs) : 0.5f;
}

}  // namespace

void Crowd::Watch(std::span<Agent* const> agents, Seconds seconds) {
  squareSize = 0.1f;
  for (const Agent* agent : agents) squareSize = std::max(squareSize, agent->Sight());

  const size_t slots = std::bit_ceil(agents.size() * 2 + 1);
  slotStart.assign(slots + 2, 0);
  for (const Agent* agent : agents) ++slotStart[Slot(SquareAt(agent->Position())) + 2];
  for (size_t i = 2; i < slotStart.size(); ++i) slotStart[i] += slotStart[i - 1];

  seen.resize(agents.size());
  for (const Agent* agent : agents) {
    const Square square = SquareAt(agent->Position());
    const bool standsStill = agent->StandsStill() || !(seconds.Of(*agent) > 0);
    const Body body{agent->Position(), standsStill ? Vec2{} : agent->Velocity(), agent->shape.radius};
    // The starts lie one place further on, so filling a slot moves its entry to the start of the
    // next. Counts of 2, 0 and 1 give entries 0, 2, 2 that end as 2, 2, 3.
    seen[slotStart[Slot(square) + 1]++] = {body, agent, square, agent->layer, standsStill};
  }
}

Vec2 Crowd::ChooseVelocity(const Agent& agent, Vec2 wanted) const {
  const Square middle = SquareAt(agent.Position());
  const float sight = agent.Sight();
  NearestFew nearest;
  for (int32_t row = middle.row - 1; row <= middle.row + 1; ++row) {
    for (int32_t column = middle.column - 1; column <= middle.column + 1; ++column) {
      const Square square{column, row};
      const size_t slot = Slot(square);
      for (uint32_t i = slotStart[slot]; i < slotStart[slot + 1]; ++i) {
        const Seen& other = seen[i];
        // Different squares can share a slot; without the comparison a neighbour could count
        // twice.
        if (other.square != square || other.agent == &agent || !(agent.avoids & other.layer)) continue;
        // The nine squares reach no further than squareSize for certain.
        const float reach = std::min(sight + other.radius, squareSize);
        const float distance = (other.position - agent.Position()).LengthSquared();
        const float contact = agent.shape.radius + other.radius;
        const float gap = distance - contact * contact;
        if (distance > reach * reach || gap >= nearest.Limit()) continue;
        const bool givesWay = !other.standsStill && (other.agent->avoids & agent.layer);
        nearest.Add({gap, &other, givesWay ? ShareOf(agent, *other.agent) : 1});
      }
    }
  }
  Avoidance avoidance({agent.Position(), agent.Velocity(), agent.shape.radius});
  for (const Nearby& item : nearest.All()) avoidance.PassBy(*item.body, item.share, agent.shape.secondsAhead);
  return avoidance.Choose(wanted, agent.speed);
}

Crowd::Square Crowd::SquareAt(Vec2 point) const {
  auto index = [&](float at) {
    // fmax turns a NaN into the lower bound, and the bounds keep the cast within int32_t.
    return int32_t(std::floor(std::fmin(std::fmax(at / squareSize, -1e6f), 1e6f)));
  };
  return {index(point.x), index(point.y)};
}

size_t Crowd::Slot(Square square) const {
  const uint32_t mixed = uint32_t(square.column) * 0x9E3779B1u ^ uint32_t(square.row) * 0x85EBCA77u;
  return (mixed ^ mixed >> 15) & (slotStart.size() - 3);  // the number of slots is a power of two
}

}  // namespace engine::paths
