/*
 * Runs the declaring functions of the shop's blocks, cards, pages, offer screens and roulette, so
 * that one call covers them all.
 */
#include "game/ui/shop/declare.h"

#include "game/ui/shop/blocks/declare.h"
#include "game/ui/shop/cards/declare.h"
#include "game/ui/shop/offers/declare.h"
#include "game/ui/shop/page/declare.h"
#include "game/ui/shop/roulette/declare.h"

namespace Tovaru::Game {

void DeclareShop() {
  DeclareShopBlocks();
  DeclareShopCards();
  DeclareShopPages();
  DeclareOfferScreens();
  DeclareRouletteScreen();
}

}  // namespace Tovaru::Game
