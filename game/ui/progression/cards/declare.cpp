/*
 * Adds the five component types of the cards page to ComponentTypes, each under its class name,
 * which is the name they have to be looked up by.
 */
#include "game/ui/progression/cards/declare.h"

#include "engine/scene/templates.h"
#include "game/ui/progression/cards/cards_page.h"

namespace Tovaru::Game {

void DeclareCardsPage() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<CardViewItem>("CardViewItem");
  types.Add<CardsCollectionContainer>("CardsCollectionContainer");
  types.Add<EquippedCardsContainer>("EquippedCardsContainer");
  types.Add<CardsCanvas>("CardsCanvas");
  types.Add<CardsAdditionalCanvas>("CardsAdditionalCanvas");
}

}  // namespace Tovaru::Game
