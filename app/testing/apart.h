#pragma once
#include <deque>

#include "engine/data/json.h"

namespace app {

// Work for a process of its own, as it may crash, hang or eat all memory.
struct Work {
  std::function<engine::Json()> run;
  std::function<void(const std::string& failure, const engine::Json& result)> ended;
  size_t rounds = 1;  // so many times it gets a round's time
};

// Until all have ended, which may have brought more. Call it before any game.
void RunApart(int32_t jobs, std::deque<Work>& waiting);

}  // namespace app
