#pragma once
#include "framework/alerts/alert_controller.h"
#include "framework/router/loading_screens.h"
#include "framework/router/rout_container.h"
#include "framework/ui/panels/core_panel.h"

namespace app {

template <class... Kind>
bool IsOneOf(const engine::Component& component) {
  return (dynamic_cast<const Kind*>(&component) || ...);
}

// What the topmost object of a screen has. A new kind of screen adds its base class here.
inline bool MakesAScreen(const engine::Component& component) {
  return IsOneOf<Tovaru::Managers::Router::RoutContainer,           //
                 Tovaru::Managers::Router::LoadingScreenContainer,  //
                 Tovaru::GameCore::Features::Screens::Fragment,     //
                 Tovaru::GameCore::Features::Screens::CorePanel,    //
                 Tovaru::GameCore::Features::Alerts::AlertController>(component);
}

}  // namespace app
