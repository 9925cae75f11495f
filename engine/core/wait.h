#pragma once
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace engine {

// What a coroutine can wait for. Each wait lasts at least until the next frame, and takes a token that calls
// it off: the wait then throws Cancelled at its next turn.
//
//   co_await NextFrame();
//   co_await Delay(0.5f, token);
//   co_await Until([view] { return !view || view->IsReady(); });
//
namespace detail {

enum class Turn : int32_t { Work, FixedStep, EndOfFrame };

class [[nodiscard]] FrameWait {
 public:
  FrameWait(Turn turn, CancelToken token) : turn(turn), token(std::move(token)) {}
  FrameWait(FrameWait&&) = default;
  virtual ~FrameWait() { Leave(); }

  bool await_ready() const {
    token.ThrowIfCancelled();
    return false;
  }
  void await_suspend(std::coroutine_handle<> waiting);
  void await_resume() const {
    if (failure) std::rethrow_exception(failure);
  }

 protected:
  virtual bool IsOver() { return true; }  // asked once per turn

 private:
  friend class FrameWaits;
  void Leave();
  Turn turn;
  CancelToken token;
  std::exception_ptr failure;
  std::coroutine_handle<> coroutine;
  int64_t began = 0;
  size_t index = 0;
  class FrameWaits* list = nullptr;
};

// All coroutines that wait for a frame, in the order in which their waits began.
class FrameWaits {
 public:
  FrameWaits();
  void Add(FrameWait& wait, Turn turn);
  void Remove(FrameWait& wait);

 private:
  void Run(Turn turn);
  std::vector<FrameWait*> lists[3];
  Bag bag;
};

class FramesWait final : public FrameWait {
 public:
  FramesWait(int frames, CancelToken token) : FrameWait(Turn::Work, std::move(token)), left(frames) {}

 private:
  bool IsOver() override { return --left <= 0; }
  int left;
};

class DelayWait final : public FrameWait {
 public:
  DelayWait(float seconds, bool scaled, CancelToken token)
      : FrameWait(Turn::Work, std::move(token)), left(seconds), scaled(scaled) {}

 private:
  bool IsOver() override;
  double left;
  bool scaled;
};

class UntilWait final : public FrameWait {
 public:
  UntilWait(std::function<bool()> condition, CancelToken token)
      : FrameWait(Turn::Work, std::move(token)), condition(std::move(condition)) {}

 private:
  bool IsOver() override { return condition(); }
  std::function<bool()> condition;
};

}  // namespace detail

inline auto NextFrame(CancelToken token = {}) { return detail::FramesWait(1, std::move(token)); }
inline auto Frames(int count, CancelToken token = {}) { return detail::FramesWait(count, std::move(token)); }
inline auto NextFixedStep(CancelToken token = {}) {
  return detail::FrameWait(detail::Turn::FixedStep, std::move(token));
}
// Layout is finished then; what is changed here is laid out again before it is drawn.
inline auto EndOfFrame(CancelToken token = {}) {
  return detail::FrameWait(detail::Turn::EndOfFrame, std::move(token));
}
inline auto Delay(float seconds, CancelToken token = {}) {
  return detail::DelayWait(seconds, true, std::move(token));
}
inline auto DelayUnscaled(float seconds, CancelToken token = {}) {
  return detail::DelayWait(seconds, false, std::move(token));
}
// The condition is asked once per frame, from the next frame on.
inline auto Until(std::function<bool()> condition, CancelToken token = {}) {
  return detail::UntilWait(std::move(condition), std::move(token));
}

// Ends with the last task, or with the first failure.
Task<> All(std::vector<Task<>> tasks);

// Ends with the first one; the others go on.
Task<size_t> Any(std::vector<Task<>> tasks);

// Waits for the task, but gives up when the token is cancelled. The task itself goes on.
template <class T>
Task<T> OrCancelled(Task<T> task, CancelToken token) {
  token.ThrowIfCancelled();
  while (!task.IsDone()) co_await NextFrame(token);
  co_return co_await task;
}

}  // namespace engine
