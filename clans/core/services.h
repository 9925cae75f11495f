#pragma once
#include "clans/core/results.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/time/time_module.h"

// What the core and its modules use of the framework, in short.

namespace Tovaru::Clans {

inline int64_t ActualTime() { return The<Chronometer::TimeModule>().ActualTime(); }
inline int64_t TotalTime() { return The<Chronometer::TimeModule>().TotalTime(); }

inline void SaveNow() {
  if (auto* saving = FindThe<GameCore::ISaving>()) saving->SaveNow();
}

// Of a request that the player need not hear of.
inline void LogFailure(std::string_view what, const AsyncResult& failure) {
  engine::LogInfo(
      engine::Format("{0}: {1}; {2}", what, failure.ErrorCodeOrDefault(), failure.ErrorMessage.value_or("")));
}

inline engine::Task<> PassOnThen(Outcome work, engine::Completion<AsyncResult> answer, Block<> next) {
  const AsyncResult result = co_await work;
  answer.Complete(result);
  if (result.Success()) next();
}

// Whoever waits for the work hears of its success first; `next` follows it then.
inline Outcome AfterItsCaller(Outcome work, Block<> next) {
  engine::Completion<AsyncResult> answer;
  PassOnThen(std::move(work), answer, std::move(next)).Forget();
  return answer.Wait();
}

}  // namespace Tovaru::Clans
