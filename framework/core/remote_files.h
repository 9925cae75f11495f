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

// A parameter file as a tree. In place of what is no JSON, which is logged, comes the copy that came with the
// game, or else an empty object. So it does for an empty file where that says nothing.
engine::Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name, bool mayBeEmpty = true);

// The same as a record:  core = ReadRemoteFile<CoreParams>(storage, config.fileName);
template <class T>
T ReadRemoteFile(const IFeatureStorage& storage, const std::string& name) {
  return engine::Read<T>(ReadRemoteJson(storage, name));
}

}  // namespace Tovaru::GameCore
