#include "game/app/declare.h"

#include "engine/scene/templates.h"
#include "framework/app/declare.h"
#include "framework/router/router.h"
#include "game/app/app_controller.h"
#include "game/battle/combat/register.h"
#include "game/battle/ecs/register.h"
#include "game/battle/view/register.h"
#include "game/hub/declare.h"

namespace Tovaru::Game {

void DeclareGame() {
  GameCore::DeclareFramework();
  Managers::Router::DeclareRouter();
  RegisterBattleEcs();
  RegisterCombat();
  RegisterHeadlessViews();
  DeclareHub();
  engine::The<engine::ComponentTypes>().Add<AppController>("AppController");
}

}  // namespace Tovaru::Game
