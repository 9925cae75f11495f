#pragma once
#include "engine/core/ref.h"

namespace engine {

// One a type, which may only be declared so far.
using TypeKey = const void*;
template <class T>
inline constexpr char kTypeKey = 0;
template <class T>
TypeKey KeyOf() {
  return &kTypeKey<T>;
}

// A service that somebody asks for.
struct Wanted {
  TypeKey type;
  void* (*in)(Referable& object);  // the service, if that is what the object is
};

// Keeps services of its own, which come and go, and is asked for those that the context does not hold.
class ServiceKeeper {
 public:
  ServiceKeeper();
  ServiceKeeper(const ServiceKeeper&) = delete;
  virtual ~ServiceKeeper();
  virtual void* Find(const Wanted& service) const = 0;
};

[[noreturn]] void ThrowMissing(std::string_view signature);  // which is that of a function for the type
// What has to be there; an error names it if it is missing.
template <class T>
T& Needed(T* found) {
  if (!found) ThrowMissing(__PRETTY_FUNCTION__);
  return *found;
}

// Whether The<T>() makes its T at the first use. Records are data that somebody has read, so nobody makes
// them up, and whatever else has to be offered says so:   using IsOffered = void;
template <class T>
concept MakesItself = std::is_default_constructible_v<T> && !std::is_abstract_v<T> && !requires {
  typename T::IsOffered;
} && !requires(T& record, int& visitor) { T::Fields(record, visitor); };

// What ends first when a context ends. Services themselves go last, the newest first.
enum class Ending : int32_t { Work, Scenes, Services };

// Everything that lives once per running game: clocks, the asset store, the router, caches shared by a class.
// There are no other globals, so a test starts a game, ends it and starts the next one in the same process.
//
//   The<Random>().Range(0, 6);          // the current context's one Random, made on first use
//
class Context {
 public:
  Context();  // becomes the current one, until it ends
  ~Context();
  Context(const Context&) = delete;
  Context& operator=(const Context&) = delete;

  static Context& Current();
  static bool Exists();

  // The one T of this context; made with its default constructor when nobody has put one in yet.
  template <class T>
  T& Get() {
    if (T* found = Find<T>()) return *found;
    if constexpr (MakesItself<T>) {
      return Put<T>(std::make_unique<T>());
    } else {
      return Needed<T>(nullptr);
    }
  }

  // The one T if there is one already.
  template <class T>
  T* Find() const {
    void* found = At(IndexOf<T>());
    if constexpr (!MakesItself<T>) {
      if (!found) found = FindKept({KeyOf<T>(), IsIn<T>});
    }
    return static_cast<T*>(found);
  }

  // Gives the context its T, which may be a derived class; done once, before anybody asked for it.
  template <class T>
  T& Put(std::unique_ptr<T> service) {
    T& result = *service;
    Keep(IndexOf<T>(), &result, std::shared_ptr<T>(std::move(service)));
    return result;
  }

  // Called once when this context ends, in the order of the stages; within a stage, the newest first.
  void AtEnd(Ending stage, std::function<void()> action);

  // Keeps memory readable until even the last service has ended.
  void Retain(std::shared_ptr<void> memory) { retained.push_back(std::move(memory)); }

 private:
  template <class T>
  static size_t IndexOf() {
    static const size_t index = NextIndex();
    return index;
  }
  static size_t NextIndex();
  template <class T>
  static void* IsIn(Referable& object) {
    if constexpr (std::is_polymorphic_v<T>) return dynamic_cast<T*>(&object);
    return nullptr;
  }
  void* At(size_t index) const { return index < byIndex.size() ? byIndex[index] : nullptr; }
  void* FindKept(const Wanted& service) const;
  void Keep(size_t index, void* service, std::shared_ptr<void> owner);

  friend class ServiceKeeper;
  std::vector<const ServiceKeeper*> keepers;
  std::vector<std::shared_ptr<void>> retained;
  Context* previous = nullptr;
  std::vector<void*> byIndex;
  std::vector<std::pair<size_t, std::shared_ptr<void>>> inOrder;
  std::vector<std::pair<Ending, std::function<void()>>> endings;
};

// What has to be there, whoever keeps it; an error names it if it is missing.
template <class T>
T& The() {
  return Context::Current().Get<T>();
}

// What may be missing, or not there yet:   if (auto* vibration = FindThe<VibrationFeature>()) ...
template <class T>
T* FindThe() {
  return Context::Exists() ? Context::Current().Find<T>() : nullptr;
}

}  // namespace engine
