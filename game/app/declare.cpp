/*
 * Registers the game's types in one pass: the framework first, then the clans, the router and the
 * game's own modules through their Declare functions, and at last four single components, added by
 * hand to the engine's table of component types.
 */
#include "game/app/declare.h"

#include "clans/core/clans_feature.h"
#include "clans/events/events_core.h"
#include "clans/events_ui/declare.h"
#include "clans/screens_ui/declare.h"
#include "engine/scene/templates.h"
#include "framework/app/declare.h"
#include "framework/router/router.h"
#include "game/app/app_controller.h"
#include "game/app/debug_controller.h"
#include "game/app/loading_views.h"
#include "game/battle/combat/declare.h"
#include "game/battle/ecs/declare.h"
#include "game/battle/flow/declare.h"
#include "game/battle/ui/declare.h"
#include "game/battle/view/declare.h"
#include "game/bonuses/declare.h"
#include "game/meta/declare.h"
#include "game/quests/declare.h"
#include "game/ui/hub/declare.h"
#include "game/ui/kit/declare.h"
#include "game/ui/kit/framework_rewards/declare.h"
#include "game/ui/progression/declare.h"
#include "game/ui/shop/declare.h"
#include "game/ui/tutorial/declare.h"

namespace Tovaru::Game {

void DeclareGame() {
  GameCore::DeclareFramework();
  Clans::DeclareClansCore();
  Clans::DeclareClanEvents();
  Clans::DeclareClanScreens();
  Clans::DeclareClanEventScreens();
  Managers::Router::DeclareRouter();
  DeclareBattleEcs();
  DeclareCombat();
  DeclareMeta();
  DeclareBonuses();
  DeclareBattleViews();
  DeclareBattleFlow();
  DeclareQuests();
  DeclareKit();
  DeclareBattleScreens();
  DeclareFrameworkRewardViews();
  DeclareHub();
  DeclareProgression();
  DeclareTutorial();
  DeclareShop();
  // The string is the name under which content knows the type, apart from the C++ name: a renamed
  // class can keep its old string, while a changed string leaves content that uses it without a
  // match.
  engine::The<engine::ComponentTypes>().Add<AppController>("AppController");
  engine::The<engine::ComponentTypes>().Add<LoadingProgressView>("LoadingProgressView");
  engine::The<engine::ComponentTypes>().Add<LoadingText>("LoadingText");
  engine::The<engine::ComponentTypes>().Add<DebugController>("DebugController");
}

}  // namespace Tovaru::Game
