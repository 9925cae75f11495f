#pragma once
#include "engine/core/context.h"
#include "engine/core/event.h"

namespace Tovaru {

namespace DITag {
constexpr const char* core = "core";
constexpr const char* game = "game";
}  // namespace DITag

// Stands for a type that may only be declared so far.
using TypeKey = const void*;
template <class T>
inline constexpr char kTypeKey = 0;
template <class T>
TypeKey KeyOf() {
  return &kTypeKey<T>;
}

// Services by the exact type that they were added as. A lookup that misses goes on in the root this one
// depends on.
class CompositionRoot {
 public:
  explicit CompositionRoot(std::string tag) : tag(std::move(tag)) {}
  ~CompositionRoot() { Dispose(); }

  const std::string& Tag() const { return tag; }
  bool Disposed() const { return disposed; }

  template <class T>
  void Add(T* instance) {
    Add(KeyOf<T>(), instance);
  }
  void Add(TypeKey type, void* instance);
  template <class T>
  T* Get() const {
    return static_cast<T*>(Find(KeyOf<T>()));
  }
  void Remove(TypeKey type, const void* instance);  // only if it is still this one

  void SetDependency(CompositionRoot* root);
  bool HasChild(const CompositionRoot* root) const;
  void Dispose();

 private:
  void* Find(TypeKey type) const;
  std::string tag;
  CompositionRoot* dependency = nullptr;
  std::vector<CompositionRoot*> childs;
  std::unordered_map<TypeKey, void*> objectByType;
  bool disposed = false;
};

// The roots of the running game.
class DInjector {
 public:
  CompositionRoot* CreateCompositionRoot(
      const std::string& tag);  // none, with an error, when the tag is taken
  CompositionRoot& GetCompositionRoot(std::string_view tag) const;  // throws when there is none
  bool HasRootWithTag(std::string_view tag) const { return Find(tag) != nullptr; }
  void DestroyCompositionRoot(CompositionRoot* root);
  void SetRootDependency(CompositionRoot& root, std::string_view dependencyTag) {
    root.SetDependency(Find(dependencyTag));
  }
  // Raised inside the creation: the moment for scene injectors to add what they hold.
  const engine::Event<CompositionRoot&>& OnRootCreated() const { return rootCreated; }

 private:
  CompositionRoot* Find(std::string_view tag) const;
  std::vector<std::unique_ptr<CompositionRoot>> roots;
  engine::EventSource<CompositionRoot&> rootCreated;
};

namespace DI {
template <class T>
void Add(T* instance, std::string_view tag = DITag::core) {
  engine::The<DInjector>().GetCompositionRoot(tag).Add<T>(instance);
}
template <class T>
T* Get(std::string_view tag = DITag::core) {
  return engine::The<DInjector>().GetCompositionRoot(tag).Get<T>();
}

// Adds it for as long as the token lives:   bag += DI::Offer<IRouter>(this);
template <class T>
[[nodiscard]] engine::Subscription Offer(T* instance, std::string tag = DITag::core) {
  Add<T>(instance, tag);
  return engine::Subscription::Do([tag = std::move(tag), instance] {
    const DInjector& roots = engine::The<DInjector>();
    if (roots.HasRootWithTag(tag)) roots.GetCompositionRoot(tag).Remove(KeyOf<T>(), instance);
  });
}
}  // namespace DI

// Finds its service in "core" at the first use that succeeds, and keeps it from then on.
template <class T>
class LazyInject {
 public:
  T* Value() const {
    if (!value) value = DI::Get<T>();
    return value;
  }
  T* operator->() const {
    if (T* found = Value()) return found;
    throw std::logic_error("A service is used that nobody has added yet");
  }
  explicit operator bool() const { return Value() != nullptr; }

 private:
  mutable T* value = nullptr;
};

}  // namespace Tovaru
