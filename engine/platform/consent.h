#pragma once
#include "engine/core/task.h"

namespace engine {

enum class ConsentRegion : int32_t { Unknown, Gdpr, Other };
enum class TrackingConsent : int32_t { Undefined, Restricted, Denied, Authorized };

// Asks players what may be done with their data. This one does nothing with it, so its form agrees by itself.
class Consent {
 public:
  struct Answer {
    bool isDone = true;
    int32_t code = 0;  // when it could not be shown
    std::string error;
  };

  virtual ~Consent() = default;

  virtual ConsentRegion Region() const;  // from the player's country
  virtual Task<Answer> ShowForm();
  virtual TrackingConsent Tracking() const { return tracking; }
  virtual Task<TrackingConsent> RequestTracking() { return Task<TrackingConsent>::Done(tracking); }

  // For tests and the debug screen.
  void SetRegion(ConsentRegion value) { region = value; }
  void SetTracking(TrackingConsent value) { tracking = value; }
  int32_t FormsShown() const { return formsShown; }

 private:
  std::optional<ConsentRegion> region;
  TrackingConsent tracking = TrackingConsent::Authorized;
  int32_t formsShown = 0;
};

}  // namespace engine
