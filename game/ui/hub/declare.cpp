/*
 * Registers the hub's component types by calling one declaring function per area. No type is named
 * here: DeclareHome and DeclareKeysScreens, for example, add their own to engine::ComponentTypes,
 * so a new area needs its own call below.
 */
#include "game/ui/hub/declare.h"

#include "game/ui/hub/bonuses/declare.h"
#include "game/ui/hub/chests/declare.h"
#include "game/ui/hub/debug/declare.h"
#include "game/ui/hub/example/declare.h"
#include "game/ui/hub/home/declare.h"
#include "game/ui/hub/keys/declare.h"
#include "game/ui/hub/mine/declare.h"
#include "game/ui/hub/modes/declare.h"
#include "game/ui/hub/skins/declare.h"
#include "game/ui/hub/track_rewards/track_reward_views.h"
#include "game/ui/hub/versus/declare.h"

namespace Tovaru::Game {

void DeclareHub() {
  DeclareChestScreens();
  DeclareBonusScreens();
  DeclareDebugScreens();
  DeclareExample();
  DeclareHome();
  DeclareKeysScreens();
  DeclareMine();
  DeclareModes();
  DeclareSkinViews();
  DeclareTrackRewardViews();
  DeclareVersusViews();
}

}  // namespace Tovaru::Game
