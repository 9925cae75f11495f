#pragma once
#include <sys/types.h>

#include "engine/core/context.h"

namespace engine {

// Starts other programs, and this one anew. Arguments are handed over as they are; no shell reads them.
class Processes {
 public:
  virtual ~Processes() = default;

  // False when there is no such program.
  virtual bool Start(std::vector<std::string> arguments);
  // Until the game has a window and allows it, starts are only remembered: tests open no browsers.
  void Allow(bool on) { allowed = on; }
  const std::vector<std::vector<std::string>>& Started() const { return started; }

  // Ends the game after this frame, as if the player had left, and starts it again.
  void RestartGame();
  bool WantsRestart() const { return restart; }
  // For main, when the game has ended and wants a restart. Returns only when that fails.
  static void RunAgain(char** arguments);

  // Ends the game over something that it cannot show the player; main says the sentence.
  void GiveUp(std::string sentence);
  const std::string& Failure() const { return failure; }  // "" without one

 private:
  std::vector<std::vector<std::string>> started;
  std::vector<pid_t> children;
  std::string failure;
  bool allowed = false;
  bool restart = false;
};

}  // namespace engine
