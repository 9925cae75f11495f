#pragma once
#include "engine/core/cancel.h"
#include "engine/core/context.h"

namespace engine {

// Waiting is written as a coroutine:
//
//   Task<> ShowReward(Ref<RewardView> view, Reward reward) {
//     Task<Sprite> icon = LoadIcon(reward.icon);   // runs at once, up to its first real wait
//     Sprite sprite = co_await icon;
//     if (!view) co_return;                        // after every wait: is it still there?
//     view->Show(sprite);
//     co_await Delay(0.5f);
//   }
//
// Rules: take arguments by value and never write a coroutine as a capturing lambda.
// A task goes on when its handle is gone. A failure that nobody awaits is logged, a cancellation not.
template <class T = void>
class Task;

namespace detail {

// Somebody suspended until something is over. Leaves its list by itself when its coroutine is dropped.
class Waiter {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;
  ~Waiter() { Leave(); }

 protected:
  friend class Waiters;
  void Leave();
  class Waiters* list = nullptr;
  std::coroutine_handle<> coroutine;
};

class Waiters {
 public:
  Waiters() = default;
  Waiters(const Waiters&) = delete;
  Waiters& operator=(const Waiters&) = delete;
  ~Waiters();
  void Add(Waiter& waiter, std::coroutine_handle<> coroutine);
  void Remove(Waiter& waiter);
  void ResumeAll();  // first come, first served
  bool IsEmpty() const { return items.empty(); }

 private:
  std::vector<Waiter*> items;
};

// All coroutines of tasks that are under way, so that a context can drop them when it ends.
class LiveTasks {
 public:
  LiveTasks();
  void Add(std::coroutine_handle<> frame, size_t& slot);
  void Remove(size_t slot);
  void DropAll();

 private:
  struct Entry {
    std::coroutine_handle<> frame;
    size_t* slot = nullptr;
  };
  std::vector<Entry> entries;
};

void LogUnawaited(const std::exception_ptr& error);

// What a task's handles, its waiters and its running coroutine share.
template <class T>
struct Outcome {
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

  ~Outcome() {
    if (error && !seen) LogUnawaited(error);
  }
  void Finish() {
    done = true;
    waiters.ResumeAll();
  }
  decltype(auto) Take() {
    seen = true;
    if (error) std::rethrow_exception(error);
    if constexpr (!std::is_void_v<T>) return T(*value);
  }

  bool done = false;
  bool seen = false;
  std::optional<Value> value;
  std::exception_ptr error;
  Waiters waiters;
};

template <class T>
class OutcomeAwaiter : Waiter {
 public:
  explicit OutcomeAwaiter(std::shared_ptr<Outcome<T>> outcome) : outcome(std::move(outcome)) {}
  bool await_ready() const { return outcome->done; }
  void await_suspend(std::coroutine_handle<> waiting) { outcome->waiters.Add(*this, waiting); }
  decltype(auto) await_resume() { return outcome->Take(); }

 private:
  std::shared_ptr<Outcome<T>> outcome;
};

template <class T>
struct PromiseBase {
  std::shared_ptr<Outcome<T>> outcome = std::make_shared<Outcome<T>>();
  LiveTasks* tasks = nullptr;
  size_t slot = 0;

  std::suspend_never initial_suspend() noexcept { return {}; }
  // Frees the coroutine first, then tells who waited: they see everything cleaned up.
  struct Finish {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) noexcept {
      auto outcome = std::move(frame.promise().outcome);
      frame.destroy();
      outcome->Finish();
    }
    void await_resume() noexcept {}
  };
  Finish final_suspend() noexcept { return {}; }
  void unhandled_exception() { outcome->error = std::current_exception(); }
  ~PromiseBase() {
    if (tasks) tasks->Remove(slot);
  }

  template <class Promise>
  static Task<T> Begin(Promise& promise) {
    promise.tasks = &The<LiveTasks>();
    promise.tasks->Add(std::coroutine_handle<Promise>::from_promise(promise), promise.slot);
    return Task<T>(promise.outcome);
  }
};

template <class T>
struct Promise : PromiseBase<T> {
  Task<T> get_return_object() { return PromiseBase<T>::Begin(*this); }
  template <class U = T>
  void return_value(U&& result) {
    this->outcome->value.emplace(std::forward<U>(result));
  }
};

template <>
struct Promise<void> : PromiseBase<void> {
  Task<void> get_return_object();
  void return_void() {}
};

}  // namespace detail

template <class T>
class [[nodiscard]] Task {
 public:
  using promise_type = detail::Promise<T>;

  Task() = default;  // no task: counts as done
  bool IsDone() const { return !outcome || outcome->done; }
  bool HasFailed() const { return outcome && outcome->done && outcome->error; }
  void Forget() const {}  // says that nobody will wait for it
  auto operator co_await() const { return detail::OutcomeAwaiter<T>(outcome ? outcome : Nothing()); }
  // The value of a finished task; throws what it failed with.
  decltype(auto) Result() const {
    if (!IsDone()) throw std::logic_error("The task is still under way");
    return (outcome ? outcome : Nothing())->Take();
  }

  // A task that is over before it began.
  template <class... Value>
  static Task Done(Value&&... value) {
    auto outcome = std::make_shared<detail::Outcome<T>>();
    outcome->value.emplace(std::forward<Value>(value)...);
    outcome->done = true;
    return Task(outcome);
  }

 private:
  template <class>
  friend struct detail::PromiseBase;
  template <class>
  friend class Completion;
  explicit Task(std::shared_ptr<detail::Outcome<T>> outcome) : outcome(std::move(outcome)) {}
  static std::shared_ptr<detail::Outcome<T>> Nothing() {
    auto outcome = std::make_shared<detail::Outcome<T>>();
    if constexpr (std::is_default_constructible_v<typename detail::Outcome<T>::Value>)
      outcome->value.emplace();
    outcome->done = true;
    return outcome;
  }
  std::shared_ptr<detail::Outcome<T>> outcome;
};

inline Task<void> detail::Promise<void>::get_return_object() { return PromiseBase<void>::Begin(*this); }

// A result that somebody will deliver by hand. Any number may wait for it; they go on, first come first
// served, inside the call that delivers. Only the first delivery counts.
template <class T = void>
class Completion {
 public:
  Task<T> Wait() const { return Task<T>(outcome); }
  auto operator co_await() const { return detail::OutcomeAwaiter<T>(outcome); }
  bool IsDone() const { return outcome->done; }

  template <class... Value>
  bool Complete(Value&&... value) {
    if (outcome->done) return false;
    outcome->value.emplace(std::forward<Value>(value)...);
    return Finish();
  }
  bool Fail(std::exception_ptr error) {
    if (outcome->done) return false;
    outcome->error = std::move(error);
    // Whoever delivers a failure has said it; it need not be logged again when nobody waits.
    outcome->seen = true;
    return Finish();
  }
  bool Cancel() { return Fail(std::make_exception_ptr(Cancelled())); }

 private:
  bool Finish() {
    auto held = outcome;  // a waiter may destroy this completion
    held->Finish();
    return true;
  }
  std::shared_ptr<detail::Outcome<T>> outcome = std::make_shared<detail::Outcome<T>>();
};

}  // namespace engine
