/*
 * Keeps whom a skill aims at. A search hands over a group and the place it was made from, and the
 * single target is picked from them only when somebody asks. The place is kept here and passed to
 * the group with the question, so several skills can hold the same group. A fixed target takes
 * precedence over the group until it is gone.
 */
#include "game/battle/combat/targeting/targets.h"

#include "game/battle/combat/movement/positions.h"

namespace Tovaru::Game::Components {

namespace {

bool StandApart(Entity a, Entity b) {
  constexpr float kSameSpot = 0.1f;  // a squared distance
  const auto* from = a.TryGet<Position>();
  const auto* to = b.TryGet<Position>();
  // The limit is squared, so units up to about 0.32 apart share a spot. Without a Position nobody
  // stands apart.
  return from && to && PositionUtils::QuadDistanceBetweenTwoPoints(from->value, to->value) > kSameSpot;
}

}  // namespace

void Targets::SetTargets(const std::vector<Entity>& sorted) {
  auto list = std::make_shared<TargetGroup>();
  for (Entity entity : sorted) list->Add(entity);
  SetTargets(std::move(list), {});
}

void Targets::SetTargets(std::shared_ptr<TargetGroup> found, Vec2 from) {
  group = std::move(found);
  place = from;
  // The cached best belongs to the old group. currentTarget stays, so GetCurrentTarget can hold on
  // to it if it is as good.
  best = {};
}

std::vector<Entity> Targets::Best(size_t count) const {
  return group ? group->Best(count, place) : std::vector<Entity>();
}

Entity Targets::GetTarget() {
  fixedTarget = fixedTarget && currentTarget.IsAlive();
  return fixedTarget ? currentTarget : GetCurrentTarget();
}

Entity GetTarget(Entity skill) {
  auto* targets = skill.TryGet<Targets>();
  return targets ? targets->GetTarget() : Entity();
}

Entity Targets::GetCurrentTarget() {
  if (!group) return {};
  if (!best.IsAlive()) best = group->FirstExisting(place);
  // The aim does not jump between units on one spot: the current target stays as long as it
  // exists, is in the group and stands close to the best.
  const bool isAsGood =
      currentTarget == best ||
      (currentTarget.IsAlive() && !StandApart(best, currentTarget) && group->Contains(currentTarget));
  if (!isAsGood) currentTarget = best;
  return currentTarget;
}

void Targets::SetFixedTarget(Entity target) {
  fixedTarget = true;
  currentTarget = target;
  SetTargets({target});
}

bool Targets::CheckFixedTarget() {
  // Stricter than GetTarget, which keeps a dead target for as long as its entity exists.
  return fixedTarget = fixedTarget && currentTarget.IsAlive() && !currentTarget.Has<DeadTag>() &&
                       !currentTarget.Has<Destroy>();
}

std::vector<Entity> SelectedTargets::Existing() const {
  std::vector<Entity> existing;
  std::copy_if(entities.begin(), entities.end(), std::back_inserter(existing),
               [](Entity entity) { return entity.IsAlive(); });
  return existing;
}

void NewTargets::SetTargets(std::span<const Entity> seen) {
  for (Entity entity : seen) {
    // entities remembers everybody ever seen, so each one counts as new only once.
    if (std::find(entities.begin(), entities.end(), entity) != entities.end()) continue;
    entities.push_back(entity);
    newEntities.push_back(entity);
  }
}

void NewTargets::AttachBuffer(Entity skill) {
  // Empties newEntities while handing it over. With nobody new, an empty buffer replaces the last
  // one.
  skill.Replace(NewTargetsBuffer{std::exchange(newEntities, {})});
}

}  // namespace Tovaru::Game::Components
