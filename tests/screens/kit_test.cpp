/*
 * Shows the battle's loading screen; the task is let go, as nothing here waits for its end.
 */
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "tests/screens/sample.h"

using engine::The;

SCREEN(BattleLoading, "loading/battle") {
  using namespace Tovaru::Managers::Router;
  The<IRouter>().ShowLoadingScreen(LoadingScreenKeys::battle, true).Forget();
}
