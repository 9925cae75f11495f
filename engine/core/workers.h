#pragma once
#include "engine/core/wait.h"

namespace engine {

// Threads for work that touches nothing of the game: parsing, decoding, poses of skeletons.
class Workers {
 public:
  Workers();
  ~Workers();

  void Post(std::function<void()> job);
  // Calls job(0) to job(count - 1) on all threads and returns when all are done. The first exception is
  // thrown on.
  void ForEach(size_t count, const std::function<void(size_t)>& job);
  // Returns once nothing is queued or running.
  void Finish();

 private:
  struct Shared;
  std::unique_ptr<Shared> shared;
};

namespace detail {
// Waits for a flag that a worker sets. Headless runs hold the frame for it, so that they repeat.
Task<> WorkDone(std::shared_ptr<std::atomic<bool>> done);
}  // namespace detail

// Runs a function on a worker and continues on the main thread with its result:
//   Json tree = co_await OnWorker([text = std::move(text)] { return Json::Parse(text); });
template <class Function>
Task<std::invoke_result_t<Function>> OnWorker(Function function) {
  using Result = std::invoke_result_t<Function>;
  struct Slot {
    std::conditional_t<std::is_void_v<Result>, std::monostate, std::optional<Result>> value;
    std::exception_ptr error;
  };
  auto slot = std::make_shared<Slot>();
  auto done = std::make_shared<std::atomic<bool>>(false);
  The<Workers>().Post([slot, done, function = std::move(function)]() mutable {
    try {
      if constexpr (std::is_void_v<Result>) {
        function();
      } else {
        slot->value.emplace(function());
      }
    } catch (...) {
      slot->error = std::current_exception();
    }
    *done = true;
  });
  co_await detail::WorkDone(done);
  if (slot->error) std::rethrow_exception(slot->error);
  if constexpr (!std::is_void_v<Result>) co_return std::move(*slot->value);
}

}  // namespace engine
