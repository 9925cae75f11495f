#pragma once
#include "game/api/names.h"

namespace Tovaru::Game::Components {

// Units that were found together, the best first, and where each of them stood then. Skills that look for the
// same units share a group, also when each wants those first who are near to itself: the group finds them
// from any place without looking at all of its members.
class TargetGroup {
 public:
  static Vec2 PlaceOf(Entity entity);  // who stands nowhere counts as standing at (0, 0)
  void Add(Entity unit);

  // Each sorting goes before those that were made so far, which only break its ties.
  template <class ValueOf>
  void SortBy(ValueOf valueOf) {  // the lowest first
    for (Member& each : members) each.value = valueOf(each.unit);
    Sort();
  }
  void SortByDistance();  // the nearest first, from the place that is given later

  size_t Count() const { return members.size(); }
  bool Contains(Entity unit) const;
  Entity FirstExisting(Vec2 place);
  std::vector<Entity> Best(size_t count, Vec2 place);

 private:
  // However near somebody of a later rank is, he comes after all of the earlier ones.
  struct Member {
    Entity unit;
    Vec2 position;
    float value = 0;
    uint32_t rank = 0;
  };
  // Half of the nodes below a middle one lie before it, in x or in y, the others behind it.
  struct Node {
    Vec2 position;
    uint32_t member = 0;
    bool byX = true;
  };
  struct Found {
    float distance = 0;  // squared
    uint32_t member = 0;
    auto operator<=>(const Found&) const = default;
  };
  struct Question {
    Vec2 center;
    size_t count = 1;
    bool onlyExisting = false;
  };

  void Sort();
  size_t EndOfRank(size_t from) const;
  void FindInRank(const Question& question, size_t from, size_t to);
  void Arrange(size_t from, size_t to);
  void Find(const Question& question, size_t from, size_t to);
  void Consider(const Question& question, const Node& node);

  std::vector<Member> members;
  std::vector<Node> nodes;   // rank by rank, made when somebody first asks who is near there
  std::vector<Found> found;  // a heap, the farthest first; equally near ones in the order of the group
  bool isByDistance = false;
};

}  // namespace Tovaru::Game::Components
