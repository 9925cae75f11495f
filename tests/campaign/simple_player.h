#pragma once
#include <set>

#include "app/testing/played_game.h"

// What a player does who takes what is offered, buys what helps most for its price, and never pays or watches
// an ad. He asks the managers of the running game, as its buttons do.
namespace Tovaru::Game::SimplePlayer {

// Never painted, not even while it loads. The content may be empty: the game's own.
app::PlayedGame::Options GameFor(const std::string& content, uint64_t seed = 1);

void GoHome(app::PlayedGame& game);  // past whatever has opened by itself

// The mine, the chests of locations, quests, the daily login, the passes' free track, the shop's gifts, the
// roulette's first spin.
void TakeWhatIsOffered();
void TakeFreeLevels();  // which laboratories have brought
// Chests, heroes, cards, laboratories and the castle. Returns how many things he has bought.
int32_t Shop();
bool CanBuySomething();  // for gold, just now
// As if he had bought every level up to that price, but for a share of the properties that are worth little
// to him.
void RaiseProperties(double dearest, double neglected = 0);
void RaiseHeroes(int32_t count, int32_t level);  // any of them
void ShopInBattle();                             // with its own currency
void TapLoot();                                  // what lies on the field
struct Pace {
  int32_t framesASecond = 20;  // a slow machine's
  bool hurries = true;         // at double speed while he has time for it
  double patience = app::kHour;
  std::function<void()> eachSecond;  // instead of shopping and tapping loot
  std::function<void(double seconds)> eachFrame;
};
// The running battle, to its result or to the end of his patience. Returns its seconds.
double PlayBattle(app::PlayedGame& game, const Pace& pace = {});
// Locations and modes, heroes, cards, slots, laboratories, and the castle's groups level by level.
std::set<std::string> WhatIsOpen();

}  // namespace Tovaru::Game::SimplePlayer
