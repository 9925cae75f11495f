#pragma once
#include "engine/program/program.h"

namespace app {

struct Options {
  engine::Program::Options program;
  // Saves and preferences. Empty: the user's own folder, or without a window a temporary one.
  std::string data;
  std::string server;      // empty: the local servers
  std::string link;        // the game is opened with it, as by a tap on a bonus link
  std::string script;      // steps to play, see engine/testing/driver.h
  std::string screenshot;  // where the last picture goes
  bool help = false;

  // Throws std::invalid_argument with a sentence for the player.
  static Options Parse(std::span<char* const> arguments);
  static const char* Help();
};

}  // namespace app
