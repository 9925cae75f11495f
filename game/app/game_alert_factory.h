/*
 * Answers a request for an alert's controller from a table of view makers, which the constructor
 * fills.
 */
#pragma once
#include "framework/alerts/alerts_feature.h"
#include "game/meta/view_config/game_alerts_params.h"

namespace Tovaru::Game {

// Makes the views of the game's own alerts.
class GameAlertControllerFactory final : public GameCore::Features::Alerts::IAlertControllerFactory {
 public:
  using Alert = GameCore::Features::Alerts::Alert;
  using AlertController = GameCore::Features::Alerts::AlertController;
  using AlertsFeature = GameCore::Features::Alerts::AlertsFeature;

  GameAlertControllerFactory(AlertsFeature& alerts, const GameAlertsParams& config);
  // An empty alert gives null and never reaches the table.
  AlertController* GetController(const std::shared_ptr<Alert>& alert) override {
    return alert ? views.Make(alerts, alert) : nullptr;
  }

 private:
  template <class T, class View>
  void Add(std::string address);

  // Held by reference and used at each request, so the feature must outlive this factory.
  AlertsFeature& alerts;
  GameCore::Features::Alerts::AlertViews views;
};

}  // namespace Tovaru::Game
