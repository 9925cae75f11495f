#pragma once
#include "tests/exchanges/trial.h"

namespace app {

// What waits for a player whose game is closed, killed in each moment of its start, started elsewhere, or
// held up by a question.
class Absence final : public Attempts {
 public:
  Absence(const Plan& plan, std::deque<Work>& waiting);

 private:
  void Leave();
  void GoOn(const std::string& path);

  const Plan& plan;
  const std::string folder;
  const engine::TemporaryFolder device;
  engine::Json begun;
};

}  // namespace app
