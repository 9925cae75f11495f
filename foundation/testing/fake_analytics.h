/*
 * Keeps reported analytics in memory: event names gather in one string, `last` holds the data of
 * the latest event, and profile values share one JSON object.
 */
#pragma once
#include "foundation/adapters/analytics_service.h"

namespace Tovaru::GameCore::Adapters {

// Notes what it is told.
struct FakeAnalytics : IAnalyticsAdapter {
  void PostEvent(const std::string& name, engine::Json data, std::optional<AdditionalProps>) override {
    names += name + " ";
    last = std::move(data);
  }
  // A counter at 2 given 3 becomes 5, while the methods below overwrite the value.
  void AddUserProfileCounter(const std::string& key, double delta) override {
    profile.Set(key, profile[key].AsDouble() + delta);
  }
  void AddStringToUserProfile(const std::string& key, const std::string& value) override {
    profile.Set(key, value);
  }
  void AddBoolToUserProfile(const std::string& key, bool value) override { profile.Set(key, value); }
  void AddNumberToUserProfile(const std::string& key, double value) override { profile.Set(key, value); }
  // Empties the list too, so the next call tells just the events since this one.
  std::string TakeNames() { return std::exchange(names, {}); }

  std::string names;  // of the events, each with a space behind it
  engine::Json last, profile = engine::Json::Object();
};

}  // namespace Tovaru::GameCore::Adapters
