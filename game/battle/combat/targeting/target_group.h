#pragma once
#include "game/api/names.h"

namespace Tovaru::Game::Components {

// Units that were found together, in their order, and where each of them stood then. Skills that look for the
// same units share a group; who is nearest to each of them is found without looking at all.
class TargetGroup {
 public:
  void Clear();
  void Add(Entity unit);
  // Smaller is better, the first key decides. Units that differ in the first `rankKeys` are of different
  // ranks: however near one of a later rank is, it comes after all of the earlier ones.
  void Sort(const std::vector<float>& keys, size_t keysPerUnit, size_t rankKeys = 0);

  size_t Count() const { return members.size(); }
  Entity At(size_t index) const { return members[index].unit; }
  bool Contains(Entity unit) const;

  // Equally near ones come in the order of the group.
  Entity NearestExisting(Vec2 center);
  std::vector<Entity> Nearest(Vec2 center, size_t count);

  bool HasPlaces() const { return hasPlaces; }  // otherwise nobody can tell who is near

 private:
  struct Member {
    Entity unit;
    Vec2 position;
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

  void FindInRank(const Question& question, size_t rank);
  void Arrange(size_t from, size_t to);
  void Find(const Question& question, size_t from, size_t to);
  void Consider(const Question& question, const Node& node);

  std::vector<Member> members;
  std::vector<uint32_t> places;       // in the members, from 1, by the unit's id
  std::vector<Node> nodes;            // rank by rank, made when somebody first asks who is near there
  std::vector<Found> found;           // a heap, the farthest first
  std::vector<size_t> rankStarts{0};  // in the members
  bool hasPlaces = true;
};

}  // namespace Tovaru::Game::Components
