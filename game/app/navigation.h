#pragma once
#include "framework/router/rout_container.h"
#include "game/api/navigation.h"

namespace Tovaru::Game {

class Navigation final : public INavigation {
 public:
  engine::Task<bool> Open(RoutKey rout, RoutArgs arguments) override {
    co_return bool(co_await router->GoToAsync(std::move(rout), {}, false, std::move(arguments)));
  }

 private:
  LazyInject<Managers::Router::IRouter> router;
};

}  // namespace Tovaru::Game
