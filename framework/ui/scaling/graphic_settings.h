#pragma once
#include "foundation/base/configs_provider.h"

namespace Tovaru::Resolutor {

// Where the pictures of each cache lie and which addresses they get, for whoever packs them scale by scale.
// The running game never reads it.
struct GraphicSettings final : Providers::Configs::BaseConfig {
  struct Entry {
    std::string key;  // of the cache
    std::string searchPath;
    bool addressableGroup = false;  // loaded one by one, not out of a bundle
    std::string addressTemplate, groupName, startAddress;

    static void Fields(auto& self, auto& field) {
      field("key", self.key, {.required = true});
      field("searchPath", self.searchPath);
      field("addressableGroup", self.addressableGroup);
      field("addressTemplate", self.addressTemplate);
      field("groupName", self.groupName);
      field("startAddress", self.startAddress);
    }
  };
  bool showSprites = false;
  std::vector<Entry> entries;

  const Entry* GetEntry(std::string_view key) const {
    auto at =
        std::find_if(entries.begin(), entries.end(), [&](const Entry& each) { return each.key == key; });
    return at == entries.end() ? nullptr : &*at;
  }
  static void Fields(auto& self, auto& field) {
    field("showSprites", self.showSprites);
    field("entries", self.entries);
  }
};

}  // namespace Tovaru::Resolutor
