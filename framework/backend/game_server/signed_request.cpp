/*
 * Adds to a request what the game server gets beside a command's own fields: the signature and the
 * default keys.
 */
#include "framework/backend/game_server/signed_request.h"

#include "engine/platform/device.h"
#include "foundation/adapters/adapter_records.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameServer {

using GameCore::Networking::NetworkRequest;

std::string Sign(NetworkRequest& request, const std::string& text, const std::string& secret,
                 const std::string& randKey) {
  using namespace Utils::Security;
  request.AddRequestValue("rand_key", randKey);
  // The order counts: random key r, text 42k and secret s are hashed as "r42ks".
  request.AddRequestValue("key", GetMD5Hash(randKey + text + secret, MD5Format::Lower));
  return randKey;
}

void AddDefaultKeys(NetworkRequest& request) {
  // Looked up, not demanded: a program without a session provider still sends its requests.
  const auto* sessions = FindThe<GameCore::Adapters::ISessionInfoProvider>();
  const std::string session = sessions ? sessions->SessionId() : "";
  request.AddRequestValue("os", CommonKeys::osName);
  request.AddRequestValue("rev", The<engine::Application>().version);
  request.AddRequestValue("session_id", session);
  request.AddHeader("x-session-id", session);
}

}  // namespace Tovaru::GameServer
