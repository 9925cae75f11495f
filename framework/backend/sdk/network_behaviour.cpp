#include "framework/backend/sdk/network_behaviour.h"

#include <filesystem>

#include "engine/core/format.h"
#include "foundation/adapters/adapter_records.h"
#include "foundation/base/security.h"
#include "foundation/net/network_request.h"
#include "foundation/net/server_address.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/backend/sdk/sdk_state.h"

using engine::Json;
using engine::Task;

namespace Tovaru::PELX {

namespace {

using GameCore::Networking::NetworkRequest;

constexpr int32_t kArchiveTimeout = 60;

void AddSession(NetworkRequest& request, const NetworkBehaviour::Session* session) {
  if (!session) return;
  request.AddRequestValue("session_id", session->SessionId());
  request.AddHeader("x-session-id", session->SessionId());
}

}  // namespace

std::string GetServerKey(const std::string& input, const std::string& randKey, const std::string& secret) {
  return Utils::Security::GetMD5Hash(input + randKey + secret, Utils::Security::MD5Format::Lower);
}

Json NetworkBehaviour::WithAppKeys(Json fields) const {
  return fields.Set("pelx_key", state.ApiKey).Set("app_id", state.AppId);
}

NetworkBehaviour::Reply NetworkBehaviour::RequestFirstLaunch() { return Send("firstcheck", Json::Object()); }

NetworkBehaviour::Reply NetworkBehaviour::RequestVersionCheck(Json parameters,
                                                              const std::string& activeModules) {
  Json fields = WithAppKeys(std::move(parameters));
  fields.Set("udid", state.DeviceId).Set("res", state.DeviceModel).Set("rev", state.AppVersion);
  return Send("version/check",
              fields.Set(CommonKeys::osName, state.DeviceOSVersion).Set("mods", activeModules));
}

NetworkBehaviour::Reply NetworkBehaviour::SendAdditionalAppInfo() {
  return Send("appcheck",
              WithAppKeys({}).Set("app_name", state.AppName).Set("app_url", state.Config.urlScheme));
}

NetworkBehaviour::Reply NetworkBehaviour::RequestRedeemCode(const std::string& code,
                                                            const std::string& deal) {
  return Send("code/use", WithAppKeys({}).Set("udid", state.DeviceId).Set("code", code).Set("deal_id", deal));
}

NetworkBehaviour::Reply NetworkBehaviour::RequestPrivacyPolicyAgreement(const std::string& playerId,
                                                                        const std::string& countryCode) {
  const std::string randKey = Utils::Security::GetRandKey();
  Json fields = WithAppKeys(Json::Object({{"country", countryCode}, {"game_player_id", playerId}}));
  fields.Set("udid", state.DeviceId).Set("rand_key", randKey);
  return Send("privacy/agreement",
              fields.Set("key", GetServerKey(state.DeviceId + playerId, randKey, state.SecretKey)));
}

NetworkBehaviour::Reply NetworkBehaviour::Send(std::string command, Json fields) {
  const std::string url = WholeAddress(state.Config.apiUrl) + "/" + command;
  GameCore::Networking::NetworkApiRequest request(url,
                                                  Json::Object({{"pelx_version", state.Config.version}}));
  for (const auto& [name, value] : fields.AsObject()) request.AddRequestValue(name, value);
  request.AddRequestValue("os", CommonKeys::osName);
  request.AddRequestValue("rev", state.AppVersion);
  AddSession(request, session);
  SdkLog::Request(url, request.Data());
  AsyncResultOf<Json> reply = co_await request.Start(Token());
  if (!reply.Success()) SdkLog::Error(reply);
  co_return reply;
}

Task<AsyncResultOf<std::string>> NetworkBehaviour::DownloadArchive(std::string url) {
  GameCore::Networking::NetworkFileRequest request("pelx_archive_{0}.tmp", WholeAddress(url));
  request.RequestTimeout = kArchiveTimeout;
  AddSession(request, session);
  SdkLog::Message("Start downloading file from: " + url);
  AsyncResultOf<std::string> file = co_await request.Start(Token());
  if (!file.Success()) co_return file;
  std::error_code unknown;
  SdkLog::Message(
      engine::Format("Downloaded file size: {0}Kb", std::filesystem::file_size(file.Result, unknown) / 1024));
  co_return file;
}

}  // namespace Tovaru::PELX
