/*
 * Resumes waiting coroutines at fixed points of the loop's frame. Awaiting a wait enters a pointer
 * to it in the list of its turn; the walk over that list then asks whether it is over, takes it
 * out and resumes its coroutine. The lists own nothing, so a wait that is destroyed early has to
 * leave its list first. All and Any build on this with watchers that report to one shared
 * completion.
 */
#include "engine/core/wait.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {
namespace detail {

void FrameWait::await_suspend(std::coroutine_handle<> waiting) {
  coroutine = waiting;
  The<FrameWaits>().Add(*this, turn);
}

// The list is null for a wait that was never awaited or has already had its turn.
void FrameWait::Leave() {
  if (list) list->Remove(*this);
}

FrameWaits::FrameWaits() {
  Loop& loop = The<Loop>();
  bag += loop.On(Phase::Work, [this] { Run(Turn::Work); });
  bag += loop.On(Phase::FixedStep, [this] { Run(Turn::FixedStep); });
  bag += loop.On(Phase::EndOfFrame, [this] { Run(Turn::EndOfFrame); });
}

void FrameWaits::Add(FrameWait& wait, Turn turn) {
  wait.list = this;
  // The wait for the end of this very frame, or for its next fixed step, may end within it.
  wait.began = turn == Turn::Work ? The<Clock>().Frame() : -1;
  wait.index = lists[size_t(turn)].size();
  lists[size_t(turn)].push_back(&wait);
}

void FrameWaits::Remove(FrameWait& wait) {
  // Erasing here would shift the waits behind it, and their indices and a walk in progress would
  // point at the wrong ones.
  lists[size_t(wait.turn)][wait.index] = nullptr;  // the gap is closed after the next walk
  wait.list = nullptr;
}

void FrameWaits::Run(Turn turn) {
  auto& list = lists[size_t(turn)];
  const int64_t frame = The<Clock>().Frame();
  const size_t count = list.size();  // what begins during the walk has its turn next time
  for (size_t i = 0; i < count; ++i) {
    FrameWait* wait = list[i];
    if (!wait || wait->began == frame) continue;
    try {
      if (wait->token.IsCancelled()) throw Cancelled();
      if (!wait->IsOver()) continue;
    } catch (...) {
      wait = list[i];  // the condition may have dropped its own coroutine
      if (!wait) continue;
      // Cancellation and a throwing condition both end the wait; await_resume throws the failure
      // on inside the coroutine.
      wait->failure = std::current_exception();
    }
    if (!list[i]) continue;
    auto coroutine = wait->coroutine;
    // Resuming may destroy the wait, so the handle is copied and the wait taken out beforehand.
    Remove(*wait);
    coroutine.resume();
  }
  size_t kept = 0;
  // Closes the gaps in order, including waits added during the walk, and renews each index to
  // match.
  for (FrameWait* wait : list) {
    if (!wait) continue;
    wait->index = kept;
    list[kept++] = wait;
  }
  list.resize(kept);
}

bool DelayWait::IsOver() {
  Clock& clock = The<Clock>();
  left -= scaled ? clock.Delta() : clock.UnscaledDelta();
  // The tolerance keeps a tiny remainder of rounding from costing one more frame.
  return left <= 1e-6;
}

}  // namespace detail

namespace {

Task<> Watch(Task<> task, size_t index, std::shared_ptr<size_t> left, Completion<size_t> first) {
  try {
    co_await task;
  } catch (...) {
    if (!first.Fail(std::current_exception())) detail::LogUnawaited(std::current_exception());
    co_return;
  }
  // All shares one count, so the last success completes it; Any gives each watcher its own count
  // of 1.
  if (--*left == 0) first.Complete(index);
}

}  // namespace

Task<> All(std::vector<Task<>> tasks) {
  if (tasks.empty()) co_return;
  Completion<size_t> done;
  // Shared, as a failure can end All while other watchers still run.
  auto left = std::make_shared<size_t>(tasks.size());
  for (size_t i = 0; i < tasks.size(); ++i) Watch(tasks[i], i, left, done).Forget();
  co_await done;
}

Task<size_t> Any(std::vector<Task<>> tasks) {
  Completion<size_t> done;
  for (size_t i = 0; i < tasks.size(); ++i) Watch(tasks[i], i, std::make_shared<size_t>(1), done).Forget();
  co_return co_await done;
}

}  // namespace engine
