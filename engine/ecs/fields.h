#pragma once
#include "engine/core/context.h"

namespace engine::ecs {

class World;

namespace detail {

// What services a group of systems offers, by the number of their type.
using Services = std::unordered_map<size_t, std::function<const void*()>>;

// The fields of an object that its world fills. They report here while the object is being made.
class Fields {
 public:
  using Fill = std::function<void(World&, const Services&)>;

  // Makes something whose fields wait for FillIn.
  template <class Make>
  auto Collect(Make make) {
    return WhileOpen({this, nullptr}, make);
  }
  // Makes something whose fields are ready at once.
  template <class Make>
  static auto FillAtOnce(World& world, Make make) {
    return WhileOpen({nullptr, &world}, make);
  }
  void FillIn(World& world, const Services& services) const {
    for (const Fill& fill : fills) fill(world, services);
  }

  // Called by a field that was made without a world.
  static void Report(Fill fill) {
    Open open = The<Open>();
    if (open.world) fill(*open.world, {});
    if (open.fields) open.fields->fills.push_back(std::move(fill));
  }

 private:
  struct Open {
    Fields* fields = nullptr;
    World* world = nullptr;
  };
  template <class Make>
  static auto WhileOpen(Open open, Make& make) {
    struct Scope {
      explicit Scope(Open open) : outer(std::exchange(The<Open>(), open)) {}
      ~Scope() { The<Open>() = outer; }
      Open outer;
    } scope(open);
    return make();
  }

  std::vector<Fill> fills;
};

}  // namespace detail
}  // namespace engine::ecs
