#pragma once
#include <deque>

#include "tests/spoilt/errands.h"
#include "tests/spoilt/spoiling.h"

namespace app {

struct Damage {
  static constexpr const char* kFiles = "files";      // as a source: all that tune the game
  static constexpr const char* kAnswers = "answers";  // all commands

  std::string source;  // "wave_config.json", or the path of a command
  Spoiling spoiling;
  const Errand* errand = &RoundOfTheGame();  // on which the game meets it

  std::string Name() const { return source + " " + spoiling.Name(); }
  bool IsToFiles() const { return !source.starts_with('/') && source != kAnswers; }
};

// The game is played while its servers do this damage, all on one errand. It has to start and to let a battle
// be played: for a late player, before and after a restart, and for a new one.
using Trial = std::vector<Damage>;

// Each spoils up to so many fields in every source, of which one may hide another; with 0, one thing alone.
std::vector<Trial> Packed(const std::vector<Damage>& all, size_t fieldsOfOneSource);

// Plays each trial in a process of its own, which may crash or hang. So make it before any game.
class Trials {
 public:
  explicit Trials(int32_t jobs = 1);

  // To each file that is served, and to each command that an errand is seen to ask.
  std::vector<Damage> FindAllDamage(bool withSingleFields);
  std::set<std::string> unasked;  // the commands that are left over then

  // Tells of each as it ends: what went wrong, or nothing. The listener may add to those that wait.
  using Listener = std::function<void(const Trial&, const std::string& failure)>;
  void Run(std::deque<Trial>& waiting, const Listener& ended) const;

 private:
  int32_t jobs;
  engine::TemporaryFolder device;  // of the late player, who has joined a clan
};

}  // namespace app
