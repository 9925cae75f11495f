#pragma once
#include "engine/core/context.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace Tovaru {

namespace DITag {
constexpr const char* core = "core";
constexpr const char* game = "game";
}  // namespace DITag

using engine::FindThe;
using engine::KeyOf;
using engine::Needed;
using engine::The;
using engine::TypeKey;

// One entry of a root. It is over once it was removed or replaced, or its object has ended.
struct Service {
  void* instance = nullptr;
  std::optional<engine::Ref<const engine::Referable>> life;  // of those that have one
  void* Get() const { return !life || *life ? instance : nullptr; }
};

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
    const engine::Referable* referable = nullptr;
    if constexpr (std::is_polymorphic_v<T>) referable = dynamic_cast<const engine::Referable*>(instance);
    Add(KeyOf<T>(), instance, referable);
  }
  void Add(TypeKey type, void* instance, const engine::Referable* referable = nullptr);
  template <class T>
  T* Get() const {
    const auto service = Find(KeyOf<T>());
    return service ? static_cast<T*>(service->Get()) : nullptr;
  }
  std::shared_ptr<const Service> Find(TypeKey type) const;
  void Remove(TypeKey type, const void* instance);  // only if it is still this one

  void SetDependency(CompositionRoot* root);
  bool HasChild(const CompositionRoot* root) const;
  void Dispose();

 private:
  std::string tag;
  CompositionRoot* dependency = nullptr;
  std::vector<CompositionRoot*> childs;
  std::unordered_map<TypeKey, std::shared_ptr<Service>> objectByType;
  bool disposed = false;
};

// The roots of the running game. What "core" has is found by The<T>().
class DInjector : engine::ServiceKeeper {
 public:
  // None, with an error, when the tag is taken.
  CompositionRoot* CreateCompositionRoot(const std::string& tag);
  CompositionRoot& GetCompositionRoot(std::string_view tag) const;  // throws when there is none
  bool HasRootWithTag(std::string_view tag) const { return Find(tag) != nullptr; }
  void DestroyCompositionRoot(CompositionRoot* root);
  void SetRootDependency(CompositionRoot& root, std::string_view dependencyTag) {
    root.SetDependency(Find(dependencyTag));
  }
  // Raised inside the creation: the moment for scene injectors to add what they hold.
  const engine::Event<CompositionRoot&>& OnRootCreated() const { return rootCreated; }

 private:
  void* Find(const engine::Wanted& service) const override;
  CompositionRoot* Find(std::string_view tag) const;
  std::vector<std::unique_ptr<CompositionRoot>> roots;
  engine::EventSource<CompositionRoot&> rootCreated;
};

namespace DI {
template <class T>
void Add(T* instance, std::string_view tag = DITag::core) {
  static_assert(!engine::MakesItself<T>, "The<T>() would make another one: say IsOffered in T");
  engine::The<DInjector>().GetCompositionRoot(tag).Add<T>(instance);
}
template <class T>
T* Get(std::string_view tag = DITag::core) {
  return engine::The<DInjector>().GetCompositionRoot(tag).Get<T>();
}

std::shared_ptr<const Service> FindInCore(TypeKey type);  // none also before there is such a root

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

// A member that finds its service when it is used, and forgets it when that ends.
template <class T>
class LazyInject {
 public:
  T* Value() const {
    if (!service || !service->Get()) service = DI::FindInCore(KeyOf<T>());
    return service ? static_cast<T*>(service->Get()) : FindThe<T>();
  }
  T* operator->() const { return &**this; }
  T& operator*() const { return Needed(Value()); }
  explicit operator bool() const { return Value() != nullptr; }

 private:
  mutable std::shared_ptr<const Service> service;
};

}  // namespace Tovaru
