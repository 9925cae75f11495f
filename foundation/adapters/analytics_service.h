#pragma once
#include "engine/data/json.h"
#include "foundation/adapters/adapter_records.h"
#include "foundation/adapters/commerce.h"

namespace Tovaru::GameCore::Adapters {

class IGameAdapter;

// Takes the events of the whole program; the analytics feature passes them on to its services.
class IAnalyticsAdapter {
 public:
  virtual ~IAnalyticsAdapter() = default;
  virtual void PostEvent(const std::string& name, engine::Json data = engine::Json::Object(),
                         std::optional<AdditionalProps> additionalProps = {}) = 0;
  virtual void AddUserProfileCounter(const std::string& key, double delta) = 0;
  virtual void AddStringToUserProfile(const std::string& key, const std::string& value) = 0;
  virtual void AddBoolToUserProfile(const std::string& key, bool value) = 0;
  virtual void AddNumberToUserProfile(const std::string& key, double value) = 0;
};

}  // namespace Tovaru::GameCore::Adapters

namespace Tovaru::GameCore::Features::Analytics {

// One of those that events are reported to. It overrides what its receiver has a use for.
class AnalyticsService {
 public:
  virtual ~AnalyticsService() = default;

  virtual std::string ConfigKey() const = 0;  // its part of the analytics configuration
  virtual void Init(const engine::Json& /*config*/) {}
  virtual void SendEvent(const std::string& eventName, const engine::Json& parameters) = 0;
  virtual void SendEvent(const std::string& eventName) = 0;

  virtual void ReportScreenViewEcommerceEvent(const Adapters::CommerceScreenView&) {}
  virtual void ReportProductCardViewEcommerceEvent(const Adapters::CommerceProduct&,
                                                   const Adapters::CommerceScreenView&) {}
  virtual void ReportProductDetailsViewEcommerceEvent(const Adapters::CommerceProduct&,
                                                      const Adapters::CommerceReferrer&) {}
  virtual void ReportBeginCheckoutEcommerceEvent(const Adapters::CommerceOrder&) {}
  virtual void ReportPurchaseEcommerceEvent(const Adapters::CommerceOrder&) {}

  virtual void AddNumberToUserProfile(const std::string& /*key*/, double /*value*/) {}
  virtual void AddStringToUserProfile(const std::string& /*key*/, const std::string& /*value*/) {}
  virtual void AddBoolToUserProfile(const std::string& /*key*/, bool /*value*/) {}
  virtual void AddCounterToUserProfile(const std::string& /*key*/, double /*value*/) {}
  virtual void ReportUserProfile() {}
  virtual void SetUserProfileId(const std::string& /*id*/) {}
  virtual void ResumeApp() {}

  Adapters::IGameAdapter* GameAdapter = nullptr;
  Adapters::IAnalyticsAdapter* AnalyticsAdapter = nullptr;
  bool Enabled = true;
};

}  // namespace Tovaru::GameCore::Features::Analytics
