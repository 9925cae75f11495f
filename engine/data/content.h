#pragma once
#include <mutex>

#include "engine/data/fields.h"

namespace engine {

// The game's data files, by their path below the content folder: "config/colors.json".
class Content {
 public:
  Content();  // the content folder beside the program or above it
  void SetRoot(std::string folder) { root = std::move(folder); }
  const std::string& Root() const { return root; }

  bool Has(const std::string& path) const;
  std::string Read(const std::string& path) const;  // throws when there is no such file
  Json ReadJson(const std::string& path);           // throws JsonError with file and line
  // All files below a folder with this ending, sorted, as paths.
  std::vector<std::string> List(const std::string& folder, std::string_view ending) const;

  // A record from a file, read strictly: what is wrong in it is logged, the rest is used.
  template <class T>
  T ReadRecord(const std::string& path) {
    Reading reading(true);
    T record{};
    ReadInto(ReadJson(path), record, reading);
    Report(reading);
    return record;
  }
  // Files from elsewhere, by path in lower case; see bundles.h.
  using Files = std::shared_ptr<const std::map<std::string, std::string>>;
  void Add(Files files);
  void Remove(const Files& files);

  std::string Where(const Fault& fault) const;  // "config/colors.json:12: ..."
  void Report(const Reading& reading) const;    // every fault as a line in the log

 private:
  Files FindAdded(const std::string& path) const;  // those that have it
  std::string root;
  mutable std::mutex turn;  // workers read while others come and go
  std::vector<Files> added;
  std::vector<std::string> sources{""};  // the texts that values come from, by number
};

}  // namespace engine
