#include "game/app/game_state.h"

namespace Tovaru::Game {

void GameState::Init() {
  const std::initializer_list<BaseState*> inOrder{
      &tutorial,    &quests, &shop,  &activities, &meta,   &cards,     &currencies, &mine,    &time,
      &player,      &clansVersus, &heroes, &slots, &chests, &offers, &goldBonus,  &hellMode, &newBoard};
  for (BaseState* state : inOrder) state->Init();
  offers += DI::Offer<ActivitiesState>(&activities);
  offers += DI::Offer<CurrenciesState>(&currencies);
  offers += DI::Offer<ShopState>(&shop);
  offers += DI::Offer<IGameState>(this);
}

}  // namespace Tovaru::Game
