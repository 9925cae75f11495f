#pragma once
#include "engine/core/log.h"
#include "engine/data/fields.h"
#include "engine/data/files.h"

namespace engine {

// A record that lives in a file of the data folder; without such a folder, as long as its owner. Saving it
// does not wait for the disk: for the player's progress that is not safe enough.
//
//   RecordFile<Visits> visits("device/visits.json");   // as it was saved last
//   ++visits->count;
//   visits.Save();
//
template <class T>
class RecordFile {
 public:
  explicit RecordFile(std::string_view name) {
    DataFolder& folder = The<DataFolder>();
    if (!folder.IsSet()) return;
    path = folder.Path(name);
    try {
      saved = ReadFile(path).value_or("");
      TakeBack();
    } catch (...) {
      LogCaught("Starting afresh without " + path);
      saved.clear();
    }
  }

  T* operator->() { return &record; }
  const T* operator->() const { return &record; }
  T& operator*() { return record; }
  const T& operator*() const { return record; }

  void Save() {
    try {
      SaveOrThrow();
    } catch (...) {
      LogCaught("Some things will be forgotten when the game ends");
    }
  }
  // For other threads, where nothing may be logged.
  void SaveOrThrow(bool waitsForDisk = false) {
    std::string text = Write(record).Write();
    if (text == saved) return;
    if (!path.empty()) WriteFileSafely(path, text, {.flush = waitsForDisk});
    saved = std::move(text);
  }
  void TakeBack() { record = saved.empty() ? T{} : Read<T>(Json::Parse(saved)); }  // to what was saved last

 private:
  std::string path;
  std::string saved;
  T record{};
};

}  // namespace engine
