/*
 * Builds notification data from a map or from JSON text and writes the map back as JSON. FromJson
 * ends in the constructor whether or not parsing worked, so even broken text yields an object with
 * an id.
 */
#include "foundation/base/notification_data.h"

#include "engine/core/log.h"
#include "foundation/base/guid.h"

namespace Tovaru::Notifications::Common {

NotificationData::NotificationData(NotificationUserData data, std::string id)
    : id(id.empty() ? GuidUtils::GenerateWithHyphens() : std::move(id)), data(std::move(data)) {}

NotificationData NotificationData::FromJson(std::string_view text, std::string id) {
  NotificationUserData data;
  try {
    const engine::Json json = engine::Json::Parse(text);
    // Members are stored one by one, so those read before a JsonError stay in the data.
    for (auto& [name, value] : json.AsObject()) data[name] = value.AsText();
  } catch (const engine::JsonError& error) {
    engine::LogError(std::string("Notification data parsing error: ") + error.what());
  }
  return NotificationData(std::move(data), std::move(id));
}

std::string ToString(const NotificationUserData& data) {
  engine::Json json = engine::Json::Object();
  for (auto& [name, value] : data) json.Set(name, value);
  return json.Write();
}

}  // namespace Tovaru::Notifications::Common
