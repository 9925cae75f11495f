#pragma once
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "framework/backend/sdk/state_stream.h"

namespace Tovaru::PELX::Saving {

class ISavable {
 public:
  virtual ~ISavable() = default;
  virtual Save ToSave() const = 0;
};

// What the back end's client keeps for itself. It belongs to this installation, so it is no part of the
// game's save, which travels with the player.
class SaveManager {
 public:
  static engine::Task<std::vector<Save>> Load();  // a missing or unreadable file has no entries

  explicit SaveManager(std::vector<Save> loaded) : loaded(std::move(loaded)) {}
  engine::Json GetSave(std::string_view key) const;  // null without that entry
  void Clean();                                      // forgets the entries, once everybody has taken his

  void AddSavable(const ISavable& savable) { savables.push_back(&savable); }
  bool SaveState();  // false when it failed; the last whole file is then still there
  const engine::Event<>& OnSaveFailed() const { return failed; }

 private:
  std::vector<Save> loaded;
  std::vector<const ISavable*> savables;
  engine::EventSource<> failed;
};

}  // namespace Tovaru::PELX::Saving
