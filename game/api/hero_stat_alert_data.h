#pragma once
#include <string>

namespace Tovaru::Game {

// What the screen that shows one hero is opened with.
struct HeroStatAlertData {
  std::string heroId;
};

}  // namespace Tovaru::Game
