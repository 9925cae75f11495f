/*
 * Runs nested routines as one chain, passing control from frame to frame, while a set holds only
 * the outermost frames. The flags awake and stopped on the outermost frame decide who may destroy
 * it.
 */
#include "engine/scene/routine.h"

#include "engine/core/log.h"

namespace engine {

std::coroutine_handle<> Routine::Nested::await_suspend(Frame outer) {
  auto& promise = frame.promise();
  promise.outer = outer;
  promise.outermost = outer.promise().outermost;
  return frame;
}

void Routine::Nested::await_resume() const {
  if (frame && frame.promise().error) std::rethrow_exception(frame.promise().error);
}

std::coroutine_handle<> Routine::promise_type::Finish::await_suspend(Frame frame) noexcept {
  auto& promise = frame.promise();
  // An error stays in the inner frame until the outer one resumes and rethrows it.
  if (promise.outer) return promise.outer;
  if (promise.error) {
    try {
      std::rethrow_exception(promise.error);
    } catch (const Cancelled&) {
    } catch (...) {
      LogCaught("A routine failed");
    }
  }
  // A stopped routine has already left the list, and its owner may be gone.
  if (promise.owner && !promise.stopped) promise.owner->Finished(frame);
  frame.destroy();
  return std::noop_coroutine();
}

void RoutineSet::Start(Routine routine) {
  Routine::Frame frame = std::exchange(routine.frame, nullptr);
  if (!frame) return;
  frame.promise().owner = this;
  frame.promise().awake = true;
  // Listed before it runs, since it may finish inside resume and Finished must find it.
  running.push_back(frame);
  frame.resume();
}

void RoutineSet::Stop() {
  for (Routine::Frame frame : std::exchange(running, {})) {
    // An awake frame is still executing and cannot be destroyed here; its next wait does that.
    if (frame.promise().awake) {
      frame.promise().stopped = true;
    } else {
      frame.destroy();
    }
  }
}

void RoutineSet::Finished(Routine::Frame frame) { std::erase(running, frame); }

}  // namespace engine
