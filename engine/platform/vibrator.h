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
    Remember({std::move(pattern), repeatFrom});
  }
  virtual void Cancel() { Remember({}); }

  struct Pattern {
    std::vector<int64_t> milliseconds;  // empty: everything stopped
    int32_t repeatFrom = -1;
    friend bool operator==(const Pattern&, const Pattern&) = default;
  };
  const std::vector<Pattern>& Asked() const { return asked; }
  void Remove() { isThere = false; }

 private:
  void Remember(Pattern pattern) {
    static constexpr size_t kMost = 100;  // a battle asks at every hit on the castle
    if (asked.size() == kMost) asked.erase(asked.begin());
    asked.push_back(std::move(pattern));
  }

  std::vector<Pattern> asked;
  bool isThere = true;
};

}  // namespace engine
