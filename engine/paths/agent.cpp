#include "engine/paths/agent.h"

#include "engine/paths/pathfinder.h"

namespace engine::paths {

namespace {
constexpr float kArrived = 0.05f;
constexpr float kShuffling = 0.2f;                 // share of its speed below which an agent gets nowhere
constexpr float kSecondsHeldUp = 0.15f;            // before it steps aside
constexpr float kSecondsAside = 0.5f;              // before it goes straight on again
constexpr float kPatience = 6;                     // seconds aside in all, until it has walked freely again
constexpr float kSpot = 1, kSecondsOnTheSpot = 6;  // before it looks for a way round those who stand
constexpr float kSecondsOfRest = 3;                // then some may have gone
constexpr Vec2 kAside{0.26f, 0.97f};               // a little ahead, mostly to the side
}  // namespace

Agent::Agent(Pathfinder& pathfinder, Vec2 position, const AgentShape& shape)
    : shape(shape), pathfinder(&pathfinder), position(position), destination(position), patience(kPatience) {
  pathfinder.agents.push_back(this);
}

Agent::~Agent() {
  if (pathfinder) std::erase(pathfinder->agents, this);
}

bool Agent::HasReached() const {
  const bool hasPath = !needsPath && !path.corners.empty();
  const Vec2 end = hasPath ? path.corners.back() : destination;
  return Distance(position, end) <= kArrived;
}

void Agent::GoTo(Vec2 point) {
  destination = point;
  needsPath = true;
}

void Agent::Teleport(Vec2 point) {
  position = destination = point;
  velocity = {};
  path = {};
  needsPath = needsDetour = false;
  aside = heldUp = 0;
}

Vec2 Agent::Wanted(float seconds) const {
  if (!canMove || IsResting() || path.next >= path.corners.size()) return {};
  const Vec2 way = path.corners[path.next] - position;
  const Vec2 ahead = way.Normalized();
  if (aside > 0) return (ahead * kAside.x + Vec2{-ahead.y, ahead.x} * (kAside.y * side)) * speed;
  return ahead * std::min(speed, way.Length() / seconds);
}

// Who is held up goes round the others, step by step: that is how late-comers find a place in a ring.
void Agent::StepAside(float seconds) {
  rest = std::max(rest - seconds, 0.0f);
  if (!canMove || IsResting() || StandsStill() || path.next >= path.corners.size()) return;
  const Vec2 way = path.corners[path.next] - position;
  if (HasReached() || Distance(position, spot) > kSpot) {
    spot = position;
    onTheSpot = 0;
  }
  const bool wasPatient = onTheSpot <= kSecondsOnTheSpot;
  onTheSpot += seconds;
  if (onTheSpot > 2 * kSecondsOnTheSpot) {  // the way round has led nowhere either
    rest = kSecondsOfRest;
    onTheSpot = 0;
    return;
  }
  if (wasPatient && onTheSpot > kSecondsOnTheSpot) {
    needsDetour = true;
    aside = heldUp = 0;
    patience = kPatience;
    return;
  }
  if (aside > 0) {
    aside -= seconds;
    patience -= seconds;
    return;
  }
  if (way.Length() < shape.radius || Dot(velocity, way.Normalized()) > speed * kShuffling) {
    patience = std::min(patience + seconds, kPatience);
    heldUp = 0;
    return;
  }
  heldUp += seconds;
  if (heldUp < kSecondsHeldUp || patience <= 0) return;
  if (patience == kPatience) side = Cross(way, velocity) < 0 ? -1 : 1;  // where it drifts already
  aside = kSecondsAside;
  heldUp = 0;
}

void Agent::MoveTo(Vec2 point, float seconds) {
  velocity = (point - position) / seconds;
  position = point;
  StepAside(seconds);
  if (velocity.Length() <= speed * kShuffling) return;
  const Vec2 turn = velocity.Normalized() - heading;
  const Vec2 turned = (heading + turn * std::min(1.0f, shape.turning * seconds)).Normalized();
  // Halfway through an about-turn there is no direction left: look to the side.
  heading = turned == Vec2{} ? Vec2{heading.y, -heading.x} : turned;
}

}  // namespace engine::paths
