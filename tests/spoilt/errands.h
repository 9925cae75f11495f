#pragma once
#include "app/testing/played_game.h"

namespace app {

// A late player and member of a clan, who does not mind when something cannot be done.
class Tourist {
 public:
  explicit Tourist(PlayedGame& game) : game(game) {}

  engine::Driver* operator->() const { return &*game.driver; }
  void Linger(double seconds = 1) const { game.driver->Skip(seconds); }
  void Try(const std::function<void()>& step) const;
  bool Tap(const std::string& name) const;  // whether it could be tapped
  template <class T>
  void Await(const engine::Task<T>& task) const {
    game.driver->WaitUntil([&] { return task.IsDone(); }, "the end of a request", 60);
    Linger(0.5);
  }

  // These must always be possible. They throw.
  void AwaitStart() const;
  void Restart() const;
  void GoHome() const;
  void PlayBattle() const;  // a while of one, from the home page to the home page

  void WatchBattle() const;  // one that has been started

  PlayedGame& game;
};

// Something to do in the game, for which it reads its files or asks its servers.
struct Errand {
  const char* name;
  void (*run)(const Tourist&);  // it begins at home
};

std::span<const Errand> AllErrands();
const Errand& ErrandNamed(std::string_view name);
const Errand& RoundOfTheGame();  // all that files tune

}  // namespace app
