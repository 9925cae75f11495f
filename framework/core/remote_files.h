#pragma once
#include "engine/data/fields.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore {

// Parameters that the makers change from afar, as texts of files by name: "core_defaults.json".
class IRemoteFiles {
 public:
  virtual ~IRemoteFiles() = default;
  // The newest copy there is: downloaded, or else the one that came with the game; "" when there is none.
  virtual std::string TextByName(const std::string& name) const = 0;
  virtual std::string IncludedText(const std::string& name) const;  // content/config/remote/NAME
};

// The texts of a parameter file, the best first: the newest copy, and the one that came with the game.
std::vector<std::string> CopiesOfRemoteFile(const IFeatureStorage& storage, const std::string& name);

inline bool IsFilled(const engine::Json& file) { return file.Size() > 0; }

// The best copy that is a JSON object and usable, or else an empty object. What is no JSON is logged.
engine::Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name,
                            const std::function<bool(const engine::Json&)>& isUsable = {});

// The same as a record:  core = ReadRemoteFile<CoreParams>(storage, config.fileName);
template <class T>
T ReadRemoteFile(const IFeatureStorage& storage, const std::string& name) {
  return engine::Read<T>(ReadRemoteJson(storage, name));
}

}  // namespace Tovaru::GameCore
