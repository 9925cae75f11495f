#pragma once
#include "tests/spoilt/damage.h"

namespace app {

// One life of a late player, who meets one round of damage after the other. Each time he has to be able to
// play a battle; at last he starts the game with nothing spoilt, and has all that he had reached. Where the
// damage is met at the start of the game, a new player meets it too.
using Trial = std::vector<Round>;

std::vector<Trial> Packed(const std::vector<Damage>& all, size_t rounds);  // so many in one trial

// Plays each trial in a process of its own, which may crash or hang. So make it before any game.
class Trials {
 public:
  explicit Trials(int32_t jobs = 1);

  // To each file that is served, and to what each command says to a player on an errand.
  std::vector<Damage> FindAllDamage(bool withSingleFields) const;
  std::vector<std::string> UnaskedCommands() const;  // on any errand

  // Tells of each as it ends: what went wrong, or nothing. One that fails is halved, and what has not reached
  // the game is tried again with less beside it, until it is alone.
  static constexpr const char* kNotArrived = "It has not reached the game.";
  using Listener = std::function<void(const Trial&, const std::string& failure)>;
  void Run(const std::vector<Trial>& all, const Listener& tell) const;

 private:
  int32_t jobs;
  engine::TemporaryFolder device;  // of the late player, who has joined a clan
  engine::Json progress;           // of his
};

}  // namespace app
