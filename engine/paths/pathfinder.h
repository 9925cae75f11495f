#pragma once
#include "engine/paths/agent.h"
#include "engine/paths/crowd.h"
#include "engine/paths/search.h"

namespace engine::paths {

// A ground with everybody who walks on it. The same steps always give the same walks.
class Pathfinder {
 public:
  Pathfinder() = default;
  ~Pathfinder();  // agents that are left stand still
  Pathfinder(const Pathfinder&) = delete;
  Pathfinder& operator=(const Pathfinder&) = delete;

  const Grid& Ground() const { return ground; }
  void SetGround(Grid grid);  // agents look for new paths on it

  // Moves all agents by a frame. Each takes the seconds of the clock that it goes by.
  void Step(float scaledSeconds, float unscaledSeconds);

 private:
  friend class Agent;
  void StepPart(Seconds seconds);
  void RenewPaths(Seconds seconds);
  void RenewPath(Agent& agent, float seconds, int32_t& effort);
  void FindDetour(Agent& agent, int32_t& effort);

  Grid ground;
  Search search;
  Crowd crowd;
  std::vector<Agent*> agents;  // in the order in which they came
  std::vector<Vec2> velocities;
  size_t firstToSearch = 0;
};

}  // namespace engine::paths
