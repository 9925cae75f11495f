#pragma once
#include <fstream>
#include <set>

#include "app/testing/played_game.h"

namespace app {

// A game to which nothing happens but the lines of a script, so that the same lines repeat it:
//
//   begin PLAYER SEED         new, middling, late, member (of a clan) or warrior (in its war)
//   tap X Y | hold X Y SECONDS | drag X Y X Y | wheel X Y NOTCHES | key NAME | write "TEXT"
//   wait SECONDS | away SECONDS | restart SECONDS | resize WIDTH HEIGHT | language CODE
//   servers well | slow | down | broken | refusing      slow ones answer when they are told to:
//   answer NUMBER             of those that are held, counted from the oldest
//   open SAMPLE               a screen, as its sample in tests/screens does
//   expect home | list | screenshot FILE
//
// Lines that begin with # are for people. A line throws when the game logs an error that was not provoked, or
// a balance is below 0.
class ScriptedGame {
 public:
  struct Options {
    std::string script;        // the file that gets each line before it is played
    std::string data;          // with the progress of an earlier game, which goes on an hour later
    bool hasPictures = false;  // for screenshots; they take long to make
    std::function<void()> beforeStart;
  };
  explicit ScriptedGame(Options options);

  void Play(const std::string& line);
  engine::Driver& Driver() { return *game->driver; }
  double Seconds() const { return seconds; }  // of all frames
  int32_t Restarts() const { return restarts; }
  bool WaitsForServers() const { return waitsForServers; }  // after days without them it does not start
  bool IsAtHome();
  static bool IsInTutorial();

 private:
  void Run(const std::string& step, std::istream& words);
  void Begin(const std::string& player, uint64_t seed);
  void JoinClan(bool isAtWar, bool isOpen);  // an old clan, or else his own
  void Open(const std::string& sample);
  void Prepare();
  void Judge(const std::string& error);
  void Restart(double secondsAway);
  void SetServers();
  void Touch(engine::Vec2 from, engine::Vec2 to, float length);
  void Wait(float length);
  void Frame(float length);
  void ExpectHome();
  void Check() const;

  const Options options;
  std::ofstream script;
  std::string servers = "well";
  std::function<void()> otherGame;  // of the latest sample that needs one, from then on
  bool hasBeenCutOff = false, waitsForServers = false;
  bool isHasty = false;  // this step does not wait for the screen that is opening
  double seconds = 0;
  int32_t restarts = 0;
  std::vector<std::string> errors;
  engine::Subscription listening;
  std::optional<PlayedGame> game;
};

}  // namespace app
