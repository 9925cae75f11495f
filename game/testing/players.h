#pragma once
#include "engine/data/json.h"

namespace Tovaru::Game {

// The players that tests begin with. What they have saved stands in game/testing/players/, where each topic
// has a file of its own for its share:
//
//   late/mine.json   { "game": { "mne": { ... } }, "features": { ... } }
//
// Objects are merged, all else is replaced. A late player builds on one who is past the tutorial.
enum class TestPlayer : int32_t {
  New,  // has saved nothing, and stands in the tutorial
  PastTutorial,
  Late,
  Fresh  // has saved nothing either, but is spared the tutorial
};

constexpr int64_t kTestStartTime = 1'740'992'400;  // when they begin to play: Monday, 3 March 2025, 9:00 UTC

engine::Json SavedBy(TestPlayer player);  // with the two members above

}  // namespace Tovaru::Game
