#pragma once
#include "engine/core/hold.h"
#include "engine/core/ref.h"
#include "framework/save/save_service.h"

namespace Tovaru::GameCore::Features::Save {

struct SaveData {
  std::string key;
  engine::Json data;
};

// A part of the game with an entry of its own in the save. It also derives from Referable.
class ISaveable {
 public:
  virtual ~ISaveable() = default;
  virtual SaveData ToSaveData() = 0;
};

// What the game sees of the save.
class ISaveProvider {
 public:
  virtual ~ISaveProvider() = default;

  virtual bool IsFirstLaunch() const = 0;       // there was no save when the game started
  virtual int64_t FirstLaunchTime() const = 0;  // Unix seconds
  virtual bool LaunchedOnNewDevice() const = 0;
  virtual float TimeBetweenSessions() const = 0;  // game seconds from the end of the last run to now
  virtual float TimeFromLastSave() const = 0;     // game seconds
  virtual int64_t PrevSessionTime() const = 0;    // game seconds of the save that was read; -1 without one
  virtual int64_t SaveTime() const = 0;           // of the latest one made in this run; -1 before it
  virtual bool FirstTouched() const = 0;
  virtual void SetFirstTouched(bool on) = 0;

  virtual void AddSaveable(ISaveable& saveable) = 0;
  void AddSaveables(std::span<ISaveable* const> list);
  virtual void SetSaveables(std::span<ISaveable* const> list) = 0;  // in place of all earlier ones
  virtual const engine::Json& GetSaveDataByKey(std::string_view key) const = 0;  // null when there is none
  virtual void Unload() = 0;  // forgets the entries that were read, once everybody has taken his

  virtual void TryToSave() = 0;  // not more than once in a minute
  virtual void Save(SavePriority priority) = 0;
  // An important save. True once it is on this device's disk; false when it failed, or was blocked.
  virtual engine::Task<bool> SaveToDisk() = 0;
  // Nothing is saved by the game until that token ends.
  [[nodiscard]] virtual engine::Subscription RegisterSaveBlocker() = 0;
};

// Keeps the section of the game, and decides when the game saves.
class SaveManager final : public ISaveProvider {
 public:
  using Writer = std::function<engine::Task<AsyncResult>(const SaveOptions&)>;

  // With the section that was read at the start, or null.
  SaveManager(engine::Json section, Writer save);

  bool IsFirstLaunch() const override { return prevSessionTime < 0; }
  int64_t FirstLaunchTime() const override { return firstLaunchTime; }
  bool LaunchedOnNewDevice() const override { return newDevice; }
  float TimeBetweenSessions() const override;
  float TimeFromLastSave() const override;
  int64_t PrevSessionTime() const override { return prevSessionTime; }
  int64_t SaveTime() const override { return saveTime; }
  bool FirstTouched() const override { return firstTouched; }
  void SetFirstTouched(bool on) override { firstTouched = on; }
  void AddSaveable(ISaveable& saveable) override;
  void SetSaveables(std::span<ISaveable* const> list) override;
  const engine::Json& GetSaveDataByKey(std::string_view key) const override;
  void Unload() override { loaded = {}; }
  void TryToSave() override;
  void Save(SavePriority priority) override;
  engine::Task<bool> SaveToDisk() override;
  engine::Subscription RegisterSaveBlocker() override { return blocking.Take(); }

  bool SaveEnabled() const { return !blocking.IsHeld(); }
  void Tick(float scaledSeconds);
  void PostInit();

  // The section as it is now. Entries whose owners are not there come from the section before it.
  engine::Json ToJson(const engine::Json& before);

 private:
  const std::string& OwnDeviceId();

  Writer save;
  engine::Json loaded;  // the entries
  std::vector<engine::Ref<ISaveable>> saveables;
  engine::Hold blocking;
  bool initialized = false;  // it may save by itself
  float autoSaveTimer = 0;
  int64_t firstLaunchTime = -1;
  int64_t prevSessionTime = -1;
  int64_t saveTime = -1;  // game seconds at the latest one
  bool newDevice = false;
  bool firstTouched = false;
  std::string deviceId;
};

}  // namespace Tovaru::GameCore::Features::Save
