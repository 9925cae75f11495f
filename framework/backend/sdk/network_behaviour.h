#pragma once
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Adapters {
class ISessionInfoProvider;
}

namespace Tovaru::PELX {

struct State;

// The commands of the back end. When it ends, whoever still waits for an answer is cancelled.
class NetworkBehaviour {
 public:
  using Reply = engine::Task<AsyncResultOf<engine::Json>>;
  using Session = GameCore::Adapters::ISessionInfoProvider;

  NetworkBehaviour(const State& state, const Session* session) : state(state), session(session) {}

  Reply RequestFirstLaunch();
  Reply RequestVersionCheck(engine::Json parameters, const std::string& activeModules);
  Reply SendAdditionalAppInfo();
  Reply RequestRedeemCode(const std::string& code, const std::string& deal);
  Reply RequestPrivacyPolicyAgreement(const std::string& playerId, const std::string& countryCode);
  engine::Task<AsyncResultOf<std::string>> DownloadArchive(std::string url);  // the file is the caller's

  engine::CancelToken Token() { return ending.Token(); }

 private:
  Reply Send(std::string command, engine::Json fields);
  engine::Json WithAppKeys(engine::Json fields) const;

  const State& state;
  const Session* session;  // may be none
  engine::CancelSource ending;
};

// What proves that a request comes from one of our games.
std::string GetServerKey(const std::string& input, const std::string& randKey, const std::string& secret);

}  // namespace Tovaru::PELX
