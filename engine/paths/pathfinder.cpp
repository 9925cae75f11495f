#include "engine/paths/pathfinder.h"

namespace engine::paths {

namespace {
constexpr float kLongestPart = 1 / 15.0f;  // longer steps are cut, or agents would walk through each other
constexpr int32_t kMostParts = 16;
constexpr int32_t kSearchEffort = 5000;  // of all searches in a part; the others wait for the next one
}  // namespace

Pathfinder::~Pathfinder() {
  for (Agent* agent : agents) agent->pathfinder = nullptr;
}

void Pathfinder::SetGround(Grid grid) {
  ground = std::move(grid);
  for (Agent* agent : agents) agent->SearchPath();
}

void Pathfinder::Step(float scaledSeconds, float unscaledSeconds) {
  const float longest = std::max(scaledSeconds, unscaledSeconds);
  const int32_t parts = std::clamp(int32_t(std::ceil(longest / kLongestPart)), 1, kMostParts);
  for (int32_t i = 0; i < parts; ++i)
    StepPart({scaledSeconds / float(parts), unscaledSeconds / float(parts)});
}

void Pathfinder::StepPart(Seconds seconds) {
  RenewPaths(seconds);
  crowd.Watch(agents, seconds);
  // All choose by where the others are now; only then does anybody move.
  velocities.assign(agents.size(), {});
  for (size_t i = 0; i < agents.size(); ++i) {
    const Agent& agent = *agents[i];
    if (agent.StandsStill() || !(seconds.Of(agent) > 0)) continue;
    velocities[i] = crowd.ChooseVelocity(agent, agent.Wanted(seconds.Of(agent)));
  }
  for (size_t i = 0; i < agents.size(); ++i) {
    Agent& agent = *agents[i];
    if (!(seconds.Of(agent) > 0)) continue;
    const Vec2 to = agent.position + velocities[i] * seconds.Of(agent);
    agent.MoveTo(ground.Slide(agent.position, to), seconds.Of(agent));
  }
}

void Pathfinder::RenewPaths(Seconds seconds) {
  int32_t effort = kSearchEffort;
  const size_t first = firstToSearch;
  for (size_t i = 0; i < agents.size(); ++i) {
    const size_t index = (first + i) % agents.size();
    const bool hadEffort = effort > 0;
    RenewPath(*agents[index], seconds.Of(*agents[index]), effort);
    if (hadEffort && effort <= 0) firstToSearch = index + 1;
  }
}

void Pathfinder::RenewPath(Agent& agent, float seconds, int32_t& effort) {
  agent.sinceSearch += seconds;
  const bool isDue = agent.searchesAgain && agent.sinceSearch >= agent.searchInterval;
  if (isDue && effort > 0) agent.needsPath = true;
  if (!agent.canMove || agent.StandsStill()) return;

  auto& [corners, next, isDetour] = agent.path;
  if (agent.needsDetour && effort > 0) return FindDetour(agent, effort);
  if (isDetour) {
    if (next < corners.size() && Distance(agent.position, corners[next]) < agent.shape.radius) ++next;
    if (next < corners.size()) return;
    agent.needsPath = true;
  }
  if (!agent.needsPath && !corners.empty()) {
    while (next + 1 < corners.size() && ground.IsClear(agent.position, corners[next + 1])) ++next;
    // Others have pushed it round a corner, or there was no time yet to look for a way.
    agent.needsPath = !ground.IsClear(agent.position, corners[next]);
  }
  if (!agent.needsPath) return;
  search.Find(ground, agent.position, agent.destination, corners, effort);
  next = 0;
  isDetour = agent.needsPath = false;
  agent.sinceSearch = 0;
}

// Those who stand are no part of the ground, as they come and go. Who has found no way past them is led round
// them once.
void Pathfinder::FindDetour(Agent& agent, int32_t& effort) {
  constexpr float kSqueeze = 0.9f;  // of the room that two need
  constexpr float kGain = 0.5f;     // for less it does not go
  std::vector<Circle> taken;
  for (const Agent* other : agents) {
    if (other != &agent && other->StandsStill() && (agent.avoids & other->layer))
      taken.push_back({other->position, (agent.shape.radius + other->shape.radius) * kSqueeze});
  }
  search.Find(ground.Without(taken), agent.position, agent.destination, agent.path.corners, effort);
  agent.path.next = 0;
  agent.path.isDetour = true;
  agent.needsDetour = false;
  const Vec2 end = agent.path.corners.empty() ? agent.position : agent.path.corners.back();
  if (Distance(end, agent.destination) > Distance(agent.position, agent.destination) - kGain)
    agent.onTheSpot = std::numeric_limits<float>::max();  // it has tried everything
}

}  // namespace engine::paths
