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
  void SetUserControlState(bool isOn) override { router->SetUserControlState(isOn); }
  void SetDisableBackPressState(bool isDisabled) override { router->SetDisableBackPressState(isDisabled); }

 private:
  LazyInject<Managers::Router::IRouter> router;
  int32_t visits = 0;  // under way
};

}  // namespace Tovaru::Game
