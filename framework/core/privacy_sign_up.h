#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore {

// The feature that records on the back end that a player has agreed to the privacy policy.
class IPrivacySignUp {
 public:
  virtual ~IPrivacySignUp() = default;
  virtual engine::Task<AsyncResult> SignUpPrivacyPolicy(std::string playerId, std::string countryCode) = 0;
};

}  // namespace Tovaru::GameCore
