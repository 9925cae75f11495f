/*
 * Members are kept in their sorted order, and units that differ only by distance share a rank.
 * Best and FirstExisting go through the ranks in turn and search each with a k-d tree, so one
 * group answers from any place. Adding and sorting have to be finished before the first such
 * question, because the tree nodes made then refer to members by index. Questions also write to
 * nodes and found, so they change the group.
 */
#include "game/battle/combat/targeting/target_group.h"

#include "game/battle/combat/units/identity.h"

namespace Tovaru::Game::Components {

namespace {
// Arrange and Find have to stop at the same size: smaller spans are left unordered, and byX says
// nothing there.
constexpr size_t kFewNodes = 8;  // so few are looked at one by one
}

Vec2 TargetGroup::PlaceOf(Entity entity) {
  const auto* position = entity.TryGet<Position>();
  const Vec2 place = position ? position->value.Flat() : Vec2();
  // This also catches coordinates whose square overflows. A NaN would break the ordering on which
  // nth_element relies.
  return std::isfinite(place.LengthSquared()) ? place : Vec2();
}

void TargetGroup::Add(Entity unit) { members.push_back({unit, PlaceOf(unit)}); }

// ---- Sorting ----

void TargetGroup::SortByDistance() {
  isByDistance = true;
  // With one rank for all, earlier sortings live on only in the order of the members, which
  // settles equal distances.
  for (Member& each : members) each.rank = 0;
}

void TargetGroup::Sort() {
  // The sort has to be stable, so that ties keep the order of the sortings before.
  std::ranges::stable_sort(members, {}, &Member::value);
  if (!isByDistance) return;
  uint32_t rank = 0, before = 0;  // before: what the last one's was until now
  for (size_t i = 0; i < members.size(); ++i) {
    // The old ranks must match too, and the previous member's is already overwritten, hence
    // before. Sorted values 3, 3, 5 with old ranks 0, 1, 0 become ranks 0, 1, 2.
    const bool isEqual = i == 0 || (members[i].value == members[i - 1].value && members[i].rank == before);
    if (!isEqual) ++rank;
    before = std::exchange(members[i].rank, rank);
  }
}

// ---- Asking ----

bool TargetGroup::Contains(Entity unit) const {
  return std::ranges::find(members, unit, &Member::unit) != members.end();
}

Entity TargetGroup::FirstExisting(Vec2 place) {
  if (!isByDistance) {
    const auto first = std::ranges::find_if(members, &Entity::IsAlive, &Member::unit);
    return first == members.end() ? Entity() : first->unit;
  }
  for (size_t from = 0, to; from < members.size(); from = to) {
    to = EndOfRank(from);
    FindInRank({.center = place, .onlyExisting = true}, from, to);
    if (!found.empty()) return members[found[0].member].unit;
  }
  return {};
}

std::vector<Entity> TargetGroup::Best(size_t count, Vec2 place) {
  count = std::min(count, members.size());
  std::vector<Entity> best;
  best.reserve(count);
  if (!isByDistance) {
    for (size_t i = 0; i < count; ++i) best.push_back(members[i].unit);
    return best;
  }
  // count is at most the number of members, so the ranks suffice. Asked for 3 with ranks of 2 and
  // 4 units, it takes both of the first and then the nearest one of the second.
  for (size_t from = 0, to; best.size() < count; from = to) {
    to = EndOfRank(from);
    FindInRank({.center = place, .count = count - best.size()}, from, to);
    std::ranges::sort_heap(found);
    for (const Found& each : found) best.push_back(members[each.member].unit);
  }
  return best;
}

size_t TargetGroup::EndOfRank(size_t from) const {
  const auto start = members.begin() + ptrdiff_t(from);
  // Ranks never fall along the members, which allows a binary search; from has to be a valid
  // index.
  return size_t(std::ranges::upper_bound(start, members.end(), start->rank, {}, &Member::rank) -
                members.begin());
}

void TargetGroup::Arrange(size_t from, size_t to) {
  if (to - from <= kFewNodes) return;
  Vec2 low = nodes[from].position, high = low;
  for (size_t i = from; i < to; ++i) {
    const Vec2 at = nodes[i].position;
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  // The span is split along its longer side, with the median at middle; Find computes the same
  // middle again.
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
void TargetGroup::FindInRank(const Question& question, size_t from, size_t to) {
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
  // Nobody beyond the split is nearer than this. With across 3 and the farthest find at squared
  // distance 4, 9 > 4 rules out the other side; at 16 it has to be searched.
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
  // Equal distances are decided by the member index, so the earlier member wins. count must be at
  // least 1, as found[0] is read once the heap is full.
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
