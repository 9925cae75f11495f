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
};

// The texts of a parameter file, the best first: the newest copy, and the one that came with the game.
std::vector<std::string> CopiesOfRemoteFile(const IFeatureStorage& storage, const std::string& name);

// The best copy that is a JSON object without faults, or else an empty object. What is wrong with one is
// logged.
using FindFault = std::function<std::string(const engine::Json&)>;
engine::Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name,
                            const FindFault& findFault = {});

// The same as a record:  core = ReadRemoteFile<CoreParams>(storage, config.fileName);
// It is a fresh one when no copy is sound, and then isThere says no.
template <class T>
T ReadRemoteFile(const IFeatureStorage& storage, const std::string& name, bool* isThere = nullptr) {
  const engine::Json file = ReadRemoteJson(storage, name, engine::FaultIn<T>);
  if (isThere) *isThere = file.Size() > 0;
  return engine::Read<T>(file);
}

}  // namespace Tovaru::GameCore
