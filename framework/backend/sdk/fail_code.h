#pragma once
#include "engine/data/fields.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::PELX {

// Servers and the network fail with codes of their own.
enum class FailCode : int32_t {
  Common = -1,
  NotInitializedProperly = 1,
  ApiKeyNotProvided = 2,
  ConfigurationNotProvided = 3,
  NetworkRequest = 4,
  FailedPurchase = 8,
  ProcessingArchive = 10,
  Unzipping = 11,
  EmptyPendingQuery = 12,
  IncorrectPendingCode = 13,
  NotSaved = 14,
};
inline engine::NameTable<FailCode> EnumNames(FailCode) {
  using enum FailCode;
  return {{"Common", Common},
          {"NotInitializedProperly", NotInitializedProperly},
          {"ApiKeyNotProvided", ApiKeyNotProvided},
          {"ConfigurationNotProvided", ConfigurationNotProvided},
          {"NetworkRequest", NetworkRequest},
          {"FailedPurchase", FailedPurchase},
          {"ProcessingArchive", ProcessingArchive},
          {"Unzipping", Unzipping},
          {"EmptyPendingQuery", EmptyPendingQuery},
          {"IncorrectPendingCode", IncorrectPendingCode},
          {"NotSaved", NotSaved}};
}

template <class Result = AsyncResult>
Result Failure(FailCode code, ErrorMessage message) {
  return Result(int64_t(code), std::move(message));
}

template <class Result = AsyncResult>
Result NotStarted(FailCode code = FailCode::Common) {
  return Failure<Result>(code, "PELX is not started yet. Call Start() before any other PELX calls.");
}

}  // namespace Tovaru::PELX
