#pragma once

// What a player does who takes what is offered, buys what helps most for its price, and never pays or watches
// an ad. He asks the managers of the running game, as its buttons do.
namespace Tovaru::Game::SimplePlayer {

// The mine, the chests of locations, quests, the daily login, the passes' free track, the shop's gift.
void TakeWhatIsOffered();
// Heroes, cards, laboratories and the castle. Returns how many things he has bought.
int32_t Shop();
// With the battle's own currency.
void ShopInBattle();
// Groups of properties, heroes, slots, laboratories and locations that are open to him.
int32_t CountWhatIsOpen();

}  // namespace Tovaru::Game::SimplePlayer
