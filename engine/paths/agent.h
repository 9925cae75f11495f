#pragma once
#include "engine/core/geometry.h"

namespace engine::paths {

class Agent;
class Pathfinder;

// How long a step lasts on the two clocks.
struct Seconds {
  float scaled = 0;
  float unscaled = 0;
  float Of(const Agent& agent) const;
};

// What the kind of an agent decides.
struct AgentShape {
  float radius = 0.4f;
  float turning = 10;      // how quickly it faces where it goes
  float secondsAhead = 1;  // how early it gives way to others

  static void Fields(auto& self, auto& field) {
    field("radius", self.radius, {.min = 0});
    field("turning", self.turning, {.min = 0});
    field("secondsAhead", self.secondsAhead, {.min = 0.1});
  }
};

// Somebody who walks over the ground of a pathfinder, around what stands there and past the others:
//
//   Agent agent(pathfinder, {0, 3});
//   agent.speed = 2;
//   agent.GoTo({8, 0});
//   pathfinder.Step(clock.Delta(), clock.UnscaledDelta());   // once a frame, for all agents
//   picture.Place(agent.Position());
//
class Agent {
 public:
  explicit Agent(Pathfinder& pathfinder, Vec2 position = {}, const AgentShape& shape = {});
  ~Agent();
  Agent(const Agent&) = delete;
  Agent& operator=(const Agent&) = delete;

  Vec2 Position() const { return position; }
  Vec2 Velocity() const { return velocity; }  // what it really moves at, also when pushed or held up
  Vec2 Heading() const { return heading; }    // where it faces, of length 1; up until it first walks
  Vec2 Destination() const { return destination; }
  bool HasReached() const;  // stands at its destination, or as near to it as one can walk

  void GoTo(Vec2 point);                        // searches a path with the next step
  void SearchPath() { needsPath = true; }       // again, to the same destination
  void Teleport(Vec2 point);                    // forgets its path and stays there
  void Place(Vec2 point) { position = point; }  // moved from outside, by a push; walks on from there

  bool IsResting() const { return rest > 0; }  // there is no way on, and it waits for one
  bool StandsStill() const { return isLocked || !(speed > 0); }
  float Sight() const { return 2 * shape.radius + speed * shape.secondsAhead; }  // how far it looks

  // Switches, to be set at any time.
  float speed = 0;
  bool canMove = true;          // follows its path; otherwise it only makes room for others
  bool isLocked = false;        // stands like a rock, and the others go around it
  float priority = 0.5f;        // 0 to 1: the one with less gives way more
  int32_t layer = 1;            // one bit
  int32_t avoids = 1;           // the layers of those that it does not walk through
  bool isUnscaled = false;      // goes by real time
  bool searchesAgain = false;   // renews its path by itself
  float searchInterval = 0.5f;  // seconds between two such searches
  AgentShape shape;

 private:
  friend class Pathfinder;
  Vec2 Wanted(float seconds) const;  // the velocity that leads along its path
  void StepAside(float seconds);
  void MoveTo(Vec2 point, float seconds);

  Pathfinder* pathfinder;
  Vec2 position;
  Vec2 velocity;
  Vec2 heading{0, 1};
  Vec2 destination;
  bool needsPath = false, needsDetour = false;
  float sinceSearch = 0;
  struct Path {
    std::vector<Vec2> corners;
    size_t next = 0;        // the corner to which it walks
    bool isDetour = false;  // round those who stand, and kept until its end
  } path;
  float heldUp = 0;     // for how many seconds
  float aside = 0;      // seconds for which it still steps aside
  float side = 1;       // 1 left, -1 right
  float patience = 0;   // seconds that it may yet spend on stepping aside
  Vec2 spot;            // around which it has run
  float onTheSpot = 0;  // for so many seconds
  float rest = 0;       // seconds left of it
};

inline float Seconds::Of(const Agent& agent) const { return agent.isUnscaled ? unscaled : scaled; }

}  // namespace engine::paths
