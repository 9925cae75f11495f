#pragma once
#include "engine/data/fields.h"

namespace Tovaru {

// Something made as data that others refer to by its id: a route, a location, a castle skin.
//
//   struct SkinData : Entity {
//     int32_t price = 0;
//
//     static void Fields(auto& self, auto& field) {
//       Entity::Fields(self, field);
//       field("price", self.price);
//     }
//   };
//
// Two of them are equal when their ids are, whatever else differs.
class Entity {
 public:
  std::string id;
  std::string title;  // for those who look through the data

  // What has an id keeps it, unless it is forced to take a new one.
  void GenerateId(bool force = false);
  void RemoveCloneSuffix();

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("title", self.title);
  }

  friend bool operator==(const Entity& a, const Entity& b) { return a.id == b.id; }
};

void MarkAsClone(Entity& copy);

// A copy with an id of its own; its title says what it is.
template <class T>
T Clone(const T& entity) {
  T copy = entity;
  MarkAsClone(copy);
  return copy;
}

}  // namespace Tovaru
