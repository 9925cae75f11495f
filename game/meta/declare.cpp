/*
 * Gathers the Declare functions of the separate meta features behind DeclareMeta, which calls each
 * of them once, in the order listed, so that a caller needs to know only this one.
 */
#include "game/meta/declare.h"

#include "game/meta/battle_bonuses/bonus_config.h"
#include "game/meta/offers/offer_triggers.h"
#include "game/meta/open_actions/declare.h"
#include "game/meta/rewards/framework_rewards.h"
#include "game/meta/skins/declare.h"
#include "game/meta/tutorial/tutorial_config.h"
#include "game/meta/upgrades/declare.h"
#include "game/meta/view_config/declare.h"

namespace Tovaru::Game {

void DeclareMeta() {
  DeclareUpgrades();
  DeclareOpenActions();
  DeclareGameRewards();
  DeclareOfferTriggers();
  DeclareSkins();
  DeclareBattleBonuses();
  DeclareTutorialConfig();
  DeclareViewConfig();
}

}  // namespace Tovaru::Game
