#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "tests/screens/sample.h"

SCREEN(BattleLoading, "loading/battle") {
  using namespace Tovaru::Managers::Router;
  Tovaru::DI::Need<IRouter>().ShowLoadingScreen(LoadingScreenKeys::battle, true).Forget();
}
