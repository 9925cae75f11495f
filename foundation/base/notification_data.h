#pragma once
#include "engine/data/json.h"

namespace Tovaru::Notifications::Common {

using NotificationUserData = std::map<std::string, std::string>;

struct NotificationData {
  std::string id;
  NotificationUserData data;

  // A missing id gets a new one.
  explicit NotificationData(NotificationUserData data, std::string id = {});
  // From a JSON object; what is no JSON leaves the data empty, with an error in the log.
  static NotificationData FromJson(std::string_view text, std::string id = {});
};

std::string ToString(const NotificationUserData& data);  // a JSON object of texts

}  // namespace Tovaru::Notifications::Common
