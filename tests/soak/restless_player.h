#pragma once
#include "engine/core/random.h"
#include "tests/soak/scripted_game.h"

namespace app {

// Taps whatever can be tapped, and most of all what he has tapped least or what has led him to such things.
// He only looks at the game; all that he does to it is a line of its script.
class RestlessPlayer {
 public:
  // How the script notes what he has come across.
  static constexpr std::string_view kSees = "# sees ", kSteps = "# steps ";

  RestlessPlayer(ScriptedGame& game, uint64_t seed) : game(game), random(seed), nextSample(seed) {}
  static std::string KindOf(uint64_t seed);  // the player that he begins as

  void Play(int32_t count);  // so many steps at least, with a way home now and then
  void TakeStep();
  void GoHome();     // throws when that takes over 30 seconds
  bool OpenStore();  // its window, with something for real money; false when he loses his way
  void Pay();
  bool TapOneOf(std::initializer_list<std::string_view> ends);  // of the paths of what can be tapped
  void KeepOutOfDebugMode() { knowsDebugCode = false; }

 private:
  struct Memory {
    int32_t taps = 0;
    float promise = 1;  // of something new behind it, from 0 to 1
  };
  struct Control {
    engine::Object* object = nullptr;
    std::string path;
    engine::Vec2 point;  // once it is aimed at
  };
  using Liking = std::function<float(const Control&)>;

  void Do(const std::string& line);
  void Pause();
  bool Tap(const Liking& liking);
  void TapSomethingNew();
  std::optional<Control> Choose(const Liking& liking);
  void Look(engine::Object& object, std::string& path, std::vector<Control>& controls);
  void Write();
  void Upset();
  void ChangeServers();
  void LetServersAnswer();
  void FightToTheEnd();
  void OpenSample();
  std::string AnyPoint();
  template <class T>
  T OneOf(std::initializer_list<T> choices) {
    return choices.begin()[random.Range(0, int32_t(choices.size()))];
  }

  ScriptedGame& game;
  engine::Random random;
  std::unordered_map<std::string, Memory> memories;  // by path
  std::vector<Memory*> trail;                        // the latest taps
  std::set<std::string> screens;
  int32_t steps = 0, stepsOfServers = 0;
  size_t nextSample;
  bool areServersWell = true, knowsDebugCode = true;
};

}  // namespace app
