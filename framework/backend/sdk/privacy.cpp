/*
 * Makes two web requests: one asks an outside service for the player's country, the other asks the
 * back end for the state of his consent. Both are coroutines that report a failure in their
 * result, so the caller must look at that before he uses the value.
 */
#include "framework/backend/sdk/privacy.h"

#include "engine/data/settings.h"
#include "engine/net/http.h"
#include "foundation/net/server_address.h"
#include "framework/backend/sdk/network_behaviour.h"
#include "framework/backend/sdk/sdk_log.h"

using engine::Json;
using engine::Task;
using engine::The;

namespace Tovaru::PELX {

Task<AsyncResultOf<std::string>> GetCountry(std::string url) {
  const std::string& key = The<engine::Settings>().Text("country_service_key");
  auto request = engine::HttpRequest::Get(WholeAddress(url), {{"key", key}});
  request.timeout = 5;
  const engine::HttpReply reply = co_await The<engine::Http>().Fetch(std::move(request));
  if (!reply.IsDone()) co_return {kLocalFailure, reply.error};
  // A body that is no JSON counts as an empty object, so it ends as a success without a country,
  // not as a failure.
  co_return Json::TryParse(reply.body).value_or(Json())["countryCode"].AsText();
}

// Only a reference is kept, so the network must outlive the module.
GDPRModule::GDPRModule(NetworkBehaviour& network) : network(network) {
  SdkLog::Message("GDPR module created.");
}

Task<AsyncResultOf<GDPRStatus>> GDPRModule::ProcessPrivacyPolicySignUp(std::string playerId,
                                                                       std::string countryCode) {
  const AsyncResultOf<Json> reply = co_await network.RequestPrivacyPolicyAgreement(playerId, countryCode);
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};
  co_return GDPRStatus(reply.Result["status"].AsInt());
}

}  // namespace Tovaru::PELX
