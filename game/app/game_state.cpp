#include "game/app/game_state.h"

namespace Tovaru::Game {

void GameState::Init() {
  const std::initializer_list<BaseState*> inOrder{
      &tutorial, &quests,      &shop,   &activities, &meta,   &cards,  &currencies, &mine,     &time,
      &player,   &clansVersus, &heroes, &slots,      &chests, &offers, &goldBonus,  &hellMode, &newBoard};
  for (BaseState* state : inOrder) state->Init();
  services += DI::Offer<ActivitiesState>(&activities);
  services += DI::Offer<CurrenciesState>(&currencies);
  services += DI::Offer<ShopState>(&shop);
  services += DI::Offer<IGameState>(this);
}

}  // namespace Tovaru::Game
