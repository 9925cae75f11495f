#pragma once
#include "engine/data/fields.h"

// Kept beside the configurations of the features. No feature is built from them: the game sends no
// notifications to the desktop.
namespace Tovaru::GameCore::Features::Notifications {

// "local_notifications"
struct LocalNotificationsFeatureConfig {
  float MinDelayBeforeFirstNotification = 120;  // seconds
  float MinPeriodBetweenNotifications = 300;
  bool EnableBadging = true;
  std::string AndroidChannelId = "channel_id";

  static void Fields(auto& self, auto& field) {
    field("minDelayBeforeFirstNotification", self.MinDelayBeforeFirstNotification, {.min = 0});
    field("minPeriodBetweenNotifications", self.MinPeriodBetweenNotifications, {.min = 0});
    field("enableBadging", self.EnableBadging);
    field("androidChannelId", self.AndroidChannelId);
  }
};

// "remote_notifications"
struct RemoteNotificationsFeatureConfig {
  static void Fields(auto&, auto&) {}
};

struct RemoteNotificationModuleConfigPack {};

}  // namespace Tovaru::GameCore::Features::Notifications
