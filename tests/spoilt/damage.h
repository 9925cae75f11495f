#pragma once
#include "tests/spoilt/errands.h"
#include "tests/spoilt/spoiling.h"

namespace app {

struct Damage {
  static constexpr const char* kFiles = "files";      // as a source: all that tune the game
  static constexpr const char* kAnswers = "answers";  // all commands
  static inline const std::string kDevice = "device/";
  static inline const std::string kSave = kDevice + "save";  // the JSON within main.state

  std::string source;  // "wave_config.json", the path of a command, or "device/main.state"
  Spoiling spoiling;
  const Errand* errand = &RoundOfTheGame();  // on which the game meets it

  std::string Name() const { return source + " " + spoiling.Name(); }
  bool IsToDevice() const { return source.starts_with(kDevice); }
  bool IsToFiles() const { return !source.starts_with('/') && source != kAnswers && !IsToDevice(); }
};

using Round = std::vector<Damage>;  // of different sources, met on one errand

}  // namespace app
