#pragma once

namespace engine {

// What a wait throws when it was called off. Nobody logs it.
struct Cancelled : std::exception {
  const char* what() const noexcept override { return "Cancelled"; }
};

// Asked by waits and long work whether to stop. The default token is never cancelled.
class CancelToken {
 public:
  CancelToken() = default;
  bool IsCancelled() const { return state && *state; }
  void ThrowIfCancelled() const {
    if (IsCancelled()) throw Cancelled();
  }

 private:
  friend class CancelSource;
  explicit CancelToken(std::shared_ptr<bool> state) : state(std::move(state)) {}
  std::shared_ptr<bool> state;
};

// Hands out tokens. After a Cancel, the next token is a fresh one; those handed out before stay cancelled.
class CancelSource {
 public:
  CancelSource() = default;
  CancelSource(CancelSource&&) = default;
  CancelSource& operator=(CancelSource&& other) {
    if (this != &other) Cancel();
    state = std::move(other.state);
    return *this;
  }
  ~CancelSource() { Cancel(); }

  CancelToken Token() {
    if (!state) state = std::make_shared<bool>(false);
    return CancelToken(state);
  }
  void Cancel() {
    if (state) *std::exchange(state, nullptr) = true;
  }

 private:
  std::shared_ptr<bool> state;
};

}  // namespace engine
