#pragma once

namespace engine {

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
    void* found = Find(IndexOf<T>());
    if (found) return *static_cast<T*>(found);
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      return Put<T>(std::make_unique<T>());
    } else {
      Missing(IndexOf<T>());
    }
  }

  // The one T if there is one already.
  template <class T>
  T* TryGet() {
    return static_cast<T*>(Find(IndexOf<T>()));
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
  void* Find(size_t index) const { return index < byIndex.size() ? byIndex[index] : nullptr; }
  void Keep(size_t index, void* service, std::shared_ptr<void> owner);
  [[noreturn]] static void Missing(size_t index);

  std::vector<std::shared_ptr<void>> retained;
  Context* previous = nullptr;
  std::vector<void*> byIndex;
  std::vector<std::pair<size_t, std::shared_ptr<void>>> inOrder;
  std::vector<std::pair<Ending, std::function<void()>>> endings;
};

template <class T>
T& The() {
  return Context::Current().Get<T>();
}

}  // namespace engine
