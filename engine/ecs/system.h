#pragma once
#include "engine/ecs/filter.h"

namespace engine::ecs {

// One rule of the world, run once per frame. Its filters and services are fields, ready before Init:
//
//   class HealthCheckSystem : public System {
//     Filter<Health, UnitTag> units{Exclude<DeadTag>()};
//     Inject<ITimeManager> time;
//
//     std::string_view Name() const override { return "HealthCheckSystem"; }
//     void Run() override { ... }
//   };
class System {
 public:
  System() = default;
  System(const System&) = delete;
  System& operator=(const System&) = delete;
  virtual ~System() = default;

  virtual std::string_view Name() const { return {}; }  // for the log; without one it tells its place
  virtual void Init() {}
  virtual void Run() {}
  virtual void End() {}

  std::string Label() const;  // what the log calls it

  // Called for the filters given to ListenTo, whether this system's group is on or off.
  virtual void OnEntityAdded(Entity) {}
  virtual void OnEntityRemoved(Entity) {}

 protected:
  void ListenTo(const AnyFilter& filter);
  World* world = nullptr;

 private:
  friend class SystemGroup;
  template <class... Args>
  bool Try(void (System::*step)(Args...), Args... args);

  detail::Fields fields;
  detail::Store* store = nullptr;
  std::string place = "the root group";
  Bag listening;
  bool usable = true;
};

// A service of the group that the system is in, found by its type. Reads as none while there is none.
template <class T>
class Inject {
 public:
  Inject() {
    detail::Fields::Report([this](World&, const detail::Services& services) {
      auto at = services.find(detail::kTypeNumber<T>);
      if (at != services.end()) find = at->second;
    });
  }
  Inject(const Inject&) = delete;
  Inject& operator=(const Inject&) = delete;

  T* Get() const {
    if (!found && find) found = static_cast<T*>(const_cast<void*>(find()));
    return found;
  }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!Get())
      throw std::logic_error("A system used a service that nobody has given to its group with Inject");
    return *found;
  }

 private:
  std::function<const void*()> find;
  mutable T* found = nullptr;
};

// Runs its members in the order in which they were added. A failure of one is logged and the others go on;
// one whose Init fails is not run.
//
//   SystemGroup root;
//   root.Inject<ITimeManager>(time);
//   root.AddGroup("battle_systems").Add<HealthCheckSystem>();
//   root.OneFrame<SelectedTargets>();       // ends here each frame
//   root.Init(world);
//   root.SetActive("battle_systems", false);
//   root.Run();
class SystemGroup final : public System {
 public:
  SystemGroup() = default;
  explicit SystemGroup(std::string name) : name(std::move(name)) {}
  ~SystemGroup() override { End(); }

  template <class T, class... Args>
  T& Add(Args&&... args) {
    detail::Fields fields;
    auto system = fields.Collect([&] { return std::make_unique<T>(std::forward<Args>(args)...); });
    T& result = *system;
    Keep(std::move(system), std::move(fields));
    return result;
  }
  SystemGroup& AddGroup(std::string name = {});

  // Removes the component from all entities at this point of the frame, the last entity first.
  template <class T>
  void OneFrame() {
    struct Removal final : System {
      Filter<T> all;
      void Run() override {
        for (Entity entity : all.Backwards()) entity.Remove<T>();
      }
    };
    Add<Removal>();
  }

  // Offers a service to the systems of this group and of those below. Call it before Init.
  template <class T>
  void Inject(T& service) {
    services[detail::kTypeNumber<T>] = [&service]() -> const void* { return &service; };
  }
  // The same for a service that may come later: asked on first use, and again as long as there is none.
  template <class T>
  void Inject(std::function<T*()> find) {
    services[detail::kTypeNumber<T>] = [find = std::move(find)]() -> const void* { return find(); };
  }

  // Fills the fields of all systems, then calls their Init in order, also in groups that are off.
  void Init(World& world);

  // Switches a group below this one. A group that is running finishes its run.
  void SetActive(std::string_view name, bool active);
  bool IsActive(std::string_view name) const;

  std::string_view Name() const override { return name; }
  void Run() override;
  void End() override;  // calls the End of every system once

 private:
  void Init() override;
  void Keep(std::unique_ptr<System> system, detail::Fields fields);
  void FillIn(World& world, const detail::Services& outer);
  SystemGroup* Find(std::string_view name) const;
  SystemGroup& Need(std::string_view name) const;

  std::string name;
  std::vector<std::unique_ptr<System>> members;
  std::vector<SystemGroup*> groups;
  detail::Services services;
  bool active = true;
};

}  // namespace engine::ecs
