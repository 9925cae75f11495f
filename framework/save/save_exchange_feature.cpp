/*
 * Carries whole saves to and from a server. A save is packed as a zip with one entry, named like
 * the local save file, and sent with signed fields. Uploads start by a call that names the save,
 * or from Save, which SaveFeature calls and which first asks the server whether it wants this
 * player's save. An import goes through Download, unzipping and decoding, and ends in SaveFeature
 * as an override. InitProcess has to run first, as it fetches the address, the secret and the
 * other features.
 */
#include "framework/save/save_exchange_feature.h"

#include "engine/core/date.h"
#include "engine/core/format.h"
#include "engine/core/workers.h"
#include "engine/data/settings.h"
#include "engine/data/zip.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"
#include "foundation/base/security.h"
#include "foundation/net/network_request.h"
#include "framework/core/remote_files.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"
#include "framework/time/time_module.h"

using engine::Task;
using Tovaru::Chronometer::TimeModule;
using Tovaru::GameCore::Networking::NetworkApiRequest;
using Tovaru::GameCore::Networking::ReadReply;

namespace Tovaru::GameCore::Features::SaveExchange {

namespace {

// A save travels as the file that it is here.
constexpr const char* kEntry = Save::LocalSaveService::kFileName;

struct AwaitingExportData {
  bool RequiresExport = false;

  static void Fields(auto& self, auto& field) { field("need_save", self.RequiresExport); }
};

}  // namespace

Task<AsyncResult> SaveExchangeFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  params = ReadRemoteFile<SaveExchangeParams>(storage, config.paramsFileName);
  const engine::Settings& settings = The<engine::Settings>();
  server = params.Connection.Server.empty() ? settings.Text("server_address") : params.Connection.Server;
  secret = settings.Text("save_exchange_secret");
  core = storage.GetFeature<CoreDefaults::CoreDefaultsFeature>();
  session = storage.GetFeature<Adapters::ISessionInfoProvider>();
  saves = storage.GetFeature<Save::SaveFeature>();
  // Without a SaveFeature this still starts; exporting the current save and importing then fail
  // with a message.
  if (saves) saves->AddSaveService(*this);
  co_return {};
}

void SaveExchangeFeature::Note(std::string_view text) const {
  if (config.verboseLogging) Logger::Log(Name(), text);
}

// ---- Names ----

std::string SaveExchangeFeature::BuildSaveName(const std::string& playerId) const {
  std::string name = "save_id" + playerId;
  if (config.includeDateInName) {
    name += "_" + engine::ToText(engine::UtcDate(The<TimeModule>().ActualTime()), engine::kSortableDate);
  }
  return name;
}

std::string SaveExchangeFeature::NameOr(std::string name) const {
  // A given name wins. An empty one is replaced once the game is connected; before that it comes
  // back empty, and the callers report it.
  if (!name.empty() || !core || !core->GameConnected()) return name;
  return BuildSaveName(core->PlayerId());
}

// ---- As a place for saves ----

Task<AsyncResult> SaveExchangeFeature::Save(Save::EncodedSavePtr save, bool) {
  const std::string playerId = save->Content().PlayerId();
  if (playerId.empty()) co_return AsyncResult(kLocalFailure, "No player id provided");
  // With an interval of 300 and the last answer at 1000, a save at 1299 is skipped as a success
  // and one at 1300 asks again. Before the first answer lastCheck is empty, so nothing is skipped.
  if (lastCheck && The<TimeModule>().TotalTime() - *lastCheck < params.ExportCheckInterval) {
    Note("No enough time passed from previous export check");
    co_return {};
  }
  NetworkApiRequest request(server + "/state/check");
  request.AddRequestValue("player_id", playerId);
  request.AddRequestValue("app", params.ApplicationName);
  const AsyncResultOf<AwaitingExportData> answer = co_await ReadReply<AwaitingExportData>(request.Start());
  if (!answer.Success()) co_return answer;
  // Noted after a good answer, so a question that failed is put again with the next save instead
  // of after the whole interval.
  lastCheck = The<TimeModule>().TotalTime();
  if (!answer.Result.RequiresExport) co_return {};

  // The encoding is done on a worker, so Bytes below finds it ready and does not hold up this
  // thread.
  co_await engine::OnWorker([save] { save->Bytes(); });
  co_return co_await Upload(save->Bytes(), BuildSaveName(playerId));
}

// The server has no saves waiting for players: they are imported by name.
Task<AsyncResultOf<Save::SavePtr>> SaveExchangeFeature::Load(std::string playerId) {
  const char* reason = playerId.empty() ? "No player id provided" : "No save to import";
  co_return AsyncResultOf<Save::SavePtr>(kLocalFailure, reason);
}

// ---- Fix codes ----

FixCodeCollection::FixCodeCollection(const engine::Json& list) {
  for (const engine::Json& code : list.AsList()) Codes.push_back({code});
}

// The server has no command for them, so none ever wait.
Task<AsyncResultOf<FixCodeCollection>> SaveExchangeFeature::CheckFixCodes(std::string) {
  co_return FixCodeCollection();
}

// ---- By name ----

