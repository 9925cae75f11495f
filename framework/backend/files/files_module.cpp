#include "framework/backend/files/files_module.h"

#include <filesystem>

#include "engine/core/format.h"
#include "engine/data/files.h"
#include "foundation/base/security.h"
#include "framework/backend/sdk/fail_code.h"
#include "framework/backend/sdk/network_behaviour.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/backend/sdk/sdk_state.h"

using engine::Json;
using engine::Task;

namespace Tovaru::PELX {

namespace {

constexpr const char* kResources = "/Resources";

bool IsFolder(const std::string& path) {
  std::error_code unknown;
  return std::filesystem::is_directory(path, unknown);
}

void DeleteFolder(const std::string& path) {
  std::error_code ignored;  // what is left over only takes room
  std::filesystem::remove_all(path, ignored);
}

std::optional<std::string> FileInside(const std::string& folder, std::string_view name) {
  std::error_code unknown;
  std::optional<std::string> path = engine::PathInside(folder, name);
  return path && std::filesystem::is_regular_file(*path, unknown) ? path : std::nullopt;
}

std::optional<std::string> ReadIfAble(const std::optional<std::string>& path) {
  try {
    return path ? engine::ReadFile(*path) : std::nullopt;
  } catch (const std::exception& error) {
    SdkLog::Message(error.what());
    return {};
  }
}

}  // namespace

std::string FilesVersion::BaseDirectory() const {
  return StoragePath(engine::Format("files/{0}_{1}", Number, Group));
}

std::string FilesVersion::ResourceDirectory() const { return BaseDirectory() + kResources; }

FilesModule::FilesModule(const State& state, NetworkBehaviour& network, const Json& saved)
    : state(state), network(network), codec(state.FileSalt) {
  SdkLog::Message("Creating files module...");
  SdkLog::Message(saved.IsNothing() ? "Files State created clean" : "Files State created with state");
  if (saved["app_version"] == Json(state.AppVersion)) {
    DecodeActive(saved);
    active = engine::Read<FilesVersion>(saved["version"]);
    if (saved["next_version"].IsObject()) Adopt(engine::Read<FilesVersion>(saved["next_version"]));
  } else {
    DeleteFolder(StoragePath("files"));  // they were made for another version of the game
  }
  SdkLog::Message("Files module created.");
}

void FilesModule::Adopt(const FilesVersion& next) {
  if (next == active || !IsFolder(next.ResourceDirectory())) return;
  SdkLog::Message(engine::Format("Files version update from {0} to {1}", active.Number, next.Number));
  DeleteFolder(std::exchange(active, next).BaseDirectory());
}

Saving::Save FilesModule::ToSave() const {
  return {kSaveKey,
          EncodeActive().Set("app_version", state.AppVersion).Set("version", engine::Write(active)).Write()};
}

// ---- Reading ----

std::optional<std::string> FilesModule::GetFilePath(std::string_view name) const {
  return state.Flags.UseLocalFiles ? std::nullopt : FileInside(active.ResourceDirectory(), name);
}

std::optional<std::string> FilesModule::GetFile(std::string_view name) const {
  const std::optional<std::string> stored = ReadIfAble(GetFilePath(name));
  return stored && state.Config.encryptionFiles ? codec.DecodeFile(*stored) : stored;
}

// ---- Updating ----

void FilesModule::AddParametersToServerGlobalRequestParameters(Json& parameters) const {
  parameters.Set("ver", std::to_string(active.Number)).Set("player_group", std::to_string(active.Group));
}

Task<AsyncResult> FilesModule::ProcessServerGlobalResponse(Json reply) {
  const Json& files = reply["q"]["files"];
  if (!files.IsObject() || isUpdating) return {};
  const FilesVersion offered{files["version"].AsInt(), files["player_group"].AsInt()};
  if (!offered.IsNewerThan(active)) {
    if (AreResourcesValid(offered, files["resources_list"])) return {};
    if (offered == active) DeleteFolder(active.ResourceDirectory());  // the game's own copies are better
  }
  return Download(offered, files["zip"].AsText(), files["hash"].AsText());
}

// The server's hashes are "RAND-DIGEST".
std::string FilesModule::HashLike(const std::string& serverHash, std::string_view bytes) const {
  return Utils::Security::GetTag(serverHash.substr(0, serverHash.find('-')), state.SecretKey, bytes);
}

bool FilesModule::AreResourcesValid(const FilesVersion& version, const Json& list) const {
  const std::string folder = version.ResourceDirectory();
  auto isValid = [&](const Json& entry) {
    const std::string name = entry["filename"].AsText(), hash = entry["hash"].AsText();
    const std::optional<std::string> stored = ReadIfAble(FileInside(folder, name));
    const std::optional<std::string> decoded =
        stored && state.Config.encryptionFiles ? codec.DecodeFile(*stored) : std::nullopt;
    SdkLog::Line(engine::Format("file: {0} | hash: {1}", name, hash));
    std::string own = stored ? HashLike(hash, *stored) : "";
    if (own != hash && decoded) own = HashLike(hash, *decoded);
    const bool fits = stored && own == hash;
    SdkLog::Line(engine::Format("pelx: {0} | file: {1} | is {2}", hash, own, fits ? "valid" : "invalid"));
    return fits;
  };
  return IsFolder(folder) && std::all_of(list.AsList().begin(), list.AsList().end(), isValid);
}

Task<AsyncResult> FilesModule::Download(FilesVersion version, std::string url, std::string hash) {
  SdkLog::Message("Start downloading next archive...");
  isUpdating = true;
  const AsyncResultOf<std::string> file = co_await network.DownloadArchive(std::move(url));
  isUpdating = false;
  hasDownloadFailed = !file.Success() && file.ErrorCode != kLocalFailure;
  if (!file.Success()) co_return file;

  const std::string archive = ReadIfAble(file.Result).value_or("");
  std::error_code ignored;
  std::filesystem::remove(file.Result, ignored);
  co_return Install(archive, hash, version);
}

AsyncResult FilesModule::Install(const std::string& archive, const std::string& hash,
                                 const FilesVersion& version) {
  SdkLog::Message("Files module start processing received archive...");
  if (const std::string own = HashLike(hash, archive); own != hash) {
    SdkLog::Line(engine::Format("Different hashes:: server: {0} | file: {1}", hash, own));
    return Failure(FailCode::ProcessingArchive,
                   "There is difference in hashes. Archive may be corrupted or changed.");
  }

  const std::string folder = version.BaseDirectory(), beside = folder + ".new";
  DeleteFolder(beside);
  FailCode step = FailCode::ProcessingArchive;
  try {
    std::filesystem::create_directories(beside + kResources);
    step = FailCode::Unzipping;
    UnzipArchive(archive, beside);
    step = FailCode::Common;
    if (state.Config.encryptionFiles) {
      codec.EncryptFiles(beside + kResources, state.Config.encryptionFilesExtensions);
      SdkLog::Message("Encrypt files finished");
    }
    step = FailCode::ProcessingArchive;
    DeleteFolder(folder);
    std::filesystem::rename(beside, folder);
  } catch (const std::exception& error) {
    if (step == FailCode::Unzipping) SdkLog::Message(std::string("Error unzipping archive: ") + error.what());
    if (step == FailCode::Common) SdkLog::Message(std::string("Encrypt files failed: ") + error.what());
    DeleteFolder(beside);
    return Failure(step, error.what());
  }
  active = version;
  SdkLog::Message("Archive unzipped: " + folder);
  return {};
}

}  // namespace Tovaru::PELX
