#pragma once
#include "engine/core/wait.h"

namespace engine {

// A coroutine that belongs to a component and ends with it:
//
//   Routine Blink() {
//     while (true) {
//       co_await Delay(0.5f);
//       lamp->Toggle();
//     }
//   }
//   StartRoutine(Blink());
//
// It does nothing until it is started, may be a member function, and can await everything that a task can,
// other routines included. Work that must survive its component is a Task instead.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  Routine() = default;
  Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(frame, other.frame);
    return *this;
  }
  ~Routine() {
    if (frame) frame.destroy();
  }

  // Awaiting a routine runs it as a part of the awaiting one.
  struct Nested {
    Frame frame;
    bool await_ready() const { return !frame; }
    std::coroutine_handle<> await_suspend(Frame outer);
    void await_resume() const;
  };
  Nested operator co_await() const { return {frame}; }

 private:
  friend class RoutineSet;
  explicit Routine(Frame frame) : frame(frame) {}
  Frame frame;
};

// The routines of one owner.
class RoutineSet {
 public:
  RoutineSet() = default;
  RoutineSet(const RoutineSet&) = delete;
  ~RoutineSet() { Stop(); }
  void Start(Routine routine);
  // Ends them all. One that is running just now goes on to its next wait.
  void Stop();
  bool IsEmpty() const { return running.empty(); }

 private:
  friend struct Routine::promise_type;
  void Finished(Routine::Frame frame);
  std::vector<Routine::Frame> running;
};

struct Routine::promise_type {
  RoutineSet* owner = nullptr;  // of the outermost one
  Frame outer;                  // the routine that awaits this one
  Frame outermost;
  std::exception_ptr error;
  // Of the outermost one only:
  bool awake = false;
  bool stopped = false;

  Routine get_return_object() { return Routine(outermost = Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  struct Finish {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Frame frame) noexcept;
    void await_resume() noexcept {}
  };
  Finish final_suspend() noexcept { return {}; }

  // Notes around every wait whether the routine sleeps, so that it can be stopped from inside itself.
  template <class Awaiter>
  struct Watched {
    Awaiter awaiter;
    Frame outermost;
    bool await_ready() { return awaiter.await_ready(); }
    auto await_suspend(Frame frame) {
      if (outermost.promise().stopped) {
        outermost.destroy();  // with it this very wait: nothing of it may be touched any more
        return;
      }
      outermost.promise().awake = false;
      awaiter.await_suspend(std::coroutine_handle<>(frame));
    }
    decltype(auto) await_resume() {
      outermost.promise().awake = true;
      return awaiter.await_resume();
    }
  };
  template <class T>
  auto await_transform(T&& awaited) {
    if constexpr (std::is_same_v<std::remove_cvref_t<T>, Routine>) {
      return awaited.operator co_await();
    } else if constexpr (requires { awaited.operator co_await(); }) {
      return Watched<decltype(awaited.operator co_await())>{awaited.operator co_await(), outermost};
    } else {
      return Watched<std::remove_cvref_t<T>>{std::forward<T>(awaited), outermost};
    }
  }
};

}  // namespace engine
