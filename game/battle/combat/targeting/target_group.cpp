#include "game/battle/combat/targeting/target_group.h"

#include <numeric>

#include "game/battle/combat/units/identity.h"

namespace Tovaru::Game::Components {

namespace {
constexpr size_t kFewNodes = 8;  // so few are looked at one by one
}

void TargetGroup::Clear() {
  for (const Member& member : members) places[member.unit.Id()] = 0;
  members.clear();
  nodes.clear();
  rankStarts.assign(1, 0);
  hasPlaces = true;
}

void TargetGroup::Add(Entity unit) {
  const auto* position = unit.TryGet<Position>();
  const Vec2 place = position ? position->value.Flat() : Vec2();
  hasPlaces &= std::isfinite(place.x) && std::isfinite(place.y);
  members.push_back({unit, place});
  if (unit.Id() >= places.size()) places.resize(std::max<size_t>(unit.Id() + 1, places.size() * 2));
  places[unit.Id()] = uint32_t(members.size());
}

void TargetGroup::Sort(const std::vector<float>& keys, size_t keysPerUnit, size_t rankKeys) {
  if (keysPerUnit == 0) return;
  std::vector<uint32_t> order(members.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) {
    const auto left = keys.begin() + ptrdiff_t(a * keysPerUnit);
    const auto right = keys.begin() + ptrdiff_t(b * keysPerUnit);
    return std::lexicographical_compare(left, left + ptrdiff_t(keysPerUnit), right,
                                        right + ptrdiff_t(keysPerUnit));
  });
  const std::vector<Member> before = members;
  for (size_t i = 0; i < order.size(); ++i) {
    members[i] = before[order[i]];
    places[members[i].unit.Id()] = uint32_t(i + 1);
    auto keysOf = [&](size_t place) { return std::span(keys).subspan(order[place] * keysPerUnit, rankKeys); };
    if (i > 0 && !std::ranges::equal(keysOf(i - 1), keysOf(i))) rankStarts.push_back(i);
  }
}

bool TargetGroup::Contains(Entity unit) const {
  if (unit.Id() >= places.size() || places[unit.Id()] == 0) return false;
  return members[places[unit.Id()] - 1].unit == unit;
}

Entity TargetGroup::NearestExisting(Vec2 center) {
  for (size_t rank = 0; rank < rankStarts.size(); ++rank) {
    FindInRank({.center = center, .onlyExisting = true}, rank);
    if (!found.empty()) return members[found[0].member].unit;
  }
  return {};
}

std::vector<Entity> TargetGroup::Nearest(Vec2 center, size_t count) {
  std::vector<Entity> nearest;
  nearest.reserve(std::min(count, members.size()));
  for (size_t rank = 0; rank < rankStarts.size() && nearest.size() < count; ++rank) {
    FindInRank({.center = center, .count = count - nearest.size()}, rank);
    std::sort_heap(found.begin(), found.end());
    for (const Found& each : found) nearest.push_back(members[each.member].unit);
  }
  return nearest;
}

void TargetGroup::Arrange(size_t from, size_t to) {
  if (to - from <= kFewNodes) return;
  Vec2 low = nodes[from].position, high = low;
  for (size_t i = from; i < to; ++i) {
    const Vec2 at = nodes[i].position;
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  const bool byX = high.x - low.x >= high.y - low.y;
  const size_t middle = (from + to) / 2;
  const auto start = nodes.begin();
  std::nth_element(start + ptrdiff_t(from), start + ptrdiff_t(middle), start + ptrdiff_t(to),
                   [byX](const Node& a, const Node& b) {
                     return byX ? a.position.x < b.position.x : a.position.y < b.position.y;
                   });
  nodes[middle].byX = byX;
  Arrange(from, middle);
  Arrange(middle + 1, to);
}

// Ranks are asked in their order, so the nodes of those before are there.
void TargetGroup::FindInRank(const Question& question, size_t rank) {
  const size_t from = rankStarts[rank],
               to = rank + 1 < rankStarts.size() ? rankStarts[rank + 1] : members.size();
  if (nodes.size() < to) {
    for (size_t i = from; i < to; ++i) nodes.push_back({members[i].position, uint32_t(i)});
    Arrange(from, to);
  }
  found.clear();
  Find(question, from, to);
}

void TargetGroup::Find(const Question& question, size_t from, size_t to) {
  if (to - from <= kFewNodes) {
    for (size_t i = from; i < to; ++i) Consider(question, nodes[i]);
    return;
  }
  const size_t middle = (from + to) / 2;
  const Node& node = nodes[middle];
  const Vec2 way = question.center - node.position;
  const float across = node.byX ? way.x : way.y;
  const bool isBefore = across < 0;
  if (isBefore) {
    Find(question, from, middle);
  } else {
    Find(question, middle + 1, to);
  }
  // Equally far ones on the other side may come first in the group.
  if (found.size() == question.count && across * across > found[0].distance) return;
  Consider(question, node);
  if (isBefore) {
    Find(question, middle + 1, to);
  } else {
    Find(question, from, middle);
  }
}

void TargetGroup::Consider(const Question& question, const Node& node) {
  const Found next{(question.center - node.position).LengthSquared(), node.member};
  const bool isFull = found.size() == question.count;
  if (isFull && !(next < found[0])) return;
  if (question.onlyExisting && !members[node.member].unit.IsAlive()) return;
  if (isFull) {
    std::pop_heap(found.begin(), found.end());
    found.pop_back();
  }
  found.push_back(next);
  std::push_heap(found.begin(), found.end());
}

}  // namespace Tovaru::Game::Components
