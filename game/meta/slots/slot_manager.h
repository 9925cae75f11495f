#pragma once

namespace Tovaru::Game {

// It has its turn in the start, and nothing to do yet.
struct SlotManager {};

}  // namespace Tovaru::Game
