#pragma once

namespace Tovaru {

// A callback. Who takes one for success and one for failure calls exactly one of them, once. An unset one is
// simply not called: always call them through SafeInvoke.
template <class... T>
using Block = std::function<void(T...)>;

using ErrorMessage = std::optional<std::string>;
using FailBlock = std::function<void(int64_t errorCode, const ErrorMessage& errorMessage)>;

// A failure found here rather than reported by a server, the network or a service of the device.
constexpr int64_t kLocalFailure = -1;

// The result of an awaited operation. A failure has a code, which may be 0: a lost connection has no other.
struct AsyncResult {
  std::optional<int64_t> ErrorCode;
  Tovaru::ErrorMessage ErrorMessage;

  AsyncResult() = default;
  AsyncResult(int64_t code, Tovaru::ErrorMessage message)
      : ErrorCode(code), ErrorMessage(std::move(message)) {}
  bool Success() const { return !ErrorCode; }
  int64_t ErrorCodeOrDefault() const { return ErrorCode.value_or(0); }
};

template <class T>
struct AsyncResultOf : AsyncResult {
  T Result{};

  AsyncResultOf() = default;
  AsyncResultOf(T result) : Result(std::move(result)) {}
  AsyncResultOf(int64_t code, Tovaru::ErrorMessage message) : AsyncResult(code, std::move(message)) {}
};

namespace DelegateUtils {

template <class... T, class... Args>
auto SafeInvoke(const std::function<void(T...)>& callback, Args&&... args)
    -> decltype(callback(std::forward<Args>(args)...)) {
  if (callback) callback(std::forward<Args>(args)...);
}
inline void SafeInvoke(const FailBlock& callback) { SafeInvoke(callback, kLocalFailure, ErrorMessage()); }
inline void SafeInvoke(const FailBlock& callback, const AsyncResult& result) {
  SafeInvoke(callback, result.ErrorCodeOrDefault(), result.ErrorMessage);
}

}  // namespace DelegateUtils

// The item of event streams that carry no data.
struct Null {};

namespace CommonKeys {
constexpr const char* osName = "and";  // the platform code that servers know
}

}  // namespace Tovaru
