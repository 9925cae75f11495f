#pragma once
#include "framework/backend/sdk/module.h"
#include "framework/core/privacy_sign_up.h"

namespace Tovaru::PELX {

class NetworkBehaviour;

// Asks an outside service in which country the device's address lies: "DE", or "" when it does not say.
engine::Task<AsyncResultOf<std::string>> GetCountry(std::string url);

// It keeps nothing, and is never active.
class GDPRModule final : public Module {
 public:
  explicit GDPRModule(NetworkBehaviour& network);
  char Abbreviation() const override { return 'g'; }
  engine::Task<AsyncResultOf<GDPRStatus>> ProcessPrivacyPolicySignUp(std::string playerId,
                                                                     std::string countryCode);

 private:
  NetworkBehaviour& network;
};

}  // namespace Tovaru::PELX
