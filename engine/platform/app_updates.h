#pragma once
#include "engine/core/task.h"

namespace engine {

// Looks for newer versions of the game, and installs them. Here the newest one always runs already.
class AppUpdates {
 public:
  enum class Found : int32_t { Update, None, Failed };

  virtual ~AppUpdates() = default;

  virtual bool IsThere() const { return isThere; }  // without it nothing can be checked
  virtual Task<Found> Check() { return Task<Found>::Done(next); }
  virtual bool HasUpdates() const { return next == Found::Update; }
  virtual bool CanStart() const { return HasUpdates() && canStart; }
  virtual Task<std::string> Start();  // what went wrong, or ""

  // For tests and the debug screen.
  void FindNext(Found what, bool canBeStarted = true);
  void Remove() { isThere = false; }
  bool WasStarted() const { return started; }

 private:
  Found next = Found::None;
  bool isThere = true;
  bool canStart = true;
  bool started = false;
};

// Asks the player to rate the game, in the platform's own way. False when it has none: then open the store's
// page.
class AppReview {
 public:
  virtual ~AppReview() = default;
  virtual bool Ask() { return false; }
};

}  // namespace engine
