#pragma once
#include "engine/core/context.h"

namespace engine {

// A desktop cannot shake; what it was asked for is remembered.
class Vibrator {
 public:
  virtual ~Vibrator() = default;
  virtual bool IsThere() const { return isThere; }
  void Vibrate(int64_t milliseconds) { Vibrate({0, milliseconds}); }
  // Waits and vibrates in turn, then starts over at the given entry, or ends with -1.
  virtual void Vibrate(std::vector<int64_t> pattern, int32_t repeatFrom = -1) {
    asked.push_back({std::move(pattern), repeatFrom});
  }
  virtual void Cancel() { asked.push_back({}); }

  struct Pattern {
    std::vector<int64_t> milliseconds;  // empty: everything stopped
    int32_t repeatFrom = -1;
    friend bool operator==(const Pattern&, const Pattern&) = default;
  };
  const std::vector<Pattern>& Asked() const { return asked; }
  void Remove() { isThere = false; }

 private:
  std::vector<Pattern> asked;
  bool isThere = true;
};

}  // namespace engine
