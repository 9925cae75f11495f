#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"

namespace Tovaru {

inline AsyncResult Refusal(ErrorMessage message = {}) { return {kLocalFailure, std::move(message)}; }

// Waits for something that answers through callbacks:
//   co_await Awaited([&](Block<> done, FailBlock failed) { game.ShowAds(done, failed); });
inline engine::Task<AsyncResult> Awaited(const std::function<void(Block<> done, FailBlock failed)>& start) {
  engine::Completion<AsyncResult> answer;
  start([answer]() mutable { answer.Complete(); },
        [answer](int64_t code, const ErrorMessage& message) mutable { answer.Complete(code, message); });
  return answer.Wait();
}

}  // namespace Tovaru
