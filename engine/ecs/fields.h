#pragma once
#include "engine/core/context.h"

namespace engine::ecs {

class World;

namespace detail {

// What services a group of systems offers, by the number of their type.
using Services = std::unordered_map<size_t, std::function<const void*()>>;

// Collects the fields of an object while it is being made, and fills them once its world is known.
class Fields {
 public:
  using Fill = std::function<void(World&, const Services&)>;

  template <class Make>
  static auto Collect(Fields& fields, Make make) {
    struct Scope {
      explicit Scope(Fields* fields) : outer(std::exchange(The<Open>().fields, fields)) {}
      ~Scope() { The<Open>().fields = outer; }
      Fields* outer;
    } scope(&fields);
    return make();
  }
  // Called by a field that was made without a world.
  static void Join(Fill fill) {
    if (Fields* open = The<Open>().fields) open->fills.push_back(std::move(fill));
  }
  void FillIn(World& world, const Services& services) const {
    for (const Fill& fill : fills) fill(world, services);
  }

 private:
  struct Open {
    Fields* fields = nullptr;
  };
  std::vector<Fill> fills;
};

}  // namespace detail
}  // namespace engine::ecs
