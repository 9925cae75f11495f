/*
 * Puts the game's INavigation on top of the framework's router. The loading query and the input
 * hold are passed straight to the injected router, whose Subscription goes to the caller
 * unchanged; this class keeps no other state.
 */
#pragma once
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/navigation.h"

namespace Tovaru::Game {

class Navigation final : public INavigation {
 public:
  using IsOffered = void;

  engine::Task<bool> Open(RoutKey rout, RoutArgs arguments, LoadingScreenKey loading) override;
  engine::Task<> WaitUntilLeft(RoutKey rout) override;
  engine::Task<> WaitForPage() override;
  engine::Task<> Visit(RoutKey rout, RoutArgs arguments) override;
  RoutKey CurrentRout() const override;
  bool IsLoadingActive() const override { return router->IsLoadingActive(); }
  bool IsUncovered() const override;
  engine::Subscription HoldInput() override { return router->HoldInput(); }

 private:
  LazyInject<Managers::Router::IRouter> router;
};

}  // namespace Tovaru::Game
