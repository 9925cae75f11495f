/*
 * Passes events and the profile id straight to the engine's analytics, but gathers profile changes
 * in a list until a report is asked for.
 */
#include "framework/analytics/reports/analytics_sdk_service.h"

#include "engine/core/context.h"

namespace Tovaru::Analytics {

using engine::Json;
using Change = engine::ProfileChange::Kind;

namespace {

engine::Analytics& Sdk() { return engine::The<engine::Analytics>(); }

}  // namespace

void AnalyticsSdkService::SendEvent(const std::string& name, const Json& parameters) {
  Sdk().Send(name, parameters);
}

void AnalyticsSdkService::Set(const std::string& key, Json value) {
  userProfile.push_back({Change::Set, key, std::move(value)});
}
void AnalyticsSdkService::AddCounterToUserProfile(const std::string& key, double delta) {
  userProfile.push_back({Change::Add, key, delta});
}

void AnalyticsSdkService::ReportUserProfile() {
  Sdk().SendProfile(userProfile);
  // Set values stay for the next report, as repeating them changes nothing. A counter step of 2
  // sent twice would add 4, so steps are dropped once sent.
  std::erase_if(userProfile, [](const engine::ProfileChange& each) { return each.kind == Change::Add; });
}

void AnalyticsSdkService::SetUserProfileId(const std::string& id) {
  Sdk().SetProfileId(id.empty() ? "null" : id);
}

}  // namespace Tovaru::Analytics
