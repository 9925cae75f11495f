#pragma once
#include "engine/data/fields.h"
#include "framework/backend/files/file_codec.h"
#include "framework/backend/sdk/module.h"
#include "framework/backend/sdk/state_file.h"

namespace Tovaru::PELX {

class NetworkBehaviour;
struct State;

struct FilesVersion {
  int32_t Number = 0;
  int32_t Group = 0;  // of players who get the same files

  bool operator==(const FilesVersion&) const = default;
  bool IsNewerThan(const FilesVersion& other) const { return Number > other.Number || Group != other.Group; }
  std::string BaseDirectory() const;
  std::string ResourceDirectory() const;

  static void Fields(auto& self, auto& field) {
    field("number", self.Number);
    field("group", self.Group);
  }
};

// Keeps the remote files on the device, each version in a folder of its own. Those in use stay until their
// successors are whole.
class FilesModule final : public Module, public Saving::ISavable {
 public:
  static constexpr const char* kSaveKey = "files_state";

  FilesModule(const State& state, NetworkBehaviour& network, const engine::Json& saved);
  char Abbreviation() const override { return 'f'; }
  Saving::Save ToSave() const override;

  void AddParametersToServerGlobalRequestParameters(engine::Json& parameters) const override;
  engine::Task<AsyncResult> ProcessServerGlobalResponse(engine::Json reply) override;
  // That was the last failure, and neither the archive nor this device.
  bool HasDownloadFailed() const { return hasDownloadFailed; }

  // None for a file that has not been downloaded, and for all when the server says to use the game's own.
  std::optional<std::string> GetFilePath(std::string_view name) const;
  std::optional<std::string> GetFile(std::string_view name) const;  // decoded
  const FileCodec& Codec() const { return codec; }

 private:
  void Adopt(const FilesVersion& next);
  bool AreResourcesValid(const FilesVersion& version, const engine::Json& list) const;
  std::string HashLike(const std::string& serverHash, std::string_view bytes) const;
  engine::Task<AsyncResult> Download(FilesVersion version, std::string url, std::string hash);
  AsyncResult Install(const std::string& archive, const std::string& hash, const FilesVersion& version);

  const State& state;
  NetworkBehaviour& network;
  FileCodec codec;
  FilesVersion active;
  bool isUpdating = false;
  bool hasDownloadFailed = false;
};

}  // namespace Tovaru::PELX
