#pragma once
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/navigation.h"

namespace Tovaru::Game {

class Navigation final : public INavigation {
 public:
  engine::Task<bool> Open(RoutKey rout, RoutArgs arguments, LoadingScreenKey loading) override;
  engine::Task<> WaitUntilLeft(RoutKey rout) override;
  engine::Task<> WaitForPage() override;
  RoutKey CurrentRout() const override;
  bool IsLoadingActive() const override { return router->IsLoadingActive(); }
  void SetUserControlState(bool isOn) override { router->SetUserControlState(isOn); }
  void SetDisableBackPressState(bool isDisabled) override { router->SetDisableBackPressState(isDisabled); }

 private:
  LazyInject<Managers::Router::IRouter> router;
};

}  // namespace Tovaru::Game
