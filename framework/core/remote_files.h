#pragma once
#include "engine/data/fields.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore {

// A file that came with the game, "config/remote/core_defaults.json" for the name "core_defaults.json"; ""
// when there is none.
std::string IncludedFile(const std::string& name, const std::string& folder = "config/remote",
                         const char* ending = ".json");

// Parameters that the makers change from afar, as texts of files by name: "core_defaults.json".
class IRemoteFiles {
 public:
  virtual ~IRemoteFiles() = default;
  // The newest copy there is: downloaded, or else the one that came with the game; "" when there is none.
  virtual std::string TextByName(const std::string& name) const = 0;
  virtual std::string IncludedText(const std::string& name) const { return IncludedFile(name); }
  // Before a failed start is tried again: a file may have been mended meanwhile.
  virtual engine::Task<> FetchNewest() const { co_return; }
};

struct RemoteCopy {
  std::string text;
  std::string ownPath = {};  // below the content folder, of the one that came with the game
};

// Those that there are of a parameter file, the best first: the newest, and the one that came with the game.
std::vector<RemoteCopy> CopiesOfRemoteFile(const IFeatureStorage& storage, const std::string& name);

// Reads a copy, perhaps after a better one, and tells the reading what is wrong with it.
using ReadCopy = std::function<void(const engine::Json&, engine::Reading&)>;

struct BestCopy {
  engine::Json json;    // null when there is none
  std::string refused;  // what is wrong with a better one
};

// The first that is sound, which has been read last. One from afar is read leniently, and passed over for any
// fault. The game's own is read as strictly as all content, and throws its first fault, with file and line.
BestCopy ReadBestCopy(const std::vector<RemoteCopy>& copies, const ReadCopy& read);

// The same for whoever is not on a worker; an empty object when there is none.
engine::Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name,
                            const ReadCopy& read = {});

// The same as a record:  core = ReadRemoteFile<CoreParams>(storage, config.fileName);
// It is a fresh one when there is none. Whoever has to know that, or needs more of the file, asks for its
// tree.
template <class T>
T ReadRemoteFile(const IFeatureStorage& storage, const std::string& name, engine::Json* tree = nullptr) {
  engine::Json file = ReadRemoteJson(storage, name, [](const engine::Json& copy, engine::Reading& reading) {
    T record{};
    engine::ReadInto(copy, record, reading);
  });
  T record = engine::Read<T>(file);
  if (tree) *tree = std::move(file);
  return record;
}

}  // namespace Tovaru::GameCore
