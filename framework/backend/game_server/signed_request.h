#pragma once
#include "foundation/base/security.h"
#include "foundation/net/network_request.h"

// What requests to the game server and to the referral server have in common.

namespace Tovaru::GameServer {

// "rand_key", and as "key" the digest of it, the text and the secret. Returns the random key.
std::string Sign(GameCore::Networking::NetworkRequest& request, const std::string& text,
                 const std::string& secret, const std::string& randKey = Utils::Security::GetRandKey());

// Platform, version and session. The session is "" while its feature has not started.
void AddDefaultKeys(GameCore::Networking::NetworkRequest& request);

}  // namespace Tovaru::GameServer
