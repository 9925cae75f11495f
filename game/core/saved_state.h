#pragma once
#include "foundation/base/di.h"
#include "game/core/game_save.h"

namespace Tovaru::Game {

// Wants to know how long the player was away. Not told at the very first launch.
class IOfflineStateTick {
 public:
  virtual ~IOfflineStateTick() = default;
  virtual void OfflineTick(float timeOffline) = 0;
};

class BaseSubState;

// What top-level states and those within them have in common: the owner of the data says how it is read and
// written.
class SavedState : public ISaveObserver {
 public:
  void ReadSave(const engine::Json& data) override;
  engine::Json CreateSave() override;

 protected:
  virtual void ReadSaveData(const engine::Json& data) = 0;  // always an object
  virtual void CreateSaveData(engine::Json& object) = 0;    // fills an empty one

  void ReadSubState(const engine::Json& data, BaseSubState& state);
  // For one whose owner comes later: until ReadSubState it is written back as it was.
  void KeepSubState(const engine::Json& data, BaseSubState& state);
  void SaveSubState(engine::Json& object, BaseSubState& state);
  void Save() {
    if (save) save->Save();
  }

  ISaveManager* save = nullptr;

 private:
  engine::Json unread;  // what CreateSave gives back as long as nobody has read it
  bool isRead = false;
};

// A state of the game that outlives the process.
//
//   class TimeState final : public BaseState { std::string Key() const override { return "time"; } ... };
//
class BaseState : public SavedState {
 public:
  virtual void Init();  // registers, and reads what was saved
  void ReadSave(const engine::Json& data) override;
};

// A part of another state, in its JSON object.
class BaseSubState : public SavedState {};

// What was saved under this key, kept for those who can read it.
class KeptState final : public BaseState {
 public:
  explicit KeptState(std::string key) : key(std::move(key)) {}
  std::string Key() const override { return key; }

 protected:
  void ReadSaveData(const engine::Json& data) override { kept = data; }
  void CreateSaveData(engine::Json& object) override { object = kept; }

 private:
  std::string key;
  engine::Json kept;
};

// The time that the player was away before this run.
class TimeState final : public BaseState, public IOfflineStateTick {
 public:
  std::string Key() const override { return "time"; }
  int64_t OfflineTime() const { return offlineTime; }
  void OfflineTick(float timeOffline) override { offlineTime += int64_t(timeOffline); }

 protected:
  void ReadSaveData(const engine::Json&) override {}
  void CreateSaveData(engine::Json&) override {}

 private:
  int64_t offlineTime = 0;  // whole seconds
};

}  // namespace Tovaru::Game
