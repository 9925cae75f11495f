#pragma once
#include "foundation/base/callbacks.h"

namespace Tovaru {

inline AsyncResult NoAnswer() { return {0, {}}; }  // that of a lost connection

// After a lost connection, a time-out or an answer that makes no sense nobody knows what the server has done.
inline bool MayHaveWorked(const AsyncResult& failure) {
  const int64_t code = failure.ErrorCodeOrDefault();
  return !failure.Success() && (code <= 0 || (code >= 500 && code < 600));
}

// For callers to whom a no is a failure.
inline AsyncResult OnlyYes(const AsyncResultOf<bool>& answer, ErrorMessage atNo = {}) {
  return answer.Success() && !answer.Result ? AsyncResult(kLocalFailure, std::move(atNo))
                                            : AsyncResult(answer);
}

}  // namespace Tovaru