Task<AsyncResult> SaveExchangeFeature::ExportCurrentSave(std::string name) {
  if (!saves || !saves->Provider()) co_return AsyncResult(kLocalFailure, "The save has not been read yet");
  const Save::EncodedSavePtr save = saves->CurrentSave();
  co_await engine::OnWorker([save] { save->Bytes(); });
  co_return co_await ExportEncodedSave(save->Bytes(), std::move(name));
}

Task<AsyncResult> SaveExchangeFeature::ExportEncodedSave(std::string bytes, std::string name) {
  name = NameOr(std::move(name));
  if (name.empty()) co_return AsyncResult(kLocalFailure, "No save name provided");
  co_return co_await Upload(std::move(bytes), std::move(name));
}

Task<AsyncResult> SaveExchangeFeature::ImportSave(std::string name) {
  name = NameOr(std::move(name));
  if (name.empty()) co_return AsyncResult(kLocalFailure, "No save name provided");
  if (!saves) co_return AsyncResult(kLocalFailure, "There is no save to replace");
  AsyncResultOf<std::string> archive = co_await Download(std::move(name));
  if (!archive.Success()) {
    Note(engine::Format("Failed to import save cause: {0}, {1}", archive.ErrorCodeOrDefault(),
                        archive.ErrorMessage.value_or("")));
    co_return archive;
  }

  std::optional<std::string> bytes;
  // A body that is no archive may throw, and an archive without the entry gives no bytes. Both end
  // in the same failure, before anything has been replaced.
  try {
    bytes = engine::ReadZipEntry(archive.Result, kEntry);
  } catch (const std::exception& error) {
    Logger::Exception(error);
  }
  if (!bytes) {
    Note("Failed to unzip save");
    co_return AsyncResult(kLocalFailure, "Failed to unzip save");
  }
  const Save::SavePtr save = saves->Decode(*bytes);
  // A save with a wrong digest is refused here, although it could be played on: IsValid asks for
  // more than IsReadable.
  if (!save->IsValid()) co_return AsyncResult(kLocalFailure, "The save is damaged, or not from this game");
  // The bytes go in as they came, beside the decoded save, so the local file becomes what was
  // downloaded and nothing is encoded again.
  const AsyncResult replaced =
      co_await saves->Save({.Override = std::make_shared<Save::EncodedSave>(save, std::move(*bytes))});
  // The running game still holds the old progress. After the override SaveFeature takes no more
  // saves in this run, so quitting does not write it over the import.
  if (replaced.Success()) TQGC::Quit();
  co_return replaced;
}

// ---- The server ----

engine::HttpFields SaveExchangeFeature::SignedFields(const std::string& saveName,
                                                     const std::string& signedText) const {
  using namespace Utils::Security;
  // The random key goes into the digest and is sent beside it; the secret goes in but is not sent.
  // The callers order signedText differently: for package y and name x, an upload signs yx and a
  // download xy.
  const std::string key = GetRandKey();
  return {{"state_meta[name]", saveName},
          {"state_meta[package_name]", params.PackageName},
          {"rand_key", key},
          {"key", GetMD5Hash(key + signedText + secret, MD5Format::Lower)},
          {"os", CommonKeys::osName},
          {"rev", The<engine::Application>().version},
          {"session_id", session ? session->SessionId() : ""}};
}

Task<AsyncResult> SaveExchangeFeature::Upload(std::string bytes, std::string name) {
  std::string archive;
  try {
    // Level 1 favours speed over size. The entry has to be called kEntry, as ImportSave looks for
    // that name.
    archive = engine::BuildZip({{kEntry, std::move(bytes)}},
                               {.level = 1, .unixSeconds = The<TimeModule>().ActualTime()});
  } catch (const std::exception& error) {
    Logger::Exception(error);
    Note("Failed to zip save");
    co_return AsyncResult(kLocalFailure, "Failed to zip save");
  }
  NetworkApiRequest request(server + "/state/save");
  for (auto& [field, value] : SignedFields(name, params.PackageName + name))
    request.AddRequestValue(field, value);
  request.AddHeader("x-session-id", session ? session->SessionId() : "");
  request.AddFile("state_file", std::move(archive), name, "archive/zip");
  const AsyncResultOf<engine::Json> reply = co_await request.Start();
  if (!reply.Success()) co_return reply;
  // Only an outright 0 is a refusal: some servers do not say how it went.
  if (reply.Result["status"].AsLong(1) == 0)
    co_return AsyncResult(kLocalFailure, "The server did not keep the save");
  co_return {};
}

Task<AsyncResultOf<std::string>> SaveExchangeFeature::Download(std::string name) {
  using Result = AsyncResultOf<std::string>;
  const std::string address = server + "/state/get-by-name";
  Note("Start downloading file from: " + address);
  engine::HttpRequest request =
      engine::HttpRequest::Post(address, SignedFields(name, name + params.PackageName));
  request.headers = {{"x-session-id", session ? session->SessionId() : ""}};
  engine::HttpReply reply = co_await The<engine::Http>().Fetch(std::move(request));
  // A request that did not get through keeps its own status and message. An empty body is a
  // failure as well: the server answers an unknown name that way.
  if (!reply.IsDone()) co_return Result(reply.status, reply.error);
  Note(engine::Format("Downloaded file size: {0}Kb", reply.body.size() / 1024));
  if (reply.body.empty()) co_return Result(kLocalFailure, "empty file received");
  co_return std::move(reply.body);
}

}  // namespace Tovaru::GameCore::Features::SaveExchange
