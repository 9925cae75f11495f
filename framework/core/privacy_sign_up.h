#pragma once
#include "engine/core/task.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::PELX {

enum class GDPRStatus : int32_t { Success = 1, Duplicate = 2 };

// The feature that records on the back end that a player has agreed to the privacy policy.
class IPrivacySignUp {
 public:
  virtual ~IPrivacySignUp() = default;
  virtual engine::Task<AsyncResultOf<GDPRStatus>> SignUpPrivacyPolicy(std::string playerId,
                                                                      std::string countryCode) = 0;
};

}  // namespace Tovaru::PELX
