#pragma once
#include "engine/data/json.h"

namespace Tovaru::GameCore::Features::Analytics {

// The feature that delivers the game's events.
class IAnalyticsEvents {
 public:
  virtual ~IAnalyticsEvents() = default;
  // An object; the basic parameters say who plays, and with which configuration.
  virtual engine::Json CreateDictionaryParameters(bool addBasicParameters) const = 0;
  virtual void SendEvent(const std::string& name, const engine::Json& parameters) = 0;
};

}  // namespace Tovaru::GameCore::Features::Analytics
